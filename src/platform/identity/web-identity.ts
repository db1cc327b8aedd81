/*
 * Implements the identity service with the Firebase web SDK, whose Auth object holds the signed-in
 * user. Sign-ins by popup or redirect build a provider with the wanted scopes, and their failures
 * pass through one handler that attaches the credential. Users leave the class only as trimmed
 * profiles. Reads of the current user first wait until the stored session has been restored.
 */
import type { FirebaseApp, FirebaseError } from 'firebase/app';
import {
  type Auth,
  type AuthProvider,
  FacebookAuthProvider,
  getAuth,
  getRedirectResult,
  GoogleAuthProvider,
  OAuthProvider,
  onAuthStateChanged,
  signInWithCredential,
  signInWithPopup,
  signInWithRedirect,
  signOut,
  type User,
} from 'firebase/auth';
import type { IdentityProviderName, IdentityService, IdentityUser } from './identity-service';

/**
 * Factories rather than instances, because addScope changes the provider: a shared one would carry
 * scopes over into later sign-ins.
 */
const PROVIDERS = {
  apple: () => new OAuthProvider('apple.com'),
  facebook: () => new FacebookAuthProvider(),
  google: () => new GoogleAuthProvider(),
};

function providerFor(name: IdentityProviderName, scopes: string[]): AuthProvider {
  const provider = PROVIDERS[name]();
  for (const scope of scopes) provider.addScope(scope);
  return provider;
}

/** Picks only the profile: the identity service's user record also carries its refresh token. */
function profileOf(user: User): IdentityUser {
  const { uid, displayName, email, emailVerified, phoneNumber, photoURL } = user;
  return { uid, displayName, email, emailVerified, phoneNumber, photoUrl: photoURL };
}

/**
 * Extends the same error object, so its code stays readable to callers that compare it with
 * IDENTITY_ERRORS. The return type "never" keeps the type of a successful sign-in unchanged after
 * the catch.
 */
function failWithCredential(error: FirebaseError): never {
  throw Object.assign(error, { credential: OAuthProvider.credentialFromError(error) });
}

export class WebIdentity implements IdentityService {
  private readonly auth: Auth;
  private stopWatching?: () => void;

  constructor(app: FirebaseApp) {
    this.auth = getAuth(app);
  }

  async watchUser(listener: (user: IdentityUser | null) => void) {
    // Ends the earlier subscription first, which keeps at most one listener; on the first call
    // there is nothing to stop.
    this.stopWatching?.();
    this.stopWatching = onAuthStateChanged(this.auth, (user) => listener(user && profileOf(user)));
  }

  async setLanguageCode(languageCode: string) {
    this.auth.languageCode = languageCode;
  }

  async getCurrentUser() {
    const user = await this.currentUser();
    return user && profileOf(user);
  }

  async getIdToken() {
    // Without a user the optional call gives undefined, which becomes the null of the interface.
    return (await this.currentUser())?.getIdToken() ?? null;
  }

  async signIn(name: IdentityProviderName, scopes: string[]) {
    const result = await signInWithPopup(this.auth, providerFor(name, scopes)).catch(
      failWithCredential,
    );
    return { user: profileOf(result.user), credential: OAuthProvider.credentialFromResult(result) };
  }

  signInWithRedirect(name: IdentityProviderName, scopes: string[]) {
    // Calls the imported function, not this method, which shares its name.
    return signInWithRedirect(this.auth, providerFor(name, scopes)).catch(failWithCredential);
  }

  async getRedirectResult() {
    const result = await getRedirectResult(this.auth);
    return result && { user: profileOf(result.user), idToken: await result.user.getIdToken() };
  }

  async signInWithGoogleToken(idToken: string) {
    await signInWithCredential(this.auth, GoogleAuthProvider.credential(idToken));
  }

  signOut() {
    return signOut(this.auth);
  }

  private async currentUser(): Promise<User | null> {
    // Until this settles, currentUser can be null although a session is stored, and a signed-in
    // user would look signed out.
    await this.auth.authStateReady();
    return this.auth.currentUser;
  }
}
