import type { FirebaseApp } from 'firebase/app';

export type IdentityProviderName = 'apple' | 'facebook' | 'google';

/** An account as the cloud identity service knows it. */
export interface IdentityUser {
  uid: string;
  displayName?: string | null;
  email?: string | null;
  emailVerified?: boolean;
  phoneNumber?: string | null;
  photoUrl?: string | null;
}

export interface IdentityCredential {
  idToken?: string;
  accessToken?: string;
}

export interface IdentitySignIn {
  user: IdentityUser | null;
  credential?: IdentityCredential | null;
}

/** The `code` of the failures that callers tell apart. */
export const IDENTITY_ERRORS = {
  popupClosed: 'auth/popup-closed-by-user',
  popupBlocked: 'auth/popup-blocked',
  otherCredential: 'auth/account-exists-with-different-credential',
} as const;

/** The cloud service to which users prove their Apple, Facebook or Google identity. */
export interface IdentityService {
  /** Reports every change of the service's current user, in place of any earlier listener. */
  watchUser(listener: (user: IdentityUser | null) => void): Promise<void>;
  setLanguageCode(languageCode: string): Promise<void>;
  getCurrentUser(): Promise<IdentityUser | null>;
  /** The current user's proof of identity, which our back end exchanges for its own token. */
  getIdToken(): Promise<string | null>;
  signIn(provider: IdentityProviderName, scopes: string[]): Promise<IdentitySignIn | null>;
  /** Leaves the page; `getRedirectResult` has the outcome when it comes back. Browsers only. */
  signInWithRedirect(provider: IdentityProviderName, scopes: string[]): Promise<void>;
  getRedirectResult(): Promise<{ user: IdentityUser; idToken: string } | null>;
  /** Browsers only. */
  signInWithGoogleToken(idToken: string): Promise<void>;
  signOut(): Promise<void>;
}

/** Loads the version of the identity service that fits where the application runs. */
export async function loadIdentityService(
  getApp: () => Promise<FirebaseApp>,
): Promise<IdentityService> {
  const { Capacitor } = await import('@capacitor/core');
  if (Capacitor.isNativePlatform()) return new (await import('./native-identity')).NativeIdentity();
  const [{ WebIdentity }, app] = await Promise.all([import('./web-identity'), getApp()]);
  return new WebIdentity(app);
}
