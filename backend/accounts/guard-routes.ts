import type { FastifyInstance, FastifyRequest } from 'fastify';
import type { Sessions } from './sessions';

/**
 * Guards routes by the form of their path, so that no folder can forget to: one with the parameter
 * `:userId` is for that user alone, and one with the segment `admin` for administrators.
 */
export function guardRoutes(server: FastifyInstance, sessions: Sessions): void {
  const guard = async (request: FastifyRequest<{ Params: { userId?: string } }>) => {
    const segments = request.routeOptions.url?.split('/') ?? [];
    if (segments.includes('admin')) sessions.requireAdmin(request);
    else if (segments.includes(':userId')) sessions.require(request, request.params.userId ?? '');
  };
  server.addHook('onRequest', (request) => sessions.readToken(request));
  server.addHook('onRequest', guard);
  // A sender can hold the body back for as long as it likes, and the session may end meanwhile.
  server.addHook('preHandler', guard);
}

/** The options of a route that is for administrators although its path doesn't say so. */
export function adminsOnly(sessions: Sessions) {
  const admitAdmins = async (request: FastifyRequest) => sessions.requireAdmin(request);
  return { onRequest: admitAdmins, preHandler: admitAdmins };
}
