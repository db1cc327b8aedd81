import {
  type Card,
  type CardEntryFields,
  type CardIndex,
  type Finish,
  getSupportedFinish,
} from '#cards/core';
import { Dates, type Nil, Numbers, Uuids } from '#util';

type Index = CardIndex<CardEntryFields>;

/**
 * A binder's index with more copies of each card: the entry of that printing and finish is raised,
 * or a new one is made. Everything else is shared with the given index.
 */
export function withCardsAdded(
  index: Index | Nil,
  cards: readonly Card[],
  wanted: { finish: Finish; quantity: number },
): Index {
  const result = { ...index };
  const added = Dates.localNow().toISOString();
  for (const card of cards) {
    const finish = getSupportedFinish(card, { finish: wanted.finish }) ?? wanted.finish;
    const printings = result[card.oracle_id];
    const entries = printings?.[card.id] ?? [];
    const held = entries.find((entry) => entry.details?.finish === finish);
    const quantity = Numbers.ensureInteger(held?.quantity) + wanted.quantity;
    const changed = held
      ? entries.map((entry) => (entry === held ? { ...entry, quantity } : entry))
      : [...entries, { refId: Uuids.generateUUID(), quantity, details: { added, finish } }];
    result[card.oracle_id] = { ...printings, [card.id]: changed };
  }
  return result;
}

export function countCopies(index: Index): number {
  return Object.values(index)
    .flatMap((printings) => Object.values(printings).flat())
    .reduce((sum, { quantity }) => sum + Numbers.ensureInteger(quantity), 0);
}
