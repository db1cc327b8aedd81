/*
 * Serves users' binders and the published samples. Reading, saving and deleting come from the
 * shared `documentRoutes`, set up here with the fields and checks of a binder; patches and price
 * trends have routes of their own. All of them work on the same `OwnedDocuments` store.
 */
import type { FastifyInstance } from 'fastify';
import { type Binder, type BinderPatchRequest, getCardCount } from '#collection/core/pure';
import type { Backend } from '../backend';
import { documentRoutes } from '../documents/document-routes';
import { MAX_RECORD_BYTES, OwnedDocuments } from '../documents/owned-documents';
import { Schema } from '../http/schema';
import { binderTrends } from './binder-trends';
import { checkEntries, MAX_ENTRIES } from './check-entries';
import { patchBinder } from './patch-binder';
import { SAMPLE_BINDERS_DATE, sampleBinders } from './sample-binders';

/**
 * Nested twice, this describes `cards`: entries are listed by `oracle_id` and then by `id`, as in
 * `{ o1: { p1: [entry] } }`.
 */
const keyed = (values: object) => ({ type: 'object', additionalProperties: values });

const MEMBERS = {
  // Checks only the shape. The schema converts the fields that it checks, which would change the
  // checksum.
  cards: keyed(keyed(Schema.list({ type: 'object' }))),
  type: Schema.text(100),
  tags: Schema.list(Schema.text(), 1000),
};

const PATCH = Schema.record({
  id: Schema.id,
  // Every entry may go and another come.
  diff: Schema.openRecord({ cards: Schema.list({ type: 'object' }, 2 * MAX_ENTRIES) }),
  checksum: Schema.text(8, 1),
  diffVersion: Schema.integer(1, 1),
});

export function binderRoutes(server: FastifyInstance, backend: Backend): void {
  const { database, sessions, catalogue } = backend;
  // `totalCards` is set after the spread, so it follows from the cards and a number sent by the
  // client does not count.
  const binders = new OwnedDocuments<Binder>(database, 'binders', {
    complete: (binder) => ({
      ...binder,
      cards: binder.cards ?? {},
      totalCards: getCardCount(binder.cards),
    }),
  });
  binders.publish(sampleBinders(catalogue, backend.settings.tourBinderId), SAMPLE_BINDERS_DATE);

  documentRoutes(server, sessions, binders, {
    members: MEMBERS,
    bodyLimit: MAX_RECORD_BYTES,
    screen: checkEntries,
  });

  server.put<{ Params: { userId: string; id: string }; Body: BinderPatchRequest }>(
    '/api/users/:userId/binders/:id/patch',
    { bodyLimit: MAX_RECORD_BYTES, schema: { body: PATCH } },
    async ({ params, body }) => ({ doc: await patchBinder(binders, params, body) }),
  );

  server.get<{ Params: { id: string } }>('/api/binders/:id/trends-v1', (request) => {
    // A visitor has no user id, so a private binder is not found for them and the answer is
    // `null`, as for an unknown id.
    const binder = binders.read(request.params.id, sessions.find(request)?.userId);
    return { doc: binder ? binderTrends(binder, catalogue) : null };
  });
}
