/*
 * Checks the gradual reveal of groups and the reuse of unchanged ones, both on small groups built
 * by groupOf.
 */
import type { DeckCardGroup } from '#decks/core';
import { buildEntry } from '#decks/core/testing';
import { keepUnchanged } from './keep-unchanged';
import { revealGroups } from './reveal-groups';

/**
 * Two calls with the same arguments give separate objects, so the toBe checks below can tell reuse
 * from mere equality.
 */
function groupOf(name: string, quantities: number[]): DeckCardGroup {
  const cards = quantities.map((quantity, index) => buildEntry(`${name} ${index}`, quantity));
  return { name, zone: 'main', cards, length: cards.length } as DeckCardGroup;
}

describe('the groups of the work area', () => {
  it('are revealed one at a time, and a long one in slices', () => {
    const groups = [groupOf('Lands', [1, 1]), groupOf('Creatures', Array<number>(20).fill(1))];
    // Two lands take one step and twenty creatures take two, as a step covers 16 rows. Step 2
    // therefore stops at 16 creatures.
    const steps = [0, 1, 2, 3].map((step) => revealGroups(groups, step));
    expect(steps.map(({ shown }) => shown.map(({ cards }) => cards.length))).toEqual([
      [],
      [2],
      [2, 16],
      [2, 20],
    ]);
    expect(steps.map(({ isComplete }) => isComplete)).toEqual([false, false, false, true]);
  });

  it('keep every object that an edit did not touch', () => {
    const before = [groupOf('Lands', [1]), groupOf('Instants', [1, 1])];
    // The empty group is dropped, which puts Instants at index 1. Only its second card differs.
    const after = keepUnchanged(before, [
      groupOf('Lands', [1]),
      groupOf('Empty', []),
      groupOf('Instants', [1, 2]),
    ]);
    expect(after).toHaveLength(2);
    expect(after[0]).toBe(before[0]);
    expect(after[1]?.cards[0]).toBe(before[1]?.cards[0]);
    expect(after[1]?.cards[1]?.quantity).toBe(2);
  });
});
