/*
 * Gathers the free functions on binders under one object and adds operations that filter and map a
 * card index. Lookups and counts are passed straight through, while changes to an index go through
 * the shared CardIndexOperations instance. The filters work in two steps: they first collect the
 * entries to drop, then remove those very objects, so entries with equal fields are not confused.
 * The class holds no state of its own, so its static instance and an injected one behave alike.
 */
import { Service } from '@angular/core';
import { type CardIndex, type CardRef, type IndexedEntry, indexify, listify } from '#cards/core';
import { type CardCoordinate, CardIndexOperations, type IndexPredicateOptions } from '#decks/core';
import { type Nil, Objects } from '#util';
import type { BinderLike, Listed } from '../records';
import {
  getAllIds,
  getAllOracleIds,
  getBinderCardCount,
  getCardCount,
  getCombined,
  getEntryCount,
  getRef,
  getRefList,
  getRefOracleId,
  getTotalCardCount,
} from './binder-contents';
import { getBinderName, getTypeDescription, isBinderType } from './binder-names';
import { filterByQuantity } from './filter-by-quantity';
import { indexFindAll, indexFindStored } from './index-lookups';

type EntryFunction<T, Result> = (entry: T, coordinate: CardCoordinate) => Result;

const operations = CardIndexOperations.instance;

/**
 * The rules of binders and of their index in one place. No operation changes its input or fails
 * on a missing one. Most are free functions too, which code of the first load should prefer.
 */
@Service()
export class BinderAnalyzer {
  static readonly instance = new BinderAnalyzer();

  readonly getName = getBinderName;
  readonly getTypeDescription = getTypeDescription;
  readonly isType = isBinderType;

  readonly binderify = indexify;
  readonly listify = listify;
  readonly getAllIds = getAllIds;
  readonly getAllOracleIds = getAllOracleIds;
  readonly getCombined = getCombined;
  readonly getRef = getRef;
  readonly getRefOracleId = getRefOracleId;
  readonly getRefList = getRefList;
  readonly getCardCount = getCardCount;
  readonly getBinderCardCount = getBinderCardCount;
  readonly getEntryCount = getEntryCount;
  readonly getTotalCardCount = getTotalCardCount;
  readonly filterByQuantity = filterByQuantity;

  readonly indexFindAll = indexFindAll;
  /**
   * Unlike indexFindAll, gives the stored objects rather than copies, so callers can compare by
   * identity but must not change them.
   */
  readonly _indexFindAll = indexFindStored;
  /**
   * Bound because a method read off its object would otherwise lose its this.
   */
  readonly reduce = operations.reduce.bind(operations);
  readonly getRefFrom = operations.getRefFrom.bind(operations);
  readonly indexAddTo = operations.indexAddTo.bind(operations);
  readonly indexRemoveFrom = operations.indexRemoveFrom.bind(operations);
  readonly indexMapAll = operations.indexMapAll.bind(operations);
  readonly indexCleanup = operations.indexCleanup.bind(operations);

  isBuiltin(binder: BinderLike | Nil): boolean {
    return !!binder?.builtin;
  }

  toCoord({ oracle_id, id }: CardRef): CardCoordinate {
    return { oracle_id, id };
  }

  /** Gives the index itself when every entry is kept. */
  indexFilterCoord<T extends IndexedEntry>(
    index: CardIndex<T>,
    at: CardCoordinate | Nil,
    keep: EntryFunction<T, unknown>,
    { exact }: { exact?: boolean } = {},
  ): CardIndex<T> {
    if (!at) return index;
    // Without exact, each printing of the card is visited; an unknown card gives no ids, and the
    // index comes back as it was.
    const ids = exact ? [at.id] : Object.keys(index?.[at.oracle_id] ?? {});
    return ids.reduce((result, id) => {
      const place = { ...at, id };
      const predicate = (entry: T) => !keep(entry, place);
      // The search must give stored objects, since the removal below recognises them by identity;
      // copies would never be found in the set.
      const dropped = new Set(indexFindStored(result, place, { exact: true, predicate }));
      if (!dropped.size) return result;
      return operations.indexRemoveFrom(result, place, { predicate: (one) => dropped.has(one) });
    }, index);
  }

  indexMapCoord<T extends IndexedEntry>(
    index: CardIndex<T>,
    at: CardCoordinate | Nil,
    mapping: EntryFunction<Listed<T>, T>,
    { predicate = () => true }: IndexPredicateOptions<Listed<T>> = {},
  ): CardIndex<T> {
    return operations.indexMapCoord(index, at, (entry, place) => {
      // The mapping sees the keys on the entry. An entry that fails the predicate is not mapped,
      // but its copy still gets the keys.
      const copy = { ...entry, id: place.id, oracle_id: place.oracle_id };
      return predicate(copy, place) ? mapping(copy, place) : copy;
    });
  }

  /** An entry for which the predicate does not hold always stays. */
  indexFilterAll<T extends IndexedEntry>(
    index: CardIndex<T>,
    keep: EntryFunction<Listed<T>, unknown>,
    options?: IndexPredicateOptions<Listed<T>>,
  ): CardIndex<T> {
    if (!Objects.isObject(index)) return index;
    const dropped = new Set<T>();
    const copy = operations.indexMapAll(
      index,
      (entry, at) => {
        // Marks the entry and returns it unchanged, so the next loop can find the same object in
        // the copy.
        if (!keep(entry, at)) dropped.add(entry);
        return entry;
      },
      options,
    );
    for (const printings of Object.values(copy)) {
      for (const [id, entries] of Object.entries(printings)) {
        printings[id] = entries.filter((entry) => !dropped.has(entry));
      }
    }
    // The loop above can leave empty lists, whose keys are cleared here.
    return operations.indexCleanup(copy);
  }
}
