import type { PendingEdit } from '#core';
import { equal } from '#util';
import { ALL_ZONES, type Deck, type DeckCard, type DeckZoneKey, zoneOf } from '../records';

/** What an edit has done to one entry of a deck or binder. */
export interface EntryEdit {
  /** Only in a deck. */
  zone?: DeckZoneKey;
  /** The entry as it is now, or as it last was. */
  entry: DeckCard;
  /** How many copies have come, or gone if below 0. */
  delta: number;
}

/** Edits of entries that a deck or binder keeps until they are saved. */
export interface PendingEntryEdits extends PendingEdit {
  changes: readonly EntryEdit[];
}

export function deckChanges(before: Deck, after: Deck): EntryEdit[] {
  return ALL_ZONES.flatMap((zone) =>
    before[zone] === after[zone]
      ? []
      : entryChanges(zoneOf(before, zone), zoneOf(after, zone)).map((one) => ({ ...one, zone })),
  );
}

/** Makes the changes in another copy of the deck. It loses no more copies than it holds. */
export function changeDeck(deck: Deck, changes: readonly EntryEdit[]): Deck {
  return changes.reduce(
    (changed, { zone = 'main', entry, delta }) => ({
      ...changed,
      [zone]: changeEntry(zoneOf(changed, zone), entry, delta),
    }),
    deck,
  );
}

export function entryChanges(before: readonly DeckCard[], after: readonly DeckCard[]): EntryEdit[] {
  const [earlier, later] = [before, after].map(
    (entries) => new Map(entries.map((entry) => [`${entry.id} ${entry.refId}`, entry])),
  ) as [Map<string, DeckCard>, Map<string, DeckCard>];
  return [...new Map([...earlier, ...later])].flatMap(([key, entry]) => {
    const [was, is] = [earlier.get(key), later.get(key)];
    if (was === is || equal(was, is)) return [];
    return { entry, delta: (is?.quantity ?? 0) - (was?.quantity ?? 0) };
  });
}

export function changeEntry<Entry extends Partial<DeckCard> & Pick<DeckCard, 'quantity'>>(
  entries: readonly Entry[],
  changed: DeckCard & Entry,
  delta: number,
): Entry[] {
  const { refId, id, details } = changed;
  const held = entries.find((one) =>
    refId ? one.refId === refId : !one.refId && (one.id ?? id) === id,
  );
  if (!held) return delta > 0 ? [...entries, { ...changed, quantity: delta }] : [...entries];
  const quantity = held.quantity + delta;
  const next = quantity > 0 ? [{ ...held, quantity, details }] : [];
  return entries.flatMap((entry) => (entry === held ? next : [entry]));
}
