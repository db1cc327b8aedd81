/*
 * Registers the routes by which a device gets a token, asks for a password reset or looks up an
 * address. Registering and signing in with a password both end in `signIn`, which stores a new
 * session and then signs a token for it. Connecting and refreshing need a session already, keep
 * it, and answer with a newly signed token.
 */
import type { FastifyInstance } from 'fastify';
import type { Backend } from '../backend';
import { HttpError } from '../http/http-error';
import { publicAddress } from '../http/own-address';
import { Schema } from '../http/schema';
import { EMAIL, NEW_PASSWORD } from './account-schemas';
import { changeAccount } from './change-account';
import { hashPassword, isPassword, MAX_PASSWORD_LENGTH } from './passwords';

const SOCIAL_PROVIDERS = ['apple', 'facebook', 'facebook-native', 'firebase', 'google'];

interface Credentials {
  Body: { email: string; password: string };
}

export function signInRoutes(server: FastifyInstance, backend: Backend): void {
  const { database, users, sessions, mailLinks } = backend;
  const newCredentials = { body: Schema.record({ email: EMAIL, password: NEW_PASSWORD }) };
  const anyEmail = { body: Schema.record({ email: Schema.text() }) };

  const signIn = (userId: string) => {
    // The count and the session are written together or not at all. Signing the token is
    // asynchronous, so it comes after the transaction.
    const session = database.transaction(() => {
      users.countLogin(userId);
      return sessions.start(userId);
    });
    return sessions.signInReply(session);
  };

  server.post<Credentials>(
    '/api/v1/auth/local/register',
    { schema: newCredentials },
    async ({ body }) => {
      // The hash is awaited before `create` starts, so nothing else runs between its check for a
      // taken address and its insert.
      const user = users.create(body.email, await hashPassword(body.password));
      mailLinks.send('verify', user, publicAddress(server, backend.settings));
      return signIn(user.id);
    },
  );

  server.post<Credentials>(
    '/api/v1/auth/local/authenticate',
    {
      schema: {
        body: Schema.record({ email: Schema.text(), password: Schema.text(MAX_PASSWORD_LENGTH) }),
      },
    },
    async ({ body }) => {
      const id = users.byEmail(body.email)?.id ?? '';
      const hash = users.passwordHashOf(id);
      // Checking takes a while, in which the password may be replaced.
      if (!hash || !(await isPassword(body.password, hash)) || hash !== users.passwordHashOf(id)) {
        throw new HttpError(401, 'The address or the password is wrong.');
      }
      return signIn(id);
    },
  );

  server.post<Credentials>(
    '/api/v1/auth/connect/local',
    { schema: newCredentials },
    async (request) => {
      // The reply reads the account only after the change, and its token names the same session.
      const session = sessions.require(request);
      await changeAccount(backend, session, request.body, publicAddress(server, backend.settings));
      return sessions.signInReply(session);
    },
  );

  server.get('/api/v1/auth/refresh', { schema: {} }, (request) =>
    sessions.signInReply(sessions.require(request)),
  );

  server.post<{ Body: { email: string } }>(
    '/api/v1/auth/local/reset_password',
    { schema: anyEmail },
    ({ body }) => {
      // The answer is the same with and without an account.
      const user = users.byEmail(body.email);
      if (user) mailLinks.send('reset', user, publicAddress(server, backend.settings));
      return 'If this address has an account, a mail is on its way.';
    },
  );

  server.post<{ Body: { email: string } }>(
    '/api/signup/status',
    { schema: anyEmail },
    ({ body: { email } }) => {
      const user = users.byEmail(email);
      // Each account has a password hash, so `password` below equals `account`.
      const status = user ? (user.local.verified ? 'verified' : 'unverified') : 'new';
      return { doc: { email, status, account: !!user, password: !!user, providers: [] } };
    },
  );

  for (const provider of SOCIAL_PROVIDERS) {
    // Each provider gets two paths: `google` gives `google/authenticate` and `connect/google`.
    for (const path of [`${provider}/authenticate`, `connect/${provider}`]) {
      server.post(`/api/v1/auth/${path}`, { schema: {} }, () => {
        throw new HttpError(501, 'Signing in through other services is not set up.');
      });
    }
  }
}
