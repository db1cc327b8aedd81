/*
 * Signs up a fresh account on the given server and hands out helpers that share its token, so
 * tests can store and read tournaments through the API.
 */
import type { BrowserContext } from '@playwright/test';
import type { Tournament } from '#tournaments/core/pure';
import { rememberSignIn } from './deck-owner';
import type { Server } from './server';

/** A new account, with its tournaments as the back end has them. */
export async function tournamentHost(server: Server) {
  const account = await server.signUp();
  const { token } = account;
  return {
    rememberIn: (context: BrowserContext) => rememberSignIn(context, account),
    // The path takes the id from the event, so two events with one id address the same record.
    async put(event: Tournament): Promise<void> {
      await server.request(`PUT /api/events/${event.id}`, { token, body: { event } });
    },
    async read(id: string): Promise<Tournament | null> {
      const path = `GET /api/events/${id}/custom`;
      return (await server.request<{ doc: Tournament | null }>(path, { token })).body.doc;
    },
  };
}
