import fastifyCompress from '@fastify/compress';
import fastifyWebsocket from '@fastify/websocket';
import Fastify, { type FastifyInstance, type RouteOptions } from 'fastify';
import { accountRoutes } from './accounts/account-routes';
import { guardRoutes } from './accounts/guard-routes';
import { announcementRoutes } from './announcements/announcement-routes';
import { arenaRoutes } from './arena/arena-routes';
import type { Backend } from './backend';
import { binderRoutes } from './binders/binder-routes';
import { cacheRoutes } from './cache/cache-routes';
import { cardRoutes } from './cards/card-routes';
import { contentRoutes } from './content/content-routes';
import { deckRoutes } from './decks/deck-routes';
import { deletionRoutes } from './documents/deletion-routes';
import { eventRoutes } from './events/event-routes';
import { formRoutes } from './forms/form-routes';
import { healthRoutes } from './health/health-routes';
import { allowLocalOrigins } from './http/allow-local-origins';
import { answerErrors } from './http/answer-errors';
import { forbidCaching } from './http/forbid-caching';
import { nameCatalogue } from './http/name-catalogue';
import { readJsonBodies } from './http/read-json-bodies';
import { sendSecurityHeaders } from './http/send-security-headers';
import { serveApplication } from './http/serve-application';
import { metagameRoutes } from './metagame/metagame-routes';
import { noticeRoutes } from './notices/notice-routes';
import { pictureRoutes } from './pictures/picture-routes';
import { priceRoutes } from './prices/price-routes';
import { rulesRoutes } from './rules/rules-routes';
import { simulationRoutes } from './simulations/simulation-routes';
import { synergyRoutes } from './synergies/synergy-routes';

/** One entry per folder. The main back end's paths begin with /api, the legacy ones with /api/v1. */
const ROUTES: ((server: FastifyInstance, backend: Backend) => void)[] = [
  accountRoutes,
  announcementRoutes,
  arenaRoutes,
  binderRoutes,
  cacheRoutes,
  cardRoutes,
  contentRoutes,
  deckRoutes,
  deletionRoutes,
  eventRoutes,
  formRoutes,
  healthRoutes,
  metagameRoutes,
  noticeRoutes,
  pictureRoutes,
  priceRoutes,
  rulesRoutes,
  simulationRoutes,
  synergyRoutes,
];

/** `onRoute` is told of every route as it is added. */
export async function createServer(
  backend: Backend,
  onRoute?: (route: RouteOptions) => void,
): Promise<FastifyInstance> {
  const server = Fastify({
    // Room for a search among all the ids of a large collection.
    bodyLimit: 4 * 2 ** 20,
    // The form bridge carries a whole deck list in its URL.
    http: { maxHeaderSize: 2 ** 15 },
    routerOptions: { ignoreTrailingSlash: true, maxParamLength: 4096 },
    forceCloseConnections: true,
  });
  if (onRoute) server.addHook('onRoute', onRoute);
  // Each chunk is a trip to another thread and back, so most replies should fit into one.
  const chunkSize = 2 ** 18;
  await server.register(fastifyCompress, {
    encodings: ['br', 'gzip'],
    brotliOptions: { chunkSize },
    zlibOptions: { level: 4, chunkSize },
  });
  await server.register(fastifyWebsocket, { options: { maxPayload: 4 * 2 ** 20 } });
  sendSecurityHeaders(server);
  await allowLocalOrigins(server);
  readJsonBodies(server);
  answerErrors(server);
  forbidCaching(server);
  nameCatalogue(server, backend.catalogue.facts);
  guardRoutes(server, backend.sessions);
  for (const addRoutes of ROUTES) addRoutes(server, backend);
  await serveApplication(server, backend.settings);
  return server;
}
