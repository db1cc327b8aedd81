import type { FastifyError, FastifyInstance } from 'fastify';
import { HttpError } from './http-error';

/** Refusals are explained to the client. Our own faults are logged, and their details kept here. */
export function answerErrors(server: FastifyInstance): void {
  server.setErrorHandler<FastifyError>((error, request, reply) => {
    const { statusCode = 500, message } = error;
    reply.type('application/json').removeHeader('cache-control');
    if (statusCode < 500 || error instanceof HttpError) {
      return reply.code(statusCode).send({ message });
    }
    // The route's pattern, since the URL itself may hold a token.
    console.error(`${request.method} ${request.routeOptions.url} failed:`, error);
    return reply.code(500).send({ message: 'The back end failed to answer.' });
  });
}
