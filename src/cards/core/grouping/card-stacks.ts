/*
 * Spreads the entries of a list into piles, one object per copy, in list order. A pile is closed
 * when it is full or, in "distinct" mode, when another card begins.
 */
import { type Nil, Numbers } from '#util';
import type { CardLike } from '../records';
import type { CardStack, CardStackOptions } from './card-group';

const TILTS = [-3, -2, 2, 3];

/** Lays out every copy, each a little askew as on a real table. */
export function getStacks<T extends CardLike>(
  cards: readonly T[] | Nil,
  options?: CardStackOptions | null,
): CardStack<T>[] {
  // A size of 0 means no limit, just like a missing one.
  const stackSize = options?.stackSize || Infinity;
  const stacks: CardStack<T>[] = [];
  let stack: CardStack<T> | undefined;
  cards?.forEach((card, position) => {
    const copies = Math.max(Numbers.ensureInteger(card.quantity), options?.minQuantity ?? 0);
    // Only the entry just before is compared, so entries of one card share a stack in "distinct"
    // mode only if they are adjacent.
    const isOtherCard = card.oracle_id !== cards[position - 1]?.oracle_id;
    if (options?.mode === 'distinct' && isOtherCard) stack = undefined;
    for (let index = 0; index < copies; index++) {
      if (!stack || stack.cards.length >= stackSize) {
        stack = { id: String(stacks.length), cards: [] };
        stacks.push(stack);
      }
      const tilt = TILTS[Math.floor(Math.random() * TILTS.length)]!;
      stack.cards.push({ ...card, index, tilt });
    }
  });
  return stacks;
}
