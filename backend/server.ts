import fastifyCompress from '@fastify/compress';
import Fastify, { type FastifyInstance } from 'fastify';
import { serveApplication } from './http/serve-application';
import type { Settings } from './settings';

export async function createServer(settings: Settings): Promise<FastifyInstance> {
  const server = Fastify({ forceCloseConnections: true });
  await server.register(fastifyCompress);
  await serveApplication(server, settings.appDir);
  return server;
}
