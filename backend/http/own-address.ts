import type { FastifyInstance } from 'fastify';
import type { AddressInfo } from 'node:net';
import type { Settings } from '../settings';

/** The loopback addresses, and those that stand for every interface. */
const REACHED_AS_LOCALHOST = ['127.0.0.1', '::1', '0.0.0.0', '::'];

/** Where the server listens, as seen from its own machine. */
export function ownAddress({ server }: FastifyInstance): string {
  const { address, family, port } = server.address() as AddressInfo;
  if (REACHED_AS_LOCALHOST.includes(address)) return `http://localhost:${port}`;
  return family === 'IPv6' ? `http://[${address}]:${port}` : `http://${address}:${port}`;
}

/**
 * Where links in mails and articles lead. Never taken from a request, whose Host header anyone can
 * forge: the link to set a password would lead where a stranger wants.
 */
export function publicAddress(server: FastifyInstance, { publicUrl }: Settings): string {
  return publicUrl ?? ownAddress(server);
}
