/*
 * Connects the addresses for tournaments to `Events`, which holds the records, and to the
 * sessions, which tell who is asking. A record passes `checkEvent` before it is created or saved.
 */
import type { FastifyInstance } from 'fastify';
import type { Backend } from '../backend';
import { HttpError } from '../http/http-error';
import { PAGE_QUERY, pageOf, type PageQuery } from '../http/paging';
import { Schema } from '../http/schema';
import { checkEvent } from './check-event';
import { Events } from './events';
import { sampleEvent } from './sample-event';

interface Sent {
  Params: { id: string };
  Body: { event: Record<string, unknown> };
}

/** Tournaments: create, save, read by id, and a host's list. */
export function eventRoutes(server: FastifyInstance, { database, sessions }: Backend): void {
  const events = new Events(database);
  // Done on registration, so the sample can be read before anybody has saved a tournament.
  events.publish(sampleEvent());
  const params = Schema.record({ id: Schema.id });
  const body = Schema.record({ event: Schema.openRecord() });

  server.post<Sent>('/api/events/create/custom', { schema: { body } }, (request) => ({
    doc: events.create(sessions.require(request).userId, checkEvent(request.body.event)),
  }));

  server.put<Sent>('/api/events/:id', { schema: { params, body } }, (request) => {
    const { userId } = sessions.require(request);
    const event = checkEvent(request.body.event);
    // `save` goes by the id in the record, so a different one in the address would store the
    // change under an unexpected tournament.
    if (event.id !== request.params.id) {
      throw new HttpError(400, 'The record has another id than its address.');
    }
    return events.save(userId, event);
  });

  server.get<Pick<Sent, 'Params'>>('/api/events/:id/custom', (request) => ({
    doc: events.read(request.params.id, sessions.find(request)?.userId) ?? null,
  }));

  server.get<{ Params: { userId: string }; Querystring: PageQuery }>(
    '/api/users/:userId/events',
    { schema: { querystring: Schema.record({}, PAGE_QUERY) } },
    ({ params: { userId }, query }) =>
      pageOf(events.idsOf(userId), query, (id) => events.read(id, userId)),
  );
}
