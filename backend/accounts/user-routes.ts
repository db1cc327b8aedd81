/*
 * Registers the routes for a user's own record: account details, preferences, tags, deletion and
 * the verification mail. Handlers mostly pass validated input to `Users`, which answers 404
 * through `get` for an unknown id. Changes of address, password or profile go through
 * `changeAccount` instead, with the session of the request.
 */
import type { FastifyInstance } from 'fastify';
import type { Backend } from '../backend';
import { publicAddress } from '../http/own-address';
import { Schema } from '../http/schema';
import { EMAIL, NEW_PASSWORD, USER_PARAMS as params, type UserParams } from './account-schemas';
import { changeAccount } from './change-account';
import type { Preferences, Profile } from './users';

/**
 * Bounds both the names in one request and the tags that an account keeps.
 */
const MAX_TAGS = 200;

/**
 * Both parts and all their fields are optional, so a request may carry just a profile.
 */
const USER_CHANGES = Schema.record(
  {},
  {
    profile: Schema.record(
      {},
      {
        name: Schema.text(),
        phone: Schema.text(),
        photo: Schema.text(4000),
        dcinumber: Schema.text(),
      },
    ),
    // An empty password is one that is not being changed.
    local: Schema.record({}, { email: EMAIL, password: { anyOf: [Schema.text(0), NEW_PASSWORD] } }),
  },
);

interface UserChanges {
  profile?: Profile;
  local?: { email?: string; password?: string };
}

export function userRoutes(server: FastifyInstance, backend: Backend): void {
  const { users, sessions, mailLinks } = backend;
  const account = '/api/v1/users/:userId';

  // The application sends the whole user record; the schema drops all that is not theirs to set.
  server.put<{ Body: UserChanges }>(
    account,
    { schema: { params, body: USER_CHANGES } },
    (request) => {
      // Address and password move up beside the profile, the flat form that `changeAccount` takes.
      // Without `local`, the spread adds nothing.
      const { profile, local } = request.body;
      return changeAccount(
        backend,
        sessions.require(request),
        { ...local, profile },
        publicAddress(server, backend.settings),
      );
    },
  );

  server.delete<{ Params: UserParams }>(
    account,
    { schema: { params } },
    ({ params: { userId } }) => {
      users.delete(userId);
      return { id: userId };
    },
  );

  server.get<{ Params: UserParams }>(
    `${account}/preferences`,
    { schema: { params } },
    ({ params: { userId } }) => users.get(userId).preferences ?? {},
  );

  // The body replaces the stored preferences as a whole. It may take up to 524,288 bytes.
  server.put<{ Params: UserParams; Body: Preferences }>(
    `${account}/preferences`,
    { schema: { params, body: { type: 'object' } }, bodyLimit: 2 ** 19 },
    ({ params: { userId }, body }) => {
      users.setPreferences(userId, body);
      return 'Saved.';
    },
  );

  // Pairings come from the organisers of store events, and none of them reports here.
  server.get(`${account}/pairings`, { schema: { params } }, () => []);

  server.post<{ Params: UserParams }>(
    `${account}/send_verification`,
    { schema: { params } },
    ({ params: { userId } }) => {
      mailLinks.send('verify', users.get(userId), publicAddress(server, backend.settings));
      return 'A mail is on its way.';
    },
  );

  server.post<{ Params: UserParams; Body: { names: string[] } }>(
    '/api/users/:userId/tags',
    {
      schema: {
        params,
        body: Schema.record({ names: Schema.list(Schema.text(100, 1), MAX_TAGS) }),
      },
    },
    ({ params: { userId }, body }) => {
      // Old tags come first and the newest are kept: 199 old and 3 new ones make 202, so the 2
      // oldest go. A tag that is sent again keeps its old place.
      users.setTags(
        userId,
        [...new Set([...users.get(userId).tags, ...body.names])].slice(-MAX_TAGS),
      );
      return 'Saved.';
    },
  );
}
