import type { FastifyInstance } from 'fastify';
import type { Backend } from '../backend';
import { HttpError } from '../http/http-error';
import { Schema } from '../http/schema';
import { USER_PARAMS as params, type UserParams } from './account-schemas';
import type { ChatLink } from './chat-link';

/**
 * No chat bot runs here that could vouch for a link. So a link is a note on the user's own
 * account and no more: nothing may ever be granted on the strength of it.
 */
export function chatLinkRoutes(server: FastifyInstance, { users, settings }: Backend): void {
  const link = '/api/social/discord/:userId';

  server.get('/api/social/discord/invite_url', { schema: {} }, () => settings.chatInviteUrl);

  server.post<{ Params: UserParams; Body: ChatLink }>(
    link,
    {
      schema: {
        params,
        querystring: Schema.record({ verify: Schema.text(1000, 1) }),
        body: Schema.record(
          { user_id: Schema.id },
          { user_nickname: Schema.text(), user_avatar: Schema.text() },
        ),
      },
    },
    ({ params: { userId }, body }) => {
      users.setChatLink(userId, body);
      return 'Linked.';
    },
  );

  server.delete<{ Params: UserParams }>(link, { schema: { params } }, ({ params: { userId } }) => {
    users.setChatLink(userId, null);
    return 'Unlinked.';
  });

  server.post<{ Params: UserParams }>(
    `${link}/verify`,
    { schema: { params } },
    ({ params: { userId } }) => {
      if (!users.get(userId).social.discord) throw new HttpError(404, 'No chat account is linked.');
      return 'There are no roles to refresh.';
    },
  );
}
