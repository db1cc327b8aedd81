import type { DiscordDetails } from '#core';

/** The URL of a linked account's avatar: "https://host/avatars/7/abc.png". */
export function discordAvatarUrl(
  host: string,
  { user_id, user_avatar }: DiscordDetails,
): string | undefined {
  // The bot writes "null" into its link for an account without an avatar.
  if (!host || !user_avatar || user_avatar === 'null') return undefined;
  // No encoding keeps a browser from reading "." and ".." as steps in the path.
  if (/^\.\.?$/.test(user_id)) return undefined;
  const path = [user_id, `${user_avatar}.png`].map(encodeURIComponent).join('/');
  return `${host.replace(/\/$/, '')}/avatars/${path}`;
}
