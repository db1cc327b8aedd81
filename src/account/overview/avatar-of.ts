import type { UserRecord } from '#core';
import type { IdentityProviderName } from '#platform';

/** The user's image at a provider. Google's is square by itself; the others must be asked. */
export function avatarOf(user: UserRecord, provider: IdentityProviderName): string | undefined {
  const photo = user[provider]?.photo;
  if (!photo || provider === 'google') return photo;
  return `${photo}${photo.includes('?') ? '&' : '?'}type=square`;
}
