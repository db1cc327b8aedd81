/*
 * Runs `moveTag` over one fixed order, varying the group, the direction and the groups on screen.
 */
import { moveTag } from './move-tag';

describe('moveTag', () => {
  const order = ['ramp', 'other', 'draw', 'removal'];
  const tagged = ['Ramp', 'Draw', 'Removal'];

  // The untagged lands stand for "other", so Ramp stops right behind it; without them Ramp skips
  // "other" and lands behind "draw".
  it.each<[string, -1 | 1, string[], string[] | undefined]>([
    [' Ramp', 1, [...tagged, 'Un-tagged Lands'], ['other', 'ramp', 'draw', 'removal']],
    ['Ramp', 1, tagged, ['other', 'draw', 'ramp', 'removal']],
    ['Draw', -1, tagged, ['draw', 'ramp', 'other', 'removal']],
    ['Removal', -1, ['Ramp', 'Removal'], ['removal', 'ramp', 'other', 'draw']],
    ['Ramp', -1, tagged, undefined],
    ['Removal', 1, tagged, undefined],
    ['Burn', 1, tagged, undefined],
  ])('moves "%s" by %i among %j, and never past an end', (name, step, shown, moved) => {
    expect(moveTag(order, name, step, shown)).toEqual(moved);
  });
});
