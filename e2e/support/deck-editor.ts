/*
 * Gives deck tests two views of the same deck: `serverDecks` writes and reads it through the back
 * end's API, and `deckEditor` finds its rows and controls on the page. A test typically creates a
 * deck for an account, changes it on screen and compares what `get` returns. Card names are turned
 * into ids by searching the catalogue.
 */
import type { Locator, Page } from '@playwright/test';
import type { TestAccount } from '../../backend/testing';
import { openAccount } from './account';
import { findCards } from './catalogue';
import { step } from './drivers';
import type { Server } from './server';

/** Entries by zone, such as `{ main: { 'Lightning Bolt': 4 } }`. */
type Lists = Partial<Record<'main' | 'sb' | 'command' | 'maybe', Record<string, number>>>;

export interface StoredEntry {
  id: string;
  oracle_id: string;
  refId: string;
  quantity: number;
  details?: Record<string, unknown>;
}

/**
 * Unlike in `Lists`, all four zones are required here.
 */
export interface StoredDeck extends Record<keyof Lists, StoredEntry[]> {
  id: string;
  name: string;
  version: number;
}

/** An account's decks as the back end has them. */
export function serverDecks(server: Server, { user, token }: TestAccount) {
  const path = (id: string) => `/api/users/${user.id}/decks/${id}`;
  const put = (deck: Partial<StoredDeck> & { id: string }) =>
    server.request(`PUT ${path(deck.id)}`, { token, body: deck });
  // Takes the first card found and throws if there is none, so a misspelt name fails at once. The
  // refId is the oracle id, so it can be foretold, and the same card in two zones has the same
  // one.
  const entryOf = async ([name, quantity]: [string, number]): Promise<StoredEntry> => {
    // The quoting makes the query `name="Lightning Bolt"` and escapes quotes within a name.
    const [card] = await findCards(server, `name=${JSON.stringify(name)}`);
    if (!card) throw new Error(`The catalogue has no "${name}".`);
    return { id: card.id, oracle_id: card.oracle_id, refId: card.oracle_id, quantity };
  };
  return {
    put,
    async get(id: string): Promise<StoredDeck> {
      const reply = await server.request<{ docs: StoredDeck[] }>('POST /api/decks/bulk', {
        token,
        body: { ids: [id] },
      });
      return reply.body.docs[0]!;
    },
    /** Gives the new deck's id. */
    async create(fields: object, lists: Lists = {}): Promise<string> {
      const deck = {
        id: crypto.randomUUID(),
        format: 'modern',
        main: [],
        sb: [],
        command: [],
        maybe: [],
        ...fields,
      };
      // Runs after `fields` is spread, so a zone in `lists` replaces the same zone there. Zones in
      // neither stay empty.
      for (const [zone, list] of Object.entries(lists)) {
        Object.assign(deck, { [zone]: await Promise.all(Object.entries(list).map(entryOf)) });
      }
      await put(deck);
      return deck.id;
    },
  };
}

export async function signUpAndIn(page: Page, server: Server): Promise<TestAccount> {
  const account = await server.signUp();
  await openAccount(page, account);
  return account;
}

/** The deck page that is on screen. */
export function deckEditor(page: Page) {
  // Ionic keeps earlier pages in the document and marks them hidden, so without this an older deck
  // page could match too.
  const root = page.locator('app-decklist-view:not(.ion-page-hidden)');
  const rows = root.locator('qv-deck-active-zone-card:visible');
  // `hasText` matches part of the text in any case, so "Opt" also fits a row with "Adopt". The
  // first such row in the page's order is taken.
  const row = (name: string): Locator => rows.filter({ hasText: name }).first();
  return {
    root,
    rows,
    row,
    step: (name: string, way: 'Increase' | 'Decrease') => step(row(name), way),
    quantity: (name: string) => row(name).locator('qv-quantity-indicator'),
    lock: root.locator('[tourStep=decklist_edit_unlock]'),
    zone: (name: string) => root.locator('ion-segment-button', { hasText: name }),
    legality: root.locator('qv-validation-indicator button'),
  };
}
