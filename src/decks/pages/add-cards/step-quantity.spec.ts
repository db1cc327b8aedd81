/*
 * Checks how stepQuantity spreads a step over several printings of a card, and that it leaves a
 * deck of another user unchanged.
 */
import { OTHER_USER_ID } from '#core/testing';
import { buildEntry, buildSavedDeck, startDecks } from '#decks/core/testing';
import { stepQuantity } from './step-quantity';

/**
 * Its id matches neither entry, so the printings must be found by oracle_id. The id itself shows
 * up only when the zone was empty.
 */
const card = { id: 'reprint', oracle_id: 'oracle-shock' };
const twoPrintings = [buildEntry('Shock', 2), buildEntry('Shock', 1, { id: 'promo' })];

describe('stepQuantity', () => {
  // Taking 2 from 2 and 1 uses up the promo first and then one of the others. Taking 5 stops at an
  // empty zone.
  it.each([
    [twoPrintings, 1, { shock: 2, promo: 2 }],
    [twoPrintings, -2, { shock: 1 }],
    [twoPrintings, -5, {}],
    [[], 2, { reprint: 2 }],
  ])('changes the last entries first (%#)', async (sb, step, expected) => {
    const { decks } = await startDecks();
    const { id } = decks.createDeck({ sb });
    stepQuantity(decks, { deckId: id, zone: 'sb', card }, step);
    const held = decks.query.getEntity(id)!.sb.map((entry) => [entry.id, entry.quantity]);
    expect(Object.fromEntries(held)).toEqual(expected);
  });

  it("leaves another user's deck alone", async () => {
    const { decks } = await startDecks();
    decks.storeDecks([buildSavedDeck(OTHER_USER_ID)]);
    stepQuantity(decks, { deckId: 'deck', zone: 'main', card }, 1);
    expect(decks.query.getEntity('deck')?.main).toEqual([]);
  });
});
