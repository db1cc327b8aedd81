/*
 * Plays sign-in without a network. The methods that sign in or out go through `setUser`, which
 * stores the user and then tells the listener. A redirect comes in two halves that the test joins:
 * `signInWithRedirect` merely records the request, and `getRedirectResult` reports whatever
 * `redirectedUser` holds, without making it the current user.
 */
import type { IdentityProviderName, IdentityService, IdentityUser } from '../identity';

/** An identity service whose users need no pop-up. The ID token of a user is "id-" + its uid. */
export class TestIdentity implements IdentityService {
  user: IdentityUser | null = null;
  /** Who the next sign-in turns out to be. */
  nextUser: IdentityUser | null = { uid: 'ada', photoUrl: 'https://photos.test/ada' };
  redirectedUser: IdentityUser | null = null;
  signInFailure?: unknown;
  redirectFailure?: unknown;
  languageCode = '';
  readonly signIns: IdentityProviderName[] = [];
  readonly redirects: { provider: IdentityProviderName; scopes: string[] }[] = [];
  private listener?: (user: IdentityUser | null) => void;

  setUser(user: IdentityUser | null): void {
    this.user = user;
    this.listener?.(user);
  }

  async watchUser(listener: (user: IdentityUser | null) => void) {
    // There is one listener: a later one replaces it. It hears of the next change, not of the
    // present user.
    this.listener = listener;
  }

  async setLanguageCode(languageCode: string) {
    this.languageCode = languageCode;
  }

  async getCurrentUser() {
    return this.user;
  }

  async getIdToken() {
    // Null while nobody is signed in; "id-ada" for the uid "ada".
    return this.user && `id-${this.user.uid}`;
  }

  async signIn(provider: IdentityProviderName) {
    this.signIns.push(provider);
    // Comes after the recording, so a failed attempt still shows in `signIns`. A failing redirect,
    // by contrast, isn't recorded.
    if (this.signInFailure) throw this.signInFailure;
    this.setUser(this.nextUser);
    return this.user && { user: this.user };
  }

  async signInWithRedirect(provider: IdentityProviderName, scopes: string[]) {
    if (this.redirectFailure) throw this.redirectFailure;
    this.redirects.push({ provider, scopes });
  }

  async getRedirectResult() {
    const user = this.redirectedUser;
    return user && { user, idToken: `id-${user.uid}` };
  }

  async signInWithGoogleToken(idToken: string) {
    this.setUser({ uid: idToken });
  }

  async signOut() {
    this.redirectedUser = null;
    this.setUser(null);
  }
}
