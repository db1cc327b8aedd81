import type { FastifyInstance } from 'fastify';
import type { AddressInfo } from 'node:net';

/** The loopback addresses, and those that stand for every interface. */
const REACHED_AS_LOCALHOST = ['127.0.0.1', '::1', '0.0.0.0', '::'];

/** Where the server listens. Never taken from a request, whose Host header anyone can forge. */
export function ownAddress({ server }: FastifyInstance): string {
  const { address, family, port } = server.address() as AddressInfo;
  if (REACHED_AS_LOCALHOST.includes(address)) return `http://localhost:${port}`;
  return family === 'IPv6' ? `http://[${address}]:${port}` : `http://${address}:${port}`;
}
