import { listify } from '#cards/core/pure';
import { type Binder, editBinder, findStoredEntry } from '#collection/core';
import { ALL_ZONES, type Deck, type DeckCard, type DeckZoneKey, zoneOf } from '#decks/core/pure';
import { equal, getOwn } from '#util';

/** What an edit has done to one entry of a deck or binder. */
export interface EntryChange {
  /** Only in a deck. */
  zone?: DeckZoneKey;
  /** The entry as it is now, or as it last was. */
  entry: DeckCard;
  /** How many copies have come, or gone if below 0. */
  delta: number;
}

export function binderChanges(before: Binder, after: Binder): EntryChange[] {
  const keys = Object.keys({ ...before.cards, ...after.cards });
  const touched = keys.filter((key) => getOwn(before.cards, key) !== getOwn(after.cards, key));
  const entriesOf = ({ cards }: Binder) =>
    listify(Object.fromEntries(touched.map((key) => [key, getOwn(cards, key) ?? {}])));
  return changesBetween(entriesOf(before), entriesOf(after));
}

export function deckChanges(before: Deck, after: Deck): EntryChange[] {
  return ALL_ZONES.flatMap((zone) =>
    before[zone] === after[zone]
      ? []
      : changesBetween(zoneOf(before, zone), zoneOf(after, zone)).map((one) => ({ ...one, zone })),
  );
}

/** Makes the changes in another copy of the binder. It loses no more copies than it holds. */
export function changeBinder(binder: Binder, changes: readonly EntryChange[]): Binder {
  return editBinder(binder, (draft) => {
    for (const { entry, delta } of changes) {
      // The other copy may hold the entry in another printing.
      const at = (delta < 0 && findStoredEntry(draft, entry)) || entry;
      draft.setEntries(at, withChange(draft.entriesAt(at), entry, delta));
    }
  }).binder;
}

/** Makes the changes in another copy of the deck. It loses no more copies than it holds. */
export function changeDeck(deck: Deck, changes: readonly EntryChange[]): Deck {
  return changes.reduce(
    (changed, { zone = 'main', entry, delta }) => ({
      ...changed,
      [zone]: withChange(zoneOf(changed, zone), entry, delta),
    }),
    deck,
  );
}

function changesBetween(before: readonly DeckCard[], after: readonly DeckCard[]): EntryChange[] {
  const [earlier, later] = [before, after].map(
    (entries) => new Map(entries.map((entry) => [`${entry.id} ${entry.refId}`, entry])),
  ) as [Map<string, DeckCard>, Map<string, DeckCard>];
  return [...new Map([...earlier, ...later])].flatMap(([key, entry]) => {
    const [was, is] = [earlier.get(key), later.get(key)];
    if (was === is || equal(was, is)) return [];
    return { entry, delta: (is?.quantity ?? 0) - (was?.quantity ?? 0) };
  });
}

function withChange<Entry extends Partial<DeckCard> & Pick<DeckCard, 'quantity'>>(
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
