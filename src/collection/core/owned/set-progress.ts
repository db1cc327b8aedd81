import type { CardSet, CardSetDictionary } from '#cards/core';
import { createDictionary, Numbers } from '#util';
import {
  COLLECTED_TYPES,
  type CollectionIndexResult,
  createIndexResult,
} from './collection-index-result';

export interface SetCollectionProgress {
  /** The entries of the set's printings, in binders and decks. */
  inventory: CollectionIndexResult;
  /** How many of the set's printings are owned. */
  count: number;
  percent: number;
}

/** The set code of each printing, by printing id. */
export function indexSetCodes(dictionary: CardSetDictionary): Map<string, string> {
  const codes = new Map<string, string>();
  for (const [code, cards] of Object.entries(dictionary)) {
    for (const { id } of cards) codes.set(id, code);
  }
  return codes;
}

/** The progress of every set, from one walk over everything that is owned. */
export function getSetProgress(
  sets: readonly CardSet[],
  setCodes: ReadonlyMap<string, string>,
  owned: CollectionIndexResult,
): Record<string, SetCollectionProgress> {
  const inventories = new Map(sets.map(({ code }) => [code, createIndexResult()]));
  for (const bucket of COLLECTED_TYPES) {
    for (const entry of owned[bucket]) {
      inventories.get(setCodes.get(entry.id) ?? '')?.[bucket].push(entry);
    }
  }

  const progress = createDictionary<SetCollectionProgress>();
  for (const { code, card_count = 0 } of sets) {
    const inventory = inventories.get(code) ?? createIndexResult();
    const count = new Set(inventory.haves.filter((one) => one.quantity > 0).map(({ id }) => id))
      .size;
    progress[code] = { inventory, count, percent: Numbers.percent(count, card_count) };
  }
  return progress;
}
