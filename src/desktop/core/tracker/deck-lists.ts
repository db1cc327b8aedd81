/*
 * Turns loosely typed card lists into deck entries, counts them and compares them. `listOf` drops
 * null items and replaces anything but an array with an empty list, so a missing list does not
 * stop the functions that go through it. `populateDeck` sends each of its lists through
 * `populateCardList` to `populateCard`, which takes names and set data from the database. Results
 * are new arrays and objects; the arguments stay unchanged.
 */
import { createEmptyDeck } from '#decks/core/pure';
import { Numbers } from '#util';
import type { ArenaCardDatabase } from './arena-card-database';
import type { ArenaCardEntry, ArenaDeck } from './records';

/** The log may hold anything where a list belongs. */
export function listOf<T>(value: readonly T[] | null | undefined): T[] {
  return Array.isArray(value) ? value.filter((item) => item != null) : [];
}

export function emptyArenaDeck(fields?: Partial<ArenaDeck>): ArenaDeck {
  // `fields` comes last, so a key that it holds as undefined still replaces the default.
  return {
    ...createEmptyDeck(),
    main: [],
    sb: [],
    command: [],
    featuredCard: undefined,
    ...fields,
  };
}

/** Entries in the order of their ids, for counts by card id. */
export function entriesOf(counts: ReadonlyMap<number, number>): ArenaCardEntry[] {
  const entries = [...counts].map(([arena_id, quantity]) => ({ arena_id, quantity }));
  return entries.sort((a, b) => a.arena_id - b.arena_id);
}

/** Counts a list with one card id per copy. */
export function countCardIds(ids: readonly unknown[]): ArenaCardEntry[] {
  const counts = new Map<number, number>();
  for (const id of listOf(ids).map((one) => Numbers.ensureInteger(one))) {
    counts.set(id, (counts.get(id) ?? 0) + 1);
  }
  return entriesOf(counts);
}

export function populateCard(
  database: ArenaCardDatabase,
  { arena_id, quantity }: ArenaCardEntry,
): ArenaCardEntry | undefined {
  const card = database.getCard(arena_id);
  if (!card) return undefined;
  const { name, set: set_code, collector_number } = card;
  return { arena_id: Numbers.ensureInteger(arena_id), collector_number, name, set_code, quantity };
}

/** Leaves unknown cards out. Of entries with one id, the last one's quantity counts for all. */
export function populateCardList(
  database: ArenaCardDatabase,
  list: readonly ArenaCardEntry[] | undefined,
): ArenaCardEntry[] {
  const entries = listOf(list);
  // Two entries for id 7 with quantities 1 and 3 come out as two entries with quantity 3 each,
  // since the map keeps the later one.
  const last = new Map(entries.map((entry) => [entry.arena_id, entry]));
  return entries.flatMap(
    (entry) => populateCard(database, last.get(entry.arena_id) ?? entry) ?? [],
  );
}

export function populateDeck(database: ArenaCardDatabase, deck?: Partial<ArenaDeck>): ArenaDeck {
  if (!deck) return emptyArenaDeck();
  return {
    ...(deck as ArenaDeck),
    main: populateCardList(database, deck.main),
    sb: populateCardList(database, deck.sb),
    command: populateCardList(database, deck.command),
    featuredCard: deck.featuredCard && populateCard(database, deck.featuredCard),
  };
}

/** What sideboarding changed: cards taken out have negative quantities. */
export function sideboardChangesOf(
  played: readonly ArenaCardEntry[],
  submitted: readonly ArenaCardEntry[],
): ArenaCardEntry[] {
  const changes = new Map<number, ArenaCardEntry>();
  // Negated so that one sum gives the difference: 3 played and 4 submitted make 3 - 4 = -1.
  const removed = submitted.map((entry) => ({ ...entry, quantity: -entry.quantity }));
  for (const entry of [...played, ...removed]) {
    // Starts at 0 because the next line adds the entry's own quantity; copying it here would count
    // the first entry twice.
    const first = changes.get(entry.arena_id) ?? { ...entry, quantity: 0 };
    changes.set(entry.arena_id, { ...first, quantity: first.quantity + entry.quantity });
  }
  return [...changes.values()].filter(({ quantity }) => quantity !== 0);
}
