import fastifyCors from '@fastify/cors';
import type { FastifyInstance } from 'fastify';
import { CATALOGUE_HEADER } from './name-catalogue';

const LOCAL_ORIGIN = /^(https?|capacitor):\/\/(localhost|127\.0\.0\.1)(:\d+)?$/;

/** Admits pages of a development server or a native shell, which have origins of their own. */
export async function allowLocalOrigins(server: FastifyInstance): Promise<void> {
  await server.register(fastifyCors, {
    origin: LOCAL_ORIGIN,
    methods: ['GET', 'POST', 'PUT', 'DELETE'],
    allowedHeaders: ['authorization', 'content-type'],
    exposedHeaders: [CATALOGUE_HEADER],
  });
}
