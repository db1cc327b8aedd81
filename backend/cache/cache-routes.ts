/*
 * Lets administrators see which groups and keys the reply cache holds, and clear one group or all
 * of them.
 */
import type { FastifyInstance } from 'fastify';
import { adminsOnly } from '../accounts/guard-routes';
import type { Backend } from '../backend';
import { Schema } from '../http/schema';

export function cacheRoutes(server: FastifyInstance, { cache, sessions }: Backend): void {
  const guarded = { ...adminsOnly(sessions), schema: {} };

  server.get('/api/cache/groups', guarded, () => Object.keys(cache.index()));

  server.get('/api/cache/index', guarded, () => cache.index());

  // Spreading the guard first keeps the administrator check while the schema is replaced by one
  // that admits the key.
  server.get<{ Querystring: { key?: string } }>(
    '/api/cache/clear',
    { ...guarded, schema: { querystring: Schema.record({}, { key: Schema.text() }) } },
    ({ query: { key } }) => {
      // An empty key is an unknown one: it is what arrives of an unencoded "?key=#x".
      if (key === undefined) cache.clearAll();
      else cache.clear(key);
      // The reply is the index after clearing: a cleared group is still listed, with no keys.
      return cache.index();
    },
  );
}
