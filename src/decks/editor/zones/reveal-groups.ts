import type { DeckCardGroup } from '#decks/core';

/** More rows than this in one step would make a phone stutter. */
const ROWS_PER_STEP = 16;
const LARGE_GROUP = 15;

/** How long each step of a deck's gradual first drawing waits. */
export function revealInterval(groups: readonly DeckCardGroup[]): number {
  return (groups[0]?.length ?? 0) > LARGE_GROUP ? 50 : 25;
}

/** What is drawn after so many steps. Each adds one group, or the next slice of a long one. */
export function revealGroups(
  groups: readonly DeckCardGroup[],
  steps: number,
): { shown: readonly DeckCardGroup[]; isComplete: boolean } {
  let left = steps;
  for (const [index, group] of groups.entries()) {
    const needed = Math.ceil(group.cards.length / ROWS_PER_STEP);
    if (needed > left) {
      const begun = left ? [{ ...group, cards: group.cards.slice(0, left * ROWS_PER_STEP) }] : [];
      return { shown: [...groups.slice(0, index), ...begun], isComplete: false };
    }
    left -= needed;
  }
  return { shown: groups, isComplete: true };
}
