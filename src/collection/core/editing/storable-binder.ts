import { type CardIndex, indexify, listify } from '#cards/core/pure';
import { CardIndexOperations, isForDisplay, wholeOf } from '#decks/core';
import { Numbers, Objects } from '#util';
import type { Binder, BinderEntry, BinderLike } from '../records';
import { getCardCount } from '../rules/pure';

/** The entries without the fields of their cards, each with a `refId`. */
export function reduceCards(cards: CardIndex<BinderEntry> | undefined): CardIndex<BinderEntry> {
  return indexify(listify(cards).map((entry) => CardIndexOperations.instance.reduce(entry)));
}

/** A binder from outside, whose `cards` may be missing or an empty list. */
export function withCardIndex(binder: Binder): Binder {
  return Objects.isObject(binder.cards) ? binder : { ...binder, cards: {} };
}

/**
 * The fields that a page hands in, as they may be stored. Entries and image lose the fields of
 * their cards, and `totalCards` follows from the entries. The entries of a populated binder or of a
 * search hit are passed over: they are not all that the binder holds. A new binder gets all that
 * the populated one was made from.
 */
export function toStorable(fields: BinderLike, stored?: Binder): BinderLike {
  const { cards, totalCards: _derived, ...rest } = fields;
  const storable: BinderLike = rest;
  const { featuredCard } = fields;
  if (featuredCard && featuredCard !== stored?.featuredCard) {
    storable.featuredCard = { id: featuredCard.id, oracle_id: featuredCard.oracle_id };
  }

  if (stored && cards && isForDisplay(cards)) {
    // A populated binder also lacks its featured card whenever that card could not be found.
    storable.featuredCard ??= stored.featuredCard;
  } else if (cards && Objects.isObject(cards) && cards !== stored?.cards) {
    const whole = wholeOf(cards);
    storable.cards = isPlain(whole) ? whole : reduceCards(withoutEmptyEntries(whole));
    storable.totalCards = getCardCount(storable.cards);
  }
  return storable;
}

const ENTRY_FIELDS = new Set(['refId', 'quantity', 'details', 'foil', 'id', 'oracle_id']);

/** An index that was stored before is kept as it is, and goes on sharing its cards with the head. */
function isPlain(cards: CardIndex<BinderEntry>): boolean {
  return listify(cards).every(
    (entry) => hasCopies(entry) && Object.keys(entry).every((field) => ENTRY_FIELDS.has(field)),
  );
}

function withoutEmptyEntries(cards: CardIndex<BinderEntry>): CardIndex<BinderEntry> {
  return indexify(listify(cards).filter(hasCopies));
}

function hasCopies({ quantity }: BinderEntry): boolean {
  return Numbers.ensureInteger(quantity) > 0;
}
