/*
 * Passes cards and options to `getStacks` for use in templates. As a pure pipe it lays out again
 * only when given a new array, not after a change inside the old one.
 */
import { Pipe, type PipeTransform } from '@angular/core';
import type { Nil } from '#util';
import type { CardStack, CardStackOptions } from '../grouping/card-group';
import { getStacks } from '../grouping/card-stacks';
import type { CardLike } from '../records';

/** Lays cards out as piles of overlapping copies. */
@Pipe({ name: 'cardstack' })
export class CardStackPipe implements PipeTransform {
  transform<T extends CardLike>(
    cards: readonly T[] | Nil,
    options?: CardStackOptions,
  ): CardStack<T>[] {
    return getStacks(cards, options);
  }
}
