import type { FastifyInstance } from 'fastify';
import type { Backend } from '../backend';
import { PAGE_QUERY, pageOf, type PageQuery } from '../http/paging';
import { Schema } from '../http/schema';
import { LiveConnection } from './live-connection';
import { STARTING_HAND } from './simulation-schemas';
import { Simulations } from './simulations';
import { Subscriber } from './subscriber';
import { TableCalls } from './table-calls';

/** As much of a socket of the package ws as is used here. */
interface Socket {
  send(text: string): void;
  close(): void;
  on(event: 'message' | 'close', listener: (data: Buffer) => void): void;
}

interface StartingHand {
  cards: { id?: unknown }[];
  replaced?: { id?: unknown }[];
}

const toId = ({ id }: { id?: unknown }) => ({ id });

export function simulationRoutes(server: FastifyInstance, backend: Backend): void {
  const { database, sessions } = backend;
  const simulations = new Simulations(database);
  const calls = new TableCalls(simulations);
  backend.users.beforeDelete((userId) => calls.dismiss(userId));
  database.exec(`CREATE TABLE IF NOT EXISTS starting_hands (
    user_id TEXT NOT NULL REFERENCES users ON DELETE CASCADE,
    created TEXT NOT NULL,
    hand TEXT NOT NULL
  )`);

  server.get<{ Params: { userId: string }; Querystring: PageQuery }>(
    '/api/users/:userId/simulation',
    { schema: { querystring: Schema.record({}, PAGE_QUERY) } },
    ({ params, query: { page } }) => {
      // The application reads one page, and drops the tables that it lacks.
      const all = simulations.ofUser(params.userId);
      return pageOf(all, { page, limit: all.length }, (simulation) => simulation, Infinity);
    },
  );

  server.get<{ Params: { code: string } }>(
    '/api/simulation/:code',
    { schema: { params: Schema.record({ code: Schema.text(4096) }) } },
    (request) => {
      const user = backend.users.get(sessions.require(request).userId);
      const found = simulations.byCode(request.params.code);
      // Codes are short, so somebody who may not read the table doesn't learn that there is one.
      return { doc: found && calls.mayRead(user, found.id) ? found : null };
    },
  );

  server.post<{ Body: StartingHand }>(
    '/api/stats/starting-hands/simulator',
    { schema: { body: STARTING_HAND } },
    (request) => {
      // The page sends whole card records, which would soon be most of the database.
      const { cards, replaced = [], ...hand } = request.body;
      const stored = { ...hand, cards: cards.map(toId), replaced: replaced.map(toId) };
      const values = [
        sessions.require(request).userId,
        new Date().toISOString(),
        JSON.stringify(stored),
      ];
      database.run('INSERT INTO starting_hands VALUES (?, ?, ?)', ...values);
      return { doc: null };
    },
  );

  server.get('/api/live', { websocket: true }, (socket: Socket, request) => {
    const send = (message: object) => socket.send(JSON.stringify(message));
    // Merely skipping an event would leave the client with stale models. After a close it
    // subscribes again, and is refused until it has signed in.
    const subscriber = new Subscriber(simulations, (event) =>
      connection.isSignedIn() ? send(event) : socket.close(),
    );
    const connection: LiveConnection = new LiveConnection(backend, calls, {
      send,
      subscriber,
      isValid: (schema, value) => !!request.compileValidationSchema(schema)(value),
    });
    calls.subscribers.add(subscriber);
    socket.on('message', (data) => connection.receive(data.toString()));
    socket.on('close', () => calls.subscribers.delete(subscriber));
  });
}
