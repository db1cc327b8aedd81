import type { FastifyInstance } from 'fastify';
import type { Backend } from '../backend';
import { Schema } from '../http/schema';
import { Deletions } from './deletions';

/** More than an account can hold, since a device asks about all that it misses at once. */
const MAX_IDS = 50_000;

/** Tells a device whether what it misses in a user's lists was deleted, whatever its kind. */
export function deletionRoutes(server: FastifyInstance, { database }: Backend): void {
  const deletions = new Deletions(database);
  server.post<{ Params: { userId: string }; Body: { ids: string[] } }>(
    '/api/users/:userId/deletions',
    { schema: { body: Schema.record({ ids: Schema.list(Schema.id, MAX_IDS) }) } },
    ({ params: { userId }, body }) => ({
      docs: body.ids.map((id) => ({ id, deleted: deletions.has(userId, id) })),
    }),
  );
}
