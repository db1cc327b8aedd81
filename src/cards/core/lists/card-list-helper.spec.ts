/*
 * Checks the counting of copies into and out of a plain list, the search for a position and the
 * stepping of a cursor. The sample cards are shared, so the tests that count work on copies of
 * them.
 */
import type { CardLike } from '../records';
import { isSamePrinting } from '../sorting';
import { CardListHelper } from './card-list-helper';

describe('CardListHelper', () => {
  const helper = new CardListHelper();
  const bolt: CardLike = { id: 'first', oracle_id: 'bolt', details: { tags: ['burn'] } };
  const reprint: CardLike = { id: 'second', oracle_id: 'bolt' };

  it('adds a copy of a new card, and counts other printings on it unless told otherwise', () => {
    const list: CardLike[] = [];
    const afterAddFn = vi.fn();
    expect(helper.addCardTo(list, bolt, 2, { afterAddFn })).toBe(2);
    expect(afterAddFn).toHaveBeenCalledWith(list[0]);
    expect(list[0]?.details).not.toBe(bolt.details);
    expect(bolt.quantity).toBeUndefined();

    // By default any printing of the card matches, so this raises the entry of `bolt` from 2 to 3;
    // `isSamePrinting` then finds no entry for `second` and starts one with 1.
    helper.addCardTo(list, reprint, 1);
    helper.addCardTo(list, reprint, 1, { comparator: isSamePrinting });
    expect(list.map(({ quantity }) => quantity)).toEqual([3, 1]);
  });

  // With 6 held under a limit of 4, `Math.min(1, 4 - 6)` gives -2 and lowers the entry to 4.
  // Asking for -1 returns before the limit is looked at, so those 6 stay.
  it.each([
    { held: 3, asked: 2, maxQuantity: 4, added: 1 },
    { held: 6, asked: 1, maxQuantity: 4, added: -2 },
    { held: 6, asked: 5, maxQuantity: 0, added: 5 },
    { held: 6, asked: 5, maxQuantity: -1, added: 5 },
    { held: 6, asked: -1, maxQuantity: 4, added: 0 },
  ])('adds $added of $asked to $held under the limit $maxQuantity', (example) => {
    const list = [{ ...bolt, quantity: example.held }];
    expect(helper.addCardTo<CardLike>(list, bolt, example.asked, example)).toBe(example.added);
    expect(list[0]?.quantity).toBe(example.held + example.added);
  });

  // The last row removes nothing, yet its entry goes, since less than 1 copy is left.
  it.each([
    { held: 3, asked: 2, removed: 2, left: [1] },
    { held: 3, asked: 5, removed: 3, left: [] },
    { held: 3, asked: -1, removed: 0, left: [3] },
    { held: 0, asked: 0, removed: 0, left: [] },
  ])('removes $removed of $asked from $held', ({ held, asked, removed, left }) => {
    const list: CardLike[] = [{ ...bolt, quantity: held }];
    expect(helper.removeCardFrom(list, bolt, asked)).toBe(removed);
    expect(list.map(({ quantity }) => quantity)).toEqual(left);
  });

  it('finds a position by printing or by a known value', () => {
    const list = [bolt, { ...reprint, refId: 'r' }, {}];
    const byRef = (strict: boolean) => ({
      predicate: helper.getPredicateFor('refId', 'r', { strict }),
    });
    expect(helper.indexOf(list, reprint)).toBe(1);
    expect(helper.includes(list, {})).toBe(false);
    // The loose predicate goes by `refId` alone and stops at the reprint, though `bolt` is asked
    // for; `strict` also compares `id`, and `second` isn't `first`.
    expect(helper.indexOf(list, bolt, byRef(false))).toBe(1);
    expect(helper.indexOf(list, bolt, byRef(true))).toBe(-1);
  });

  // Expected values stand in the order next, has next, previous, has previous. From index 2 of 3
  // cards, next wraps to 0, which counts as having none.
  it.each([
    [3, 2, [0, false, 1, true]],
    [3, undefined, [1, true, 2, false]],
    [1, 0, [0, false, 0, false]],
    [0, 0, [-1, false, -1, false]],
  ])('steps through %i cards from %s', (length, activeIndex, expected) => {
    const state = { cards: Array.from({ length }, () => bolt), activeIndex };
    expect([
      helper.getNextIndex(state),
      helper.hasNextCard(state),
      helper.getPrevIndex(state),
      helper.hasPrevCard(state),
    ]).toEqual(expected);
  });
});
