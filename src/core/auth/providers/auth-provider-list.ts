/*
 * Maps each provider name to its class for typed lookup, and gathers the instances in one
 * injection token. A new way of signing in needs an entry in both: the interface exists only for
 * the type checker, the factory's array only at run time, and the compiler does not compare them.
 */
import { inject, InjectionToken } from '@angular/core';
import { AppleAuthProvider } from './apple-auth-provider';
import type { AuthProvider } from './auth-provider';
import { FacebookAuthProvider } from './facebook-auth-provider';
import { FirebaseAuthProvider } from './firebase-auth-provider';
import { GoogleAuthProvider } from './google-auth-provider';
import { LocalAuthProvider } from './local-auth-provider';

export interface AuthProvidersByName {
  local: LocalAuthProvider;
  apple: AppleAuthProvider;
  facebook: FacebookAuthProvider;
  firebase: FirebaseAuthProvider;
  google: GoogleAuthProvider;
}

/** The ways of signing in. Get one from `AuthService.getProvider`, which has wired it. */
export const AUTH_PROVIDER = new InjectionToken<readonly AuthProvider[]>('AuthProvider', {
  factory: () => [
    inject(LocalAuthProvider),
    inject(AppleAuthProvider),
    inject(FacebookAuthProvider),
    inject(FirebaseAuthProvider),
    inject(GoogleAuthProvider),
  ],
});
