/*
 * Sets up an account whose decks and binders are written straight to the back end, and lets a
 * browser start out signed in, with no login form. `deckOwner` ties these to one new user, while
 * `rememberSignIn` also serves an account from elsewhere.
 */
import type { BrowserContext } from '@playwright/test';
import type { Deck } from '#decks/core/pure';
import type { Server } from './server';

/** A new account, with its decks and binders as the back end has them. */
export async function deckOwner(server: Server) {
  const { user, token, email, password } = await server.signUp();
  const put = async <T extends { id: string }>(kind: string, fields: Partial<T>): Promise<T> => {
    const body = { id: crypto.randomUUID(), ...fields };
    const path = `PUT /api/users/${user.id}/${kind}/${body.id}`;
    // Returns the server's version of the document, not the body that was sent.
    return (await server.request<{ doc: T }>(path, { token, body })).body.doc;
  };
  return {
    email,
    password,
    putDeck: (fields: Partial<Deck>) => put<Deck>('decks', { format: 'modern', ...fields }),
    putBinder: (fields: object) => put('binders', fields),
    async decks(): Promise<Deck[]> {
      // Holds at most 100 decks, as no second page is fetched.
      const path = `GET /api/users/${user.id}/decks?limit=100`;
      return (await server.request<{ docs: Deck[] }>(path, { token })).body.docs;
    },
    rememberIn: (context: BrowserContext) => rememberSignIn(context, { user, token }),
  };
}

/** Lets the browser start as one that remembers this sign-in. */
export async function rememberSignIn(
  context: BrowserContext,
  { user, token }: { user: object; token: string },
): Promise<void> {
  // The expiry is the largest safe integer, so the sign-in doesn't run out during a test.
  const record = { ...user, token: { token, expires: Number.MAX_SAFE_INTEGER } };
  await context.addInitScript((record) => {
    // The script runs on every page load. A token already there is kept, but once it is removed
    // the next load puts this one back.
    if (location.protocol === 'about:' || localStorage.getItem('qv_a_t')) return;
    localStorage.setItem('qv_a_t', JSON.stringify(record.token));
    localStorage.setItem('qv_a_t_user', JSON.stringify(record));
  }, record);
}

/** The content of a published deck, for a copy of the user's own. */
export async function sampleDeck(server: Server, id: string): Promise<Partial<Deck>> {
  const { doc } = (await server.request<{ doc: Deck }>(`GET /api/decks/${id}`)).body;
  // The id is left out, so `putDeck` gives the copy a new one.
  const { name, description, format, featuredCard, tags, main, sb, command, maybe } = doc;
  return { name, description, format, featuredCard, tags, main, sb, command, maybe };
}
