import type { FastifyInstance } from 'fastify';
import type { Sessions } from './sessions';

/**
 * Guards routes by the form of their path, so that no folder can forget to: one with the parameter
 * `:userId` is for that user alone, and one with the segment `admin` for administrators.
 */
export function guardRoutes(server: FastifyInstance, sessions: Sessions): void {
  server.addHook<{ Params: { userId?: string } }>('onRequest', async (request) => {
    const segments = request.routeOptions.url?.split('/') ?? [];
    if (segments.includes('admin')) sessions.requireAdmin(request);
    else if (segments.includes(':userId')) sessions.require(request, request.params.userId ?? '');
  });
}
