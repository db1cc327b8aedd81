/*
 * Fills an account on a test server with decks and one large binder, both drawn from the same
 * prepared printings, so that the decks' cards are also in the binder.
 */
import type { TestAccount } from '../backend/testing';
import { serverDecks } from '../e2e/support/deck-editor';
import type { Server } from '../e2e/support/server';
import { CATALOGUES } from './prepared-catalogue';

/** The printings that the decks and the binder hold. */
const CARDS = Array.from({ length: CATALOGUES.account.size }, (_, number) =>
  CATALOGUES.account.card(number),
);
const BINDER_ENTRIES = 20_000;

function entries(from: number, count: number) {
  return CARDS.slice(from, from + count).map(({ id, oracle_id }) => ({
    id,
    oracle_id,
    refId: id,
    quantity: 1,
  }));
}

/** Decks of a format without limits. The first has 100 entries, the second 540. */
export async function createDecks(
  server: Server,
  account: TestAccount,
  count: number,
): Promise<string[]> {
  const ids: string[] = [];
  for (let number = 0; number < count; number++) {
    // Each deck starts five printings after the one before, so neighbours of 30 entries share 25.
    // Past the second deck the lookup is undefined and 30 applies.
    const main = entries(number * 5, [100, 540][number] ?? 30);
    const fields = { name: `Deck ${number}`, format: 'other', main, sb: entries(3000, 15) };
    ids.push(
      await serverDecks(server, account).create({ ...fields, inventoryEnabled: number > 400 }),
    );
  }
  return ids;
}

export async function createBinder(server: Server, { user, token }: TestAccount): Promise<void> {
  // The binder's size is reached by repeating every printing: a catalogue of 5,000 would need 4
  // copies. The copy's number goes into `refId`, which keeps the entries of one printing apart.
  const copies = Array.from({ length: BINDER_ENTRIES / CARDS.length }, (_, copy) => copy);
  const cards = Object.fromEntries(
    CARDS.map(({ id, oracle_id }) => [
      oracle_id,
      { [id]: copies.map((copy) => ({ refId: `${copy}-${id}`, quantity: 1 })) },
    ]),
  );
  const body = {
    id: crypto.randomUUID(),
    name: 'All',
    type: 'haves',
    inventoryEnabled: true,
    cards,
  };
  await server.request(`PUT /api/users/${user.id}/binders/${body.id}`, { token, body });
}
