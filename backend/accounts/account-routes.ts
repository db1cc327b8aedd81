/*
 * Hands one Fastify server and one `Backend` to each registrar in turn, so that a single call adds
 * the account routes and they share the same state; a new registrar takes effect only once
 * `accountRoutes` calls it.
 */
import type { FastifyInstance } from 'fastify';
import type { Backend } from '../backend';
import { adminRoutes } from './admin-routes';
import { chatLinkRoutes } from './chat-link-routes';
import { mailPageRoutes } from './mail-page-routes';
import { pushRoutes } from './push-routes';
import { signInRoutes } from './sign-in-routes';
import { userCountRoutes } from './user-count-routes';
import { userRoutes } from './user-routes';

export function accountRoutes(server: FastifyInstance, backend: Backend): void {
  signInRoutes(server, backend);
  userRoutes(server, backend);
  adminRoutes(server, backend);
  userCountRoutes(server, backend);
  mailPageRoutes(server, backend);
  pushRoutes(server, backend);
  chatLinkRoutes(server, backend);
}
