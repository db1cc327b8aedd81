import type { FastifyInstance } from 'fastify';
import type { Sessions } from '../accounts/sessions';
import { HttpError } from '../http/http-error';
import { PAGE_QUERY, pageOf, pageWithin, type PageQuery } from '../http/paging';
import { type JsonSchema, Schema } from '../http/schema';
import { type Draft, MAX_RECORD_BYTES, type OwnedDocuments } from './owned-documents';

const MAX_IDS = 1000;
/** Devices send some forty. */
const MAX_LINEAGE = 1000;

export interface DocumentRouteOptions {
  /** The members that the back end itself reads. All others are stored unchecked. */
  members: Record<string, JsonSchema>;
  /** The request body limit in bytes, for records that may exceed the server's default limit. */
  bodyLimit?: number;
  /** Throws to refuse a body before the schema walks all of it. */
  screen?(body: unknown): void;
}

/** The paths that decks and binders have in common: one, many, a user's list, save and delete. */
export function documentRoutes<Doc extends Draft>(
  server: FastifyInstance,
  sessions: Sessions,
  documents: OwnedDocuments<Doc>,
  { members, bodyLimit, screen }: DocumentRouteOptions,
): void {
  const all = `/api/${documents.kind}`;
  const own = `/api/users/:userId/${documents.kind}`;
  const params = Schema.record({ userId: Schema.id, id: Schema.id });

  server.get<{ Params: { id: string } }>(`${all}/:id`, (request) => ({
    doc: documents.read(request.params.id, sessions.find(request)?.userId) ?? null,
  }));

  server.post<{ Body: { ids: string[] } }>(
    `${all}/bulk`,
    { schema: { body: Schema.record({ ids: Schema.list(Schema.id, MAX_IDS) }) } },
    (request) => {
      const readerId = sessions.find(request)?.userId;
      const ids = [...new Set(request.body.ids)];
      if (ids.reduce((sum, id) => sum + documents.sizeOf(id, readerId), 0) > MAX_RECORD_BYTES) {
        throw new HttpError(413, 'This is too much to read at once. Ask for fewer.');
      }
      const docs = ids.flatMap((id) => documents.read(id, readerId) ?? []);
      // Clients never ask for a second page of a bulk read.
      return pageOf(docs, { limit: MAX_IDS }, (doc) => doc);
    },
  );

  server.get<{ Params: { userId: string }; Querystring: PageQuery }>(
    own,
    { schema: { querystring: Schema.record({}, PAGE_QUERY) } },
    // Never refused for its size, or the user's sync would stop for good.
    ({ params: { userId }, query }) => {
      const page = pageWithin(documents.idsOf(userId), query, (id) => documents.sizeOf(id, userId));
      return { ...page, docs: page.docs.map((id) => documents.read(id, userId)) };
    },
  );

  const body = Schema.openRecord({
    id: Schema.id,
    private: Schema.flag,
    version: Schema.integer(0, Number.MAX_SAFE_INTEGER),
    updated: Schema.text(),
    lineage: Schema.list({}, MAX_LINEAGE),
    ...members,
  });
  server.put<{ Params: { userId: string; id: string } }>(
    `${own}/:id`,
    { bodyLimit, schema: { params, body }, preValidation: async ({ body }) => screen?.(body) },
    (request) => {
      const { userId, id } = request.params;
      const draft = request.body as Doc;
      if (draft.id !== id) throw new HttpError(400, 'The record has another id than its address.');
      return { doc: documents.save(userId, draft) };
    },
  );

  server.delete<{ Params: { userId: string; id: string } }>(
    `${own}/:id`,
    { schema: { params } },
    ({ params: { userId, id } }) => {
      documents.delete(userId, id);
      return { doc: null };
    },
  );
}
