import { Service } from '@angular/core';
import { type Nil, Numbers } from '#util';
import type { CardLike } from '../records';
import { addCardTo, type EntryPredicate, findCardIn, removeCardFrom } from './list-entries';

/** A list and the position of its active entry. */
export interface CardCursorState<T = CardLike> {
  cards?: readonly T[] | Nil;
  activeIndex?: number | Nil;
}

const hasSameId: EntryPredicate = (entry, card) => !!entry?.id && entry.id === card.id;

/** Counts copies into and out of plain lists, which it changes in place, and steps through them. */
@Service()
export class CardListHelper {
  readonly addCardTo = addCardTo;
  readonly removeCardFrom = removeCardFrom;
  readonly findCardIn = findCardIn;

  includes<T extends CardLike>(
    list: readonly T[] | Nil,
    card: T | Nil,
    options?: { predicate?: EntryPredicate<T> },
  ): boolean {
    return this.indexOf(list, card, options) >= 0;
  }

  /** Looks for the same printing, unless a predicate is given. */
  indexOf<T extends CardLike>(
    list: readonly T[] | Nil,
    card: T | Nil,
    options?: { predicate?: EntryPredicate<T> },
  ): number {
    const predicate = options?.predicate ?? hasSameId;
    return list && card ? list.findIndex((entry) => predicate(entry, card)) : -1;
  }

  /** For `indexOf`: finds the entry with this value, and with `strict` the card's identity too. */
  getPredicateFor(
    property: keyof CardLike | Nil,
    value: unknown,
    { id = 'id', strict = false }: { id?: keyof CardLike; strict?: boolean } = {},
  ): EntryPredicate<CardLike | Nil> | undefined {
    if (!property) return undefined;
    return (entry, card) =>
      !!entry && !!card && entry[property] === value && (!strict || entry[id] === card[id]);
  }

  hasCards(state: CardCursorState | Nil): boolean {
    return !!state?.cards?.length;
  }

  /** Wraps around, like `getPrevIndex`. */
  getNextIndex(state: CardCursorState | Nil): number {
    if (!state?.cards?.length) return -1;
    const next = activeIndexOf(state) + 1;
    return next < state.cards.length ? next : 0;
  }

  getPrevIndex(state: CardCursorState | Nil): number {
    if (!state?.cards?.length) return -1;
    const active = activeIndexOf(state);
    return active > 0 ? active - 1 : state.cards.length - 1;
  }

  /** Whether a card follows this one. Like `hasPrevCard`, it doesn't wrap around. */
  hasNextCard(state: CardCursorState | Nil): boolean {
    return this.getNextIndex(state) > 0;
  }

  hasPrevCard(state: CardCursorState | Nil): boolean {
    const previous = this.getPrevIndex(state);
    return previous >= 0 && previous < (state?.cards?.length ?? 0) - 1;
  }

  getNextCard<T extends CardLike>(state: CardCursorState<T> | Nil): T | undefined {
    return state?.cards?.[this.getNextIndex(state)];
  }

  getPrevCard<T extends CardLike>(state: CardCursorState<T> | Nil): T | undefined {
    return state?.cards?.[this.getPrevIndex(state)];
  }
}

function activeIndexOf({ activeIndex }: CardCursorState): number {
  return Numbers.isInteger(activeIndex) ? activeIndex : 0;
}
