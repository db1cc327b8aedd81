import type { FastifyInstance } from 'fastify';

/** Headers for every reply; a route may replace them. `pagePolicy` is for the page alone. */
export function sendSecurityHeaders(server: FastifyInstance): void {
  server.addHook('onRequest', async (_, reply) => {
    reply.headers({
      'x-content-type-options': 'nosniff',
      'referrer-policy': 'strict-origin-when-cross-origin',
    });
  });
}
