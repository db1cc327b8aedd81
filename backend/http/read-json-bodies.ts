import type { FastifyInstance } from 'fastify';
import { HttpError } from './http-error';

const MAX_DEPTH = 64;

/** Far deeper nesting parses well, but overflows the stack of whatever walks it later. */
function isTooDeep(value: unknown, depth = 0): boolean {
  if (typeof value !== 'object' || value === null) return false;
  return depth >= MAX_DEPTH || Object.values(value).some((item) => isTooDeep(item, depth + 1));
}

/** Accepts an empty body too: a signed-in application calls every request JSON, even a DELETE. */
export function readJsonBodies(server: FastifyInstance): void {
  const parse = server.getDefaultJsonParser('error', 'error');
  server.addContentTypeParser<string>(
    'application/json',
    { parseAs: 'string' },
    (request, text, done) => {
      if (!text) return done(null, undefined);
      void parse(request, text, (error, body: unknown) =>
        done(isTooDeep(body) ? new HttpError(400, 'The body is nested too deeply.') : error, body),
      );
    },
  );
}
