/*
 * Checks how a deck, the user's binders and a selection become lists of needed cards, and how
 * those lists are priced and handed on. Nearly every case uses one card, Shock, so the expected
 * numbers follow from quantities alone.
 */
import { buildCard } from '#cards/core/testing';
import { createArenaBinder } from '#collection/core';
import { buildBinder } from '#collection/core/testing';
import { forDisplay } from '#decks/core';
import { buildDeck, buildEntry, buildPopulatedEntry } from '#decks/core/testing';
import {
  bulkCardsOf,
  costOf,
  neededCardsOf,
  NOTHING_SELECTED,
  toNeededCard,
  withSelected,
} from './needed-cards';

const shock = buildCard({ name: 'Shock' });
const copies = (quantity: number, fields = {}) => buildPopulatedEntry(shock, quantity, fields);
const binderOf = (quantity: number) => buildBinder([buildEntry('Shock', quantity)]);
const quantities = (cards?: readonly { quantity: number }[]) => cards?.map((one) => one.quantity);

describe('needed cards', () => {
  // Played copies are 2 + 2 = 4. The nine in maybe would show up in the totals if that zone were
  // counted.
  const deck = buildDeck({ main: [copies(2)], sb: [copies(2)], maybe: [copies(9)] });

  it('hands over a card that is in main deck and sideboard once', () => {
    const needed = neededCardsOf(deck, { haves: [binderOf(1)], wants: [binderOf(1)] }, false);
    expect([needed.missing, needed.wanted].map(quantities)).toEqual([[2], [1]]);
    const { main, sb, merged } = bulkCardsOf(deck, needed);
    // One owned copy leaves 2 missing and 1 wanted. Both rows land in main, the zone of the deck's
    // first Shock entry, and merge into 3.
    expect([main, sb, merged].map(quantities)).toEqual([[2, 1], [], [3]]);
    expect(quantities(bulkCardsOf(deck).merged)).toEqual([4]);
  });

  it('prices each copy that is not owned, and counts those without a price', () => {
    const needed = neededCardsOf(deck, { haves: [binderOf(1)], wants: [binderOf(1)] }, false);
    expect(costOf(needed, () => 1.5)).toEqual({ amount: 4.5, unpriced: 0 });
    expect(costOf(needed, () => 0)).toEqual({ amount: 0, unpriced: 3 });
  });

  it('needs only the wanted entries of a deck that counts as inventory', () => {
    const main = [copies(3), copies(1, { refId: 'wish', details: { type: 'wants' } })];
    // Of the four copies only the one marked as a want is left, since the deck owns the other
    // three.
    expect(quantities(neededCardsOf(buildDeck({ main }), {}, true).missing)).toEqual([1]);
  });

  it('speaks of Arena only to those who have an Arena collection', () => {
    const historic = { ...deck, format: 'historic' };
    expect(neededCardsOf(historic, {}, true).arena).toBeUndefined();
    expect(neededCardsOf(historic, { arena: createArenaBinder() }, true).arena).toBeUndefined();
    const arena = createArenaBinder('Ada#1', binderOf(1).cards);
    // Arena compares the whole played deck even when it counts as inventory: 4 copies less 1
    // collected is 3.
    expect(quantities(neededCardsOf(historic, { arena }, true).arena)).toEqual([3]);
  });

  it('counts the copies whose cards could not be loaded', () => {
    const main = forDisplay([copies(2)], [copies(2), buildEntry('Unknown', 3)]);
    expect(neededCardsOf(buildDeck({ main }), {}, false).unloaded).toBe(3);
  });

  it('hands over a chosen printing with nothing of the old one', () => {
    const old = buildDeck({ main: [copies(2, { promo: true })] });
    const printing = { ...shock, id: 'other', collector_number: '7' };
    const chosen = toNeededCard(printing, 1, 'foil');
    const selection = withSelected(NOTHING_SELECTED, 'missing', shock.oracle_id, chosen);
    // The new printing matches the deck entry through the shared oracle_id. A leftover promo flag
    // would fail this comparison.
    expect(bulkCardsOf(old, selection).merged).toEqual([
      { ...printing, quantity: 1, details: { finish: 'foil' } },
    ]);
  });
});
