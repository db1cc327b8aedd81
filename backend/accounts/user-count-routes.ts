/*
 * Serves three figures about the accounts: their total, how many are near a place, and how many
 * were made per day.
 */
import type { FastifyInstance } from 'fastify';
import type { Backend } from '../backend';
import { Schema } from '../http/schema';
import { adminsOnly } from './guard-routes';
import { AREA, type Area, isNear } from './is-near';

export function userCountRoutes(server: FastifyInstance, { users, sessions }: Backend): void {
  // The nearby count spreads this first and then sets its own `schema`, which replaces the empty
  // one.
  const guarded = { ...adminsOnly(sessions), schema: {} };

  server.get('/api/v1/admin/users/count', { schema: {} }, () => users.count());

  server.get<{ Querystring: Area }>(
    '/api/v1/users/count',
    { ...guarded, schema: { querystring: Schema.record(AREA) } },
    ({ query }) => users.contacts().filter(({ preferences }) => isNear(preferences, query)).length,
  );

  server.get('/api/v1/users/creation-rate', guarded, () => users.createdPerDay());
}
