import type { FastifyError, FastifyInstance } from 'fastify';
import { HttpError } from './http-error';

/** More than any client of ours sends. */
const MAX_DISCARDED_BYTES = 2 ** 28;

/** Refusals are explained to the client. Our own faults are logged, and their details kept here. */
export function answerErrors(server: FastifyInstance): void {
  server.setErrorHandler<FastifyError>((error, request, reply) => {
    const { code, statusCode = 500, message } = error;
    // The page was closed before the first piece of its file had been read.
    if (code === 'ERR_STREAM_PREMATURE_CLOSE') return void request.raw.destroy();
    reply.type('application/json').removeHeader('cache-control');
    // A large body is refused before it has come. A browser that is still sending it when the
    // connection closes would report a broken line in place of the refusal.
    if (Number(request.headers['content-length']) <= MAX_DISCARDED_BYTES) {
      reply.removeHeader('connection');
      request.raw.resume();
    }
    if (statusCode < 500 || error instanceof HttpError) {
      return reply.code(statusCode).send({ message });
    }
    // The route's pattern, since the URL itself may hold a token.
    console.error(`${request.method} ${request.routeOptions.url} failed:`, error);
    return reply.code(500).send({ message: 'The back end failed to answer.' });
  });
}
