import { inject } from '@angular/core';
import { addIcons } from 'ionicons';
import { logoApple, logoFacebook, logoGoogle } from 'ionicons/icons';
import { AuthService, PopupBlockedError, USER_CANCELLED } from '#core';
import type { IdentityProviderName } from '#platform';

export interface SocialProvider {
  id: IdentityProviderName;
  name: string;
}

export interface SocialLoginError {
  error: unknown;
  /** The provider's name as people know it. */
  provider: string;
}

export const APPLE: SocialProvider = { id: 'apple', name: 'Apple' };
export const FACEBOOK: SocialProvider = { id: 'facebook', name: 'Facebook' };
export const GOOGLE: SocialProvider = { id: 'google', name: 'Google' };

/**
 * The providers on offer, each with its icon "logo-" and the id; none in a build without an
 * identity service. Needs an injection context.
 */
export function injectSocialProviders(): SocialProvider[] {
  addIcons({ logoApple, logoFacebook, logoGoogle });
  const auth = inject(AuthService);
  return [APPLE, FACEBOOK, GOOGLE].filter(({ id }) => auth.getProvider(id).isAvailable());
}

/**
 * The messages for a failed social sign-in. There are none if the user closed the provider's
 * window.
 */
export function messagesOfSocialError({ error, provider }: SocialLoginError): string[] {
  if (error === USER_CANCELLED) return [];
  return [
    error instanceof PopupBlockedError
      ? `Unable to Log in with ${provider}. ${error.message}`
      : `Unable to Sign in with ${provider}. Please try another login method, or contact support if the problem persists.`,
  ];
}
