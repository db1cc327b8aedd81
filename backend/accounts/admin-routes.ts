/*
 * Lets administrators act as another user, set a user's password and search the accounts. The
 * first two routes have the segment `admin` in their path, which `guardRoutes` checks; the search
 * has not, so it must check for itself.
 */
import type { FastifyInstance } from 'fastify';
import { randomBytes } from 'node:crypto';
import type { Backend } from '../backend';
import { Schema } from '../http/schema';
import { fold } from '../search/fold';
import { NEW_PASSWORD } from './account-schemas';
import { replacePassword } from './change-account';
import { hashPassword } from './passwords';
import type { User } from './users';

/** An account's id or e-mail address. */
const ACCOUNT = Schema.text(254, 1);

/** Words and quoted phrases must occur in the name or address, and those behind a "-" must not. */
function matchesTerm({ local, profile }: User, term: string): boolean {
  // Applied to both the record and the term, so that `de.la` and `de la` compare equal.
  const plain = (text: string) => fold(text).replace(/[^\w'-]+/g, ' ');
  const text = plain(`${profile.name ?? ''} ${local.email}`);
  // For `-smith` the text must not include `smith`: false equals `!'-'`. An empty term has no
  // parts, so it matches every user.
  return [...term.matchAll(/(-?)(?:"([^"]*)"|(\S+))/g)].every(
    ([, minus, phrase, word = '']) => text.includes(plain(phrase ?? word)) === !minus,
  );
}

export function adminRoutes(server: FastifyInstance, backend: Backend): void {
  const { users, sessions } = backend;

  server.post<{ Body: { id: string } }>(
    '/api/v1/admin/auth/impersonate',
    { schema: { body: Schema.record({ id: ACCOUNT }) } },
    (request) => {
      const { id } = users.byIdOrEmail(request.body.id);
      return sessions.signInReply(sessions.startDebugging(id, sessions.require(request)));
    },
  );

  server.post<{ Body: { id: string; password?: string } }>(
    '/api/v1/admin/auth/set_password',
    {
      schema: {
        body: Schema.record(
          { id: ACCOUNT },
          { password: { anyOf: [Schema.text(0), NEW_PASSWORD] } },
        ),
      },
    },
    async (request) => {
      const { id } = users.byIdOrEmail(request.body.id);
      // An empty password counts as none. Twelve random bytes give 16 characters, above the
      // minimum of 8.
      const password = request.body.password || randomBytes(12).toString('base64url');
      // The session is looked up after the hashing has been awaited, and is the one spared if
      // administrators set their own password.
      replacePassword(backend, id, await hashPassword(password), sessions.require(request));
      return { password };
    },
  );

  server.get<{ Querystring: { term?: string } }>(
    '/api/v1/users',
    { schema: { querystring: Schema.record({}, { term: Schema.text() }) } },
    (request) => {
      sessions.requireAdmin(request);
      return users
        .all()
        .filter((user) => matchesTerm(user, request.query.term ?? ''))
        .map(({ preferences, ...user }) => user);
    },
  );
}
