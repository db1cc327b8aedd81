import fastifyStatic from '@fastify/static';
import type { FastifyInstance, FastifyRequest } from 'fastify';
import { basename } from 'node:path';
import type { Settings } from '../settings';
import { CacheControl } from './cache-control';
import { pagePolicy } from './page-policy';

const HASHED_FILE = /-(?=[a-z-]*[A-Z\d_])[\w-]{8}\.(js|css|woff2?)(\.br|\.gz)?$/;

// Routes may hold dots too (card and deck names), so only known endings mark a file.
const FILE =
  /\.(m?js|css|map|json|webmanifest|html|txt|xml|ico|svg|png|jpe?g|webp|gif|woff2?|ttf)$/i;

const DOUBLE_SLASH = /^[^?]*(\/|%2F){2}/i;

function asksForRoute({ method, url }: FastifyRequest): boolean {
  const [path = ''] = url.split('?');
  return (
    (method === 'GET' || method === 'HEAD') &&
    !/^\/(api|assets|media)(\/|$)/.test(path) &&
    !FILE.test(path)
  );
}

/** Serves the built files, and the application's page for every URL that may be a route. */
export async function serveApplication(
  server: FastifyInstance,
  { appDir, scriptHosts }: Settings,
): Promise<void> {
  // The file server forbids a path with "//", which is what stands between two named outlets:
  // "/decks(detail:decks/manage-tags//tools:tools/life)".
  server.addHook('onRequest', (request, reply, done) => {
    if (DOUBLE_SLASH.test(request.url) && asksForRoute(request)) reply.sendFile('index.html');
    else done();
  });
  await server.register(fastifyStatic, {
    root: appDir,
    cacheControl: false,
    // A release build brings compressed copies; all else is compressed on each request.
    preCompressed: true,
    dotfiles: 'ignore',
    setHeaders: (reply, file) => {
      const hashed = HASHED_FILE.test(file);
      reply.header('cache-control', hashed ? CacheControl.forGood : CacheControl.askFirst);
      if (basename(file) === 'index.html') {
        // So that Safari doesn't keep a left page, with old data, for its back button.
        reply.header('cache-control', CacheControl.never);
        reply.header('content-security-policy', pagePolicy(appDir, scriptHosts));
      }
    },
  });
  server.setNotFoundHandler((request, reply) =>
    asksForRoute(request)
      ? reply.sendFile('index.html')
      : reply.code(404).send({ message: 'There is nothing at this address.' }),
  );
}
