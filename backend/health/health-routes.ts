import type { FastifyInstance } from 'fastify';
import type { Backend } from '../backend';

/** The health check. It reads a table, so a database that fails makes it fail too. */
export function healthRoutes(server: FastifyInstance, { database }: Backend): void {
  server.get('/api', { schema: {} }, () => {
    database.get('SELECT 1 FROM users LIMIT 1');
    return 'Healthy.';
  });
}
