import type { FastifyInstance } from 'fastify';
import { CacheControl } from './cache-control';

/** Replies hold tokens and private records, so a route must say so itself if one may be cached. */
export function forbidCaching(server: FastifyInstance): void {
  server.addHook('onSend', (_, reply, payload, done) => {
    if (!reply.hasHeader('cache-control')) reply.header('cache-control', CacheControl.never);
    done(null, payload);
  });
}
