import type { FastifyInstance } from 'fastify';
import type { Backend } from '../backend';
import { PAGE_QUERY, pageOf, type PageQuery } from '../http/paging';
import { Schema } from '../http/schema';
import { ArenaData } from './arena-data';

const PAGED = { schema: { querystring: Schema.record({}, PAGE_QUERY) } };

export function arenaRoutes(server: FastifyInstance, { database, sessions }: Backend): void {
  const arena = new ArenaData(database);

  server.get<{ Params: { userId: string }; Querystring: PageQuery }>(
    '/api/users/:userId/arena/accounts',
    PAGED,
    ({ params, query }) => pageOf(arena.accounts(params.userId), query, (account) => account),
  );

  server.get<{ Params: { arenaUserId: string } }>(
    '/api/arena/users/:arenaUserId/collection',
    (request) => ({
      doc: arena.collection(sessions.require(request).userId, request.params.arenaUserId) ?? null,
    }),
  );

  server.get<{ Params: { arenaUserId: string }; Querystring: PageQuery }>(
    '/api/arena/users/:arenaUserId/decks',
    PAGED,
    (request) => {
      const decks = arena.decks(sessions.require(request).userId, request.params.arenaUserId);
      return pageOf(decks, request.query, (deck) => deck);
    },
  );

  // The page of any deck may ask for this, so a visitor is told of no games instead of refused.
  server.get<{ Params: { id: string } }>('/api/decks/:id/arena-winrate', (request) => {
    const session = sessions.find(request);
    return { doc: (session && arena.winRecord(session.userId, request.params.id)) ?? null };
  });
}
