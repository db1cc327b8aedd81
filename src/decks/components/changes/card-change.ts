import { type Card, CardGroupSorter, type CardLike } from '#cards/core';
import type { CardDiffEntry } from '#decks/core';
import { Dates, Diffs, type Nil, type StringDiff } from '#util';
import { sideOf } from './side-of';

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
    const { details: _details, ...reference } = entry;
    // A change is listed even if its card can't be loaded: it is part of what would be saved.
    const card = { ...(cards.get(entry.id) ?? { name: 'Unknown card' }), ...reference };
    changes.set(card, { entry, card, details: shownDetails(entry) });
  }
  const sorted = CardGroupSorter.sortSignQuantityAlpha([...changes.keys()]);
  return sorted.flatMap((card) => changes.get(card) ?? []);
}

/** What a reader cares for, without the quotes of the JSON texts that are compared. */
function shownDetails({ details, quantity }: CardDiffEntry): CardChange['details'] {
  const diffs = Object.entries(details ?? {}).filter(([, pieces]) => Diffs.hasDifference(pieces));
  // An entry that only one side has describes itself, from nothing, in its details.
  const isWhole = !!quantity && diffs.every(([, pieces]) => pieces.every(([op]) => op === 1));
  if (isWhole && quantity < 0) return [];
  return diffs
    .map(([key, pieces]) => {
      const [before, after] = ([-1, 1] as const).map((side) => textOf(key, sideOf(pieces, side)));
      return { key, pieces: Diffs.diffString(after, before) };
    })
    .filter(({ key, pieces }) => {
      const isPlain = key === 'added' || (key === 'finish' && sideOf(pieces, 1) === 'nonfoil');
      return Diffs.hasDifference(pieces) && !(isWhole && isPlain);
    })
    .sort((a, b) => a.key.localeCompare(b.key));
}

function textOf(key: string, json: string): string {
  if (!json.startsWith('"')) return json;
  const text = JSON.parse(json) as string;
  return key === 'added' ? Dates.formatDay(text, { dateStyle: 'medium' }, 'en-US') : text;
}
