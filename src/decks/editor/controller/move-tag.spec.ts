import { moveTag } from './move-tag';

describe('moveTag', () => {
  it.each([
    [' Ramp', 1, ['draw', 'ramp', 'removal']],
    ['removal', -1, ['ramp', 'removal', 'draw']],
    ['ramp', -1, undefined],
    ['removal', 1, undefined],
    ['burn', 1, undefined],
  ])('moves "%s" by %i, and never past an end', (name, step, order) => {
    expect(moveTag(['ramp', 'draw', 'removal'], name, step)).toEqual(order);
  });
});
