import type { FastifyInstance } from 'fastify';
import type { Backend } from '../backend';
import { HttpError } from '../http/http-error';
import { Schema } from '../http/schema';
import { USER_PARAMS as params, type UserParams } from './account-schemas';

interface ChatAccount {
  user_id: string;
  user_nickname?: string;
  user_avatar?: string;
}

/**
 * No chat bot runs here that could vouch for a link. So a link is a note in the user's own
 * preferences and no more: nothing may ever be granted on the strength of it.
 */
export function chatLinkRoutes(server: FastifyInstance, { users, settings }: Backend): void {
  const link = '/api/social/discord/:userId';
  const socialOf = (userId: string) =>
    users.get(userId).preferences?.['social'] as { discord?: unknown } | undefined;

  function setLink(userId: string, discord: ChatAccount | null): void {
    users.setPreferences(userId, {
      ...users.get(userId).preferences,
      social: { ...socialOf(userId), discord },
      updated: new Date().toISOString(),
    });
  }

  server.get('/api/social/discord/invite_url', { schema: {} }, () => settings.chatInviteUrl);

  server.post<{ Params: UserParams; Body: ChatAccount }>(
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
      setLink(userId, body);
      return 'Linked.';
    },
  );

  server.delete<{ Params: UserParams }>(link, { schema: { params } }, ({ params: { userId } }) => {
    setLink(userId, null);
    return 'Unlinked.';
  });

  server.post<{ Params: UserParams }>(
    `${link}/verify`,
    { schema: { params } },
    ({ params: { userId } }) => {
      if (!socialOf(userId)?.discord) throw new HttpError(404, 'No chat account is linked.');
      return 'There are no roles to refresh.';
    },
  );
}
