import type { FastifyInstance } from 'fastify';
import type { AddressInfo } from 'node:net';

/** Where the server listens. Never taken from a request, whose Host header anyone can forge. */
export function ownAddress({ server }: FastifyInstance): string {
  return `http://localhost:${(server.address() as AddressInfo).port}`;
}
