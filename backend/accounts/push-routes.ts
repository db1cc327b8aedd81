/*
 * Keeps one table of device tokens, each with the user it belongs to or none. Registering ties a
 * token to the session's user. The two deletions differ: one clears the user and keeps the token,
 * the other removes the row.
 */
import type { FastifyInstance } from 'fastify';
import type { Backend } from '../backend';
import { Schema } from '../http/schema';

/**
 * The push token routes need no sign-in: only the device knows its token, and it detaches it after
 * a sign-out.
 */
export function pushRoutes(server: FastifyInstance, { database, sessions }: Backend): void {
  // Deleting an account keeps its tokens, with no user.
  database.exec(`CREATE TABLE IF NOT EXISTS push_tokens (
    token TEXT PRIMARY KEY,
    user_id TEXT REFERENCES users ON DELETE SET NULL
  )`);
  const named = Schema.record({ token: Schema.text(4096, 1) });

  server.post<{ Body: { token: string } }>(
    '/api/v1/push/tokens',
    { schema: { body: named } },
    (request) => {
      const { token } = request.body;
      const userId = sessions.find(request)?.userId ?? null;
      // The token is the primary key, so registering it again replaces its row. Without a session,
      // that clears an earlier user.
      database.run('INSERT OR REPLACE INTO push_tokens VALUES (?, ?)', token, userId);
      return { token, userId };
    },
  );

  server.delete<{ Params: { token: string } }>(
    '/api/v1/push/tokens/:token/userId',
    { schema: { params: named } },
    ({ params: { token } }) => {
      database.run('UPDATE push_tokens SET user_id = NULL WHERE token = ?', token);
      return { token, userId: null };
    },
  );

  server.delete<{ Params: { token: string } }>(
    '/api/v1/push/tokens/:token',
    { schema: { params: named } },
    ({ params: { token } }) => {
      database.run('DELETE FROM push_tokens WHERE token = ?', token);
      return { token };
    },
  );
}
