import type { ParamMap } from '@angular/router';
import type { DiscordDetails } from '#core';

/** The query parameters of the link with which the community's bot sends a user back. */
export const DISCORD_CALLBACK_PARAMS = [
  'link',
  'user_id',
  'user_nickname',
  'user_displayname',
  'user_avatar',
  'verify',
];

export interface DiscordCallback {
  verify: string;
  details: DiscordDetails;
}

/** The account that a query such as "?user_id=1&verify=abc" offers to link, if it offers one. */
export function readDiscordCallback(params: ParamMap): DiscordCallback | undefined {
  const read = (name: string) => params.get(name) ?? undefined;
  const user_id = read('user_id');
  const verify = read('verify');
  if (read('link') === '' || !user_id || !verify) return undefined;
  const user_nickname = read('user_nickname') ?? read('user_displayname');
  return { verify, details: { user_id, user_nickname, user_avatar: read('user_avatar') } };
}
