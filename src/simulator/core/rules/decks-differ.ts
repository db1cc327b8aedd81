import { DeckPatch } from '#decks/core';
import { Diffs } from '#util';
import type { ReducedDeck } from '../records';

/** The deck diff knows no `other` zone, where a reduced deck has its Attractions and the like. */
export function decksDiffer(a: ReducedDeck, b: ReducedDeck): boolean {
  return (
    Diffs.isDifferent(DeckPatch.diff(a, b)) ||
    Diffs.isDifferent(DeckPatch.diff({ main: a.other }, { main: b.other }))
  );
}
