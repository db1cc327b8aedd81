/*
 * Implements the identity service on top of a native sign-in plugin, keeping no user or token
 * itself: each question goes to the plugin afresh. Answers are unwrapped from the plugin's objects
 * into the plain values that the interface promises. The flows that need a browser reject, while
 * asking for a redirect's result just finds none.
 */
import { type PluginListenerHandle, registerPlugin } from '@capacitor/core';
import type {
  IdentityProviderName,
  IdentityService,
  IdentitySignIn,
  IdentityUser,
} from './identity-service';

type SignInCall = (options: {
  scopes: string[];
  customParameters: never[];
}) => Promise<IdentitySignIn | null>;

/** The sign-in plugin that the native shells register. */
export interface NativeSignInPlugin {
  addListener(
    event: 'authStateChange',
    listener: (change: { user: IdentityUser | null }) => void,
  ): Promise<PluginListenerHandle>;
  removeAllListeners(): Promise<void>;
  setLanguageCode(options: { languageCode: string }): Promise<void>;
  getCurrentUser(): Promise<{ user: IdentityUser | null }>;
  getIdToken(): Promise<{ token: string }>;
  signInWithApple: SignInCall;
  signInWithFacebook: SignInCall;
  signInWithGoogle: SignInCall;
  signOut(): Promise<void>;
}

/**
 * The literal types of "as const" let signIn index the plugin with a looked-up name and still get
 * a typed call.
 */
const SIGN_IN_CALLS = {
  apple: 'signInWithApple',
  facebook: 'signInWithFacebook',
  google: 'signInWithGoogle',
} as const;

export class NativeIdentity implements IdentityService {
  /**
   * The default is evaluated only when no plugin is passed, so a caller with its own registers
   * nothing.
   */
  constructor(
    private readonly plugin = registerPlugin<NativeSignInPlugin>('FirebaseAuthentication'),
  ) {}

  async watchUser(listener: (user: IdentityUser | null) => void) {
    // Must finish before the new listener is added, or it would remove that one too.
    await this.plugin.removeAllListeners();
    await this.plugin.addListener('authStateChange', ({ user }) => listener(user));
  }

  setLanguageCode(languageCode: string) {
    return this.plugin.setLanguageCode({ languageCode });
  }

  async getCurrentUser() {
    return (await this.plugin.getCurrentUser()).user;
  }

  async getIdToken() {
    // The plugin fails when it is asked for the token of nobody.
    return (await this.getCurrentUser()) && (await this.plugin.getIdToken()).token;
  }

  signIn(name: IdentityProviderName, scopes: string[]) {
    return this.plugin[SIGN_IN_CALLS[name]]({ scopes, customParameters: [] });
  }

  async signInWithRedirect(): Promise<void> {
    throw new Error('Signing in by redirect needs a browser.');
  }

  /**
   * Null also means "no redirect came back" in the browser, so callers can ask on either platform.
   */
  async getRedirectResult() {
    return null;
  }

  async signInWithGoogleToken(): Promise<void> {
    throw new Error('One-tap sign-in needs a browser.');
  }

  signOut() {
    return this.plugin.signOut();
  }
}
