import type { Card, CardLike } from '#cards/core';
import {
  type Binder,
  type BinderEntry,
  hasSameRefId,
  indexFindAll,
  type Listed,
  toCurrentForm,
} from '#collection/core';
import { type CardChange, type FieldChange, toCardChanges } from '#decks/components';
import type { BinderDiff } from '#decks/core';
import { Diffs, type StringDiff } from '#util';

const FIELDS = ['name', 'description', 'type', 'tags', 'inventoryEnabled'] as const;
const PRICES = ['priceAcquired', 'priceSale'];

export type ChangedField = (typeof FIELDS)[number];

export function fieldChanges(diff: BinderDiff): FieldChange<ChangedField>[] {
  return FIELDS.flatMap((key) => {
    const pieces = diff[key];
    return pieces && Diffs.hasDifference(pieces) ? { key, pieces } : [];
  });
}

/** The changed entries, each with the finish that it has now or had last. */
export function cardChanges(
  diff: BinderDiff,
  binder: Binder,
  head: Binder,
  cards: ReadonlyMap<string | undefined, Card>,
): CardChange[] {
  return toCardChanges(diff.cards, cards).map(({ entry, card, details }) => {
    const held = entryOf(binder, entry, { exact: true }) ?? entryOf(head, entry, { exact: true });
    return {
      entry,
      card: { ...card, details: held && toCurrentForm(held).details },
      details: details.map(({ key, pieces }) => ({
        key,
        pieces: PRICES.includes(key) ? asWholeValues(pieces) : pieces,
      })),
    };
  });
}

/** The entry with the card's `refId`, in any printing unless `exact`. */
export function entryOf(
  binder: Binder,
  card: CardLike,
  { exact = !card.refId } = {},
): Listed<BinderEntry> | undefined {
  return indexFindAll(binder.cards, card, {
    exact,
    predicate: (one) => hasSameRefId(one, card),
  })[0];
}

/** "12.5" to "13.5" differs in one digit, but only a whole amount can be converted. */
function asWholeValues(pieces: StringDiff): StringDiff {
  const without = (op: number) =>
    pieces.flatMap(([own, text]) => (own === op ? [] : text)).join('');
  const whole: StringDiff = [
    [-1, without(1)],
    [1, without(-1)],
  ];
  return whole.filter(([, text]) => text);
}
