import { type Card, CardGroupSorter, type CardLike } from '#cards/core';
import type { CardDiffEntry } from '#decks/core';
import { Diffs, type Nil, type StringDiff } from '#util';

/** One changed entry of a deck or binder, ready to be shown. */
export interface CardChange {
  /** The entry as the diff has it. */
  entry: CardDiffEntry;
  /** Its card, with the entry's ids and the change of quantity. */
  card: CardLike;
  /** The details that changed, in the order of their keys. */
  details: { key: string; pieces: StringDiff }[];
}

/** Joins a diff's entries with their cards; additions come first, then removals, each by name. */
export function toCardChanges(
  entries: readonly CardDiffEntry[] | Nil,
  cards: ReadonlyMap<string | undefined, Card>,
): CardChange[] {
  const changes = new Map<CardLike, CardChange>();
  for (const entry of entries ?? []) {
    const { details, ...reference } = entry;
    // A change is listed even if its card can't be loaded: it is part of what would be saved.
    const card = { ...(cards.get(entry.id) ?? { name: 'Unknown card' }), ...reference };
    const changed = Object.entries(details ?? {})
      .filter(([, pieces]) => Diffs.hasDifference(pieces))
      .map(([key, pieces]) => ({ key, pieces }))
      .sort((a, b) => a.key.localeCompare(b.key));
    changes.set(card, { entry, card, details: changed });
  }
  const sorted = CardGroupSorter.sortSignQuantityAlpha([...changes.keys()]);
  return sorted.flatMap((card) => changes.get(card) ?? []);
}
