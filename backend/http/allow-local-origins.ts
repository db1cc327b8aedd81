import type { FastifyInstance } from 'fastify';

const LOCAL_ORIGIN = /^(https?|capacitor):\/\/(localhost|127\.0\.0\.1)(:\d+)?$/;

/** Admits pages of a development server or a native shell, which have origins of their own. */
export function allowLocalOrigins(server: FastifyInstance): void {
  server.addHook('onRequest', async ({ method, headers: { origin } }, reply) => {
    reply.header('vary', 'origin');
    if (!origin || !LOCAL_ORIGIN.test(origin)) return;
    reply.header('access-control-allow-origin', origin);
    if (method !== 'OPTIONS') return;
    await reply
      .header('access-control-allow-methods', 'GET, POST, PUT, DELETE')
      .header('access-control-allow-headers', 'authorization, content-type')
      .code(204)
      .send();
  });
}
