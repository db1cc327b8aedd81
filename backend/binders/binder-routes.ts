import type { FastifyInstance } from 'fastify';
import { type Binder, type BinderPatchRequest, getCardCount } from '#collection/core/pure';
import type { Backend } from '../backend';
import { documentRoutes } from '../documents/document-routes';
import { OwnedDocuments } from '../documents/owned-documents';
import { Schema } from '../http/schema';
import { binderTrends } from './binder-trends';
import { patchBinder } from './patch-binder';
import { SAMPLE_BINDERS_DATE, sampleBinders } from './sample-binders';

/** An entry takes about 300 bytes, so this is room for 200,000 of them. */
const BODY_LIMIT = 64 * 2 ** 20;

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
  diff: Schema.openRecord(),
  checksum: Schema.text(8, 1),
  diffVersion: Schema.integer(1, 1),
});

export function binderRoutes(server: FastifyInstance, backend: Backend): void {
  const { database, sessions, catalogue } = backend;
  const binders = new OwnedDocuments<Binder>(database, 'binders', {
    complete: (binder) => ({
      ...binder,
      cards: binder.cards ?? {},
      totalCards: getCardCount(binder.cards),
    }),
  });
  binders.publish(sampleBinders(catalogue), SAMPLE_BINDERS_DATE);

  documentRoutes(server, sessions, binders, { members: MEMBERS, bodyLimit: BODY_LIMIT });

  server.put<{ Params: { userId: string; id: string }; Body: BinderPatchRequest }>(
    '/api/users/:userId/binders/:id/patch',
    { bodyLimit: BODY_LIMIT, schema: { body: PATCH } },
    async ({ params, body }) => ({ doc: await patchBinder(binders, params, body) }),
  );

  server.get<{ Params: { id: string } }>('/api/binders/:id/trends-v1', (request) => {
    const binder = binders.read(request.params.id, sessions.find(request)?.userId);
    return { doc: binder ? binderTrends(binder, catalogue) : null };
  });
}
