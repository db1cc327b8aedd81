import type { CardIndex, IndexedEntry } from '#cards/core/pure';
import { getOwn, type Nil, Numbers, Objects, setOwn, Uuids } from '#util';
import type { CardCoordinate } from './card-coordinate';

export interface IndexPredicateOptions<T> {
  predicate?: (entry: T, coordinate: CardCoordinate) => boolean;
}

type Located<T> = T & { id: string; oracle_id: string };

const ENTRY_FIELDS = ['refId', 'quantity', 'details', 'foil'];

/**
 * Updates of a card index. They leave their input as it is, and the result shares every card that
 * they don't touch. Given no index or no coordinate, they change nothing.
 */
export class CardIndexOperations {
  static readonly instance = new CardIndexOperations();

  /** A deep copy of an entry without the fields of its card. */
  reduce<T extends IndexedEntry>(
    entry: T,
    { retainProps = ['id', 'oracle_id'] }: { retainProps?: readonly string[] } = {},
  ): T {
    const kept = Object.entries(entry).filter(
      ([field]) => ENTRY_FIELDS.includes(field) || retainProps.includes(field),
    );
    return Objects.clone(Object.fromEntries(kept)) as T;
  }

  getRefFrom<T extends IndexedEntry>(
    index: CardIndex<T> | Nil,
    at: CardCoordinate | Nil,
  ): T | undefined {
    if (!Objects.isObject(index) || !at) return undefined;
    return entriesAt(index, at).find(({ refId }) => (refId ?? null) === (at.refId ?? null));
  }

  /** Changes the entry with the given one's `refId`, or appends one if there is none. */
  updateCardQuantityDifference<T extends IndexedEntry>(
    index: CardIndex<T>,
    at: CardCoordinate | Nil,
    entry: Partial<NoInfer<T>>,
    difference: number,
    options?: IndexPredicateOptions<T>,
  ): CardIndex<T> {
    if (!at) return index;
    const refId = entry.refId || Uuids.generateUUID();
    const existing = this.getRefFrom(index, { ...at, refId });
    const quantity = Numbers.ensureInteger(existing?.quantity) + Numbers.ensureInteger(difference);
    const changed = this.reduce({ ...existing, ...entry, refId, quantity } as T, {
      retainProps: [],
    });
    if (!existing) return this.indexAddTo(index, at, changed, options);

    const predicate = (other: T) => other.refId === refId;
    return quantity > 0
      ? this.indexMapCoord(index, at, () => changed, { predicate })
      : this.indexRemoveFrom(index, at, { predicate });
  }

  getTotalQuantity(index: CardIndex | Nil): number {
    if (!Objects.isObject(index)) return 0;
    let total = 0;
    // A binder has thousands of cards, for each of which `Object.entries` would make a pair.
    for (const oracleId of Object.keys(index)) {
      for (const entries of Object.values(index[oracleId] ?? {})) {
        for (const entry of entries ?? []) total += Numbers.ensureInteger(entry?.quantity);
      }
    }
    return total;
  }

  /** Appends the entry to its printing, in place of those for which the predicate holds. */
  indexAddTo<T extends IndexedEntry>(
    index: CardIndex<T>,
    at: CardCoordinate | Nil,
    entry: T,
    { predicate }: IndexPredicateOptions<T> = {},
  ): CardIndex<T> {
    if (!Objects.isObject(index) || !at) return index;
    const kept = entriesAt(index, at).filter((other) => !predicate?.(other, at));
    return withEntries(index, at, [...kept, entry]);
  }

  /** Removes a printing's matching entries, or all of them without a predicate. */
  indexRemoveFrom<T extends IndexedEntry>(
    index: CardIndex<T>,
    at: CardCoordinate | Nil,
    { predicate = () => true }: IndexPredicateOptions<T> = {},
  ): CardIndex<T> {
    if (!Objects.isObject(index) || !at) return index;
    const kept = entriesAt(index, at).filter((entry) => !predicate(entry, at));
    return this.indexCleanup(withEntries(index, at, kept));
  }

  indexMapCoord<T extends IndexedEntry>(
    index: CardIndex<T>,
    at: CardCoordinate | Nil,
    mapping: (entry: T, coordinate: CardCoordinate) => T,
    { predicate = () => true }: IndexPredicateOptions<T> = {},
  ): CardIndex<T> {
    if (!Objects.isObject(index) || !at) return index;
    const mapped = entriesAt(index, at).map((entry) =>
      predicate(entry, at) ? mapping(entry, at) : entry,
    );
    return this.indexCleanup(withEntries(index, at, mapped));
  }

  /** Every entry is copied, and carries the ids under which it stands. */
  indexMapAll<T extends IndexedEntry>(
    index: CardIndex<T> | Nil,
    mapping: (entry: Located<T>, coordinate: CardCoordinate) => T,
    { predicate = () => true }: IndexPredicateOptions<Located<T>> = {},
  ): CardIndex<T> {
    const mapped: CardIndex<T> = {};
    for (const [oracle_id, printings] of cardsOf(index)) {
      const lists = Object.entries(printings ?? {}).map(([id, entries]) => [
        id,
        (entries ?? []).filter(Boolean).map((entry) => {
          const copy = { ...entry, id, oracle_id };
          const at = { id, oracle_id, refId: entry.refId };
          return predicate(copy, at) ? mapping(copy, at) : copy;
        }),
      ]);
      setOwn(mapped, oracle_id, Object.fromEntries(lists));
    }
    return this.indexCleanup(mapped);
  }

  /** Drops printings without entries, and cards without printings. */
  indexCleanup<T>(index: CardIndex<T> | Nil): CardIndex<T> {
    const clean: CardIndex<T> = {};
    for (const [oracle_id, printings] of cardsOf(index)) {
      const lists = Object.entries(printings ?? {});
      const filled = lists.filter(([, entries]) => entries?.length);
      if (!filled.length) continue;
      setOwn(
        clean,
        oracle_id,
        filled.length === lists.length ? printings : Object.fromEntries(filled),
      );
    }
    return clean;
  }
}

function cardsOf<T>(index: CardIndex<T> | Nil): [string, Record<string, T[]>][] {
  return Objects.isObject(index) ? Object.entries(index) : [];
}

function entriesAt<T>(index: CardIndex<T>, { oracle_id, id }: CardCoordinate): T[] {
  return (getOwn(getOwn(index, oracle_id), id) ?? []).filter(Boolean);
}

function withEntries<T>(index: CardIndex<T>, at: CardCoordinate, entries: T[]): CardIndex<T> {
  return { ...index, [at.oracle_id]: { ...getOwn(index, at.oracle_id), [at.id]: entries } };
}
