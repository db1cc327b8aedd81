/*
 * Turns a sign-in at the cloud identity service into an account of our back end: `prove` obtains
 * an ID token, `exchange` posts it, and `admit` stores the user and announces it on `signedIn$`.
 * An explicit `login` takes this path at once. Startup, redirect results and state events take it
 * through `signInSilently`, which drops its result if the session has moved on. `setAuthService`
 * and the two callback setters must have run before anything else here is used.
 */
import { DestroyRef, inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { debounceTime, delay, filter, Subject } from 'rxjs';
import {
  IDENTITY_ERRORS,
  type IdentityProviderName,
  type IdentityService,
  type IdentityUser,
} from '#platform';
import { type RequestPath, RestApi } from '../../api';
import { LocaleService, PlatformService } from '../../runtime';
import { AuthServiceAddress } from '../auth-service-address';
import type { User, UserRecord } from '../user';
import {
  AuthError,
  CredentialConflictError,
  PopupBlockedError,
  USER_CANCELLED,
} from './auth-errors';
import { AuthProvider } from './auth-provider';
import { IDENTITY_LOADER } from './identity-loader';
import { accountOf, type SignInReply } from './sign-in-reply';

export interface SocialLoginOptions {
  method?: 'popup' | 'redirect';
  scopes?: string[];
  email?: string;
}

/** The identity service's proof of a sign-in, to be exchanged for an account. */
interface Proof {
  idToken?: string | null;
  user?: IdentityUser | null;
}

const PROVIDER_NAMES: IdentityProviderName[] = ['facebook', 'google', 'apple'];
const SILENT_SIGN_IN = ['firebase', 'authenticate'];

/** An explicit `login` causes a state event too, and gets this long to finish by itself. */
const LOGIN_HEAD_START_MS = 2000;

/**
 * Anything can be thrown, `null` and plain strings included; those give `undefined` here.
 */
const codeOf = (error: unknown) => (error as { code?: unknown } | null)?.code;

/** Signs in through the cloud identity service, whose ID token our back end exchanges. */
@Service()
export class FirebaseAuthProvider extends AuthProvider {
  private readonly api = new RestApi(AuthServiceAddress);
  private readonly platform = inject(PlatformService);
  private readonly locale = inject(LocaleService);
  private readonly destroyRef = inject(DestroyRef);
  private readonly loadIdentity = inject(IDENTITY_LOADER);
  private readonly signIns = new Subject<User>();
  /**
   * Holding the promise rather than the service lets simultaneous callers share one load.
   */
  private loaded?: Promise<IdentityService>;
  private started?: Promise<void>;

  /** Every user signed in through the identity service. */
  readonly signedIn$ = this.signIns.asObservable();

  getName(): string {
    return 'firebase';
  }

  /** False in a build without a cloud project: pages offer no social sign-in then. */
  isAvailable(): boolean {
    return !!this.loadIdentity;
  }

  /**
   * Initializes the provider. It never rejects: after a failure the application starts signed out.
   */
  override init(): Promise<void> {
    // Every social provider forwards its `init` to this one, so repeated calls have to share a
    // single start.
    return (this.started ??= this.start().catch(() => undefined));
  }

  async login(name: string, options: SocialLoginOptions = {}): Promise<User> {
    if (!name) throw new Error('Must specify an authentication provider.');
    if (this.auth.isAuthenticated()) throw new Error('Already logged in.');

    let proof: Proof | null;
    try {
      proof = await this.prove(name, options.scopes);
    } catch (error) {
      // A set `method` ends the recursion: the second call carries `redirect`, so another blocked
      // pop-up reaches the caller. Only the phone app gets here, as `prove` handles the block
      // itself in a browser.
      if (!(error instanceof PopupBlockedError) || options.method) throw error;
      return this.login(name, { ...options, method: 'redirect' });
    }
    if (!proof) throw new Error(`Could not log in with provider: ${name}`);
    // The state listener may have signed the user in while the pop-up was open; a second exchange
    // is then spared.
    return (
      this.signedInUser() ??
      this.admit(await this.exchange([name, 'authenticate'], proof, options.email))
    );
  }

  /** Links an identity to the current account; null when the user proved none. */
  async connect(name: string, { email }: { email?: string } = {}): Promise<User | null> {
    const proof = await this.prove(name);
    if (!proof) return null;
    await this.auth.ready();
    const account = await this.exchange(['connect', name], proof, email);
    // The first test keeps a missing id from matching the missing id of a signed-out user.
    if (account.id && account.id === this.auth.getUserId()) return this.admit(account);
    // Not awaited, so that a failing sign-out is only logged and does not replace the error below.
    this.signOutOfIdentity().catch(console.error);
    throw new AuthError('User account already exists', account);
  }

  async logout(): Promise<void> {
    // Comes first so that the user is gone from the application even if the identity service
    // cannot be reached.
    this.removeAuthUser();
    await this.signOutOfIdentity();
  }

  async refresh(): Promise<IdentityUser | null> {
    return (await this.identity()).getCurrentUser();
  }

  verify(): Promise<boolean> {
    return this.refresh().then(
      () => true,
      () => false,
    );
  }

  async getIdToken(): Promise<string | null> {
    return this.isAvailable() ? (await this.identity()).getIdToken() : null;
  }

  async getRedirectResult(): Promise<Proof | null> {
    if (!this.isAvailable() || !this.isBrowser()) return null;
    return (await this.identity()).getRedirectResult();
  }

  /** The identity service then reports the new user, and the state listener does the rest. */
  async loginWithCredential({ idToken }: { idToken: string }): Promise<void> {
    await (await this.identity()).signInWithGoogleToken(idToken);
  }

  /**
   * Waits for `ready` so that a stored user counts before anything is resumed. Failing to listen
   * or to set the language is ignored, since neither should prevent the sign-in that follows. A
   * redirect result is looked up only when the identity service has no current user.
   */
  private async start(): Promise<void> {
    if (!this.isAvailable()) return;
    await this.auth.ready();
    const identity = await this.identity();
    await this.listenTo(identity).catch(() => undefined);
    await identity
      .setLanguageCode(this.locale.getBrowserLocale() ?? 'en-US')
      .catch(() => undefined);
    if (this.auth.isAuthenticated()) return;
    if (await identity.getCurrentUser()) await this.resume(identity);
    else await this.signInSilently(() => this.getRedirectResult());
  }

  /**
   * The debounce stands before the filter, so a user followed by null within 10 ms causes nothing.
   * The check for a signed-in user stands after the delay: an event at 0 ms is judged at 2010 ms,
   * when an explicit login has usually finished.
   */
  private listenTo(identity: IdentityService): Promise<void> {
    const changes = new Subject<IdentityUser | null>();
    changes
      .pipe(
        debounceTime(10),
        filter(Boolean),
        delay(LOGIN_HEAD_START_MS),
        filter(() => !this.auth.isAuthenticated()),
        takeUntilDestroyed(this.destroyRef),
      )
      .subscribe(() => void this.resume(identity).catch(console.error));
    return identity.watchUser((user) => changes.next(user));
  }

  private resume(identity: IdentityService): Promise<void> {
    return this.signInSilently(async () => ({
      idToken: await identity.getIdToken(),
      user: await identity.getCurrentUser(),
    }));
  }

  /** Nobody asked for this sign-in, so it gives way to whatever the user has done meanwhile. */
  private async signInSilently(findProof: () => Promise<Proof | null>): Promise<void> {
    // Must be read before the first await, as it marks the state that this sign-in started from.
    const session = this.auth.getSession();
    const proof = await findProof();
    if (!proof?.idToken) return;
    const account = await this.exchange(SILENT_SIGN_IN, proof);
    const user = this.auth.getUser();
    // With a user present, only the same account is admitted, which renews its record. With none,
    // the session must be unchanged, or a sign-out during the exchange would be undone.
    if (user ? user.id === account.id : session === this.auth.getSession()) this.admit(account);
    else if (user && !user.isConnectedToAny()) await this.signOutOfIdentity();
  }

  private async prove(name: string, scopes: string[] = []): Promise<Proof | null> {
    // Matches by inclusion, so `google.com` finds `google`. An unknown name gives null, which
    // `login` reports as a failure and `connect` passes on.
    const provider = PROVIDER_NAMES.find((known) => name.includes(known));
    if (!provider) return null;
    const identity = await this.identity();
    try {
      const result = await identity.signIn(provider, scopes);
      if (!result) return null;
      const idToken = (await identity.getIdToken()) || result.credential?.idToken;
      return { idToken, user: result.user };
    } catch (error) {
      if (codeOf(error) === IDENTITY_ERRORS.popupClosed) throw USER_CANCELLED;
      if (codeOf(error) !== IDENTITY_ERRORS.popupBlocked) throw error;
      if (!this.isBrowser()) throw new PopupBlockedError();
      // Only an exact name may go on by redirect: `google.com` passes the lookup above but stops
      // here.
      if (name !== provider)
        throw new Error(`No known Auth provider for ID: ${name}`, { cause: error });
      await identity.signInWithRedirect(provider, scopes).catch((failure: Error) => {
        const conflict = codeOf(failure) === IDENTITY_ERRORS.otherCredential;
        throw conflict ? new CredentialConflictError(failure) : failure;
      });
      // The redirect's outcome is not known here; `getRedirectResult` fetches it at a later start.
      return null;
    }
  }

  private exchange(path: RequestPath, { idToken, user }: Proof, email?: string) {
    if (!idToken) throw new Error(`No credential received from auth attempt: /${path.join('/')}`);
    // The photo's address is sent under both spellings, `photoUrl` and `photoURL`.
    const profile = user ? { ...user, photoURL: user.photoUrl } : undefined;
    // An empty address becomes `undefined`, which JSON leaves out of the body.
    const body = { idToken, profile, email: email || undefined };
    return accountOf(this.api.post<SignInReply>(['auth', ...path], body), 'social');
  }

  /** Signs the account in, but never over another one, whose decks would then sync into it. */
  private admit(account: UserRecord): User {
    // Checked again because another user may have come during the exchange. The same id falls
    // through, so its record and token are replaced by the new ones.
    const present = this.signedInUser();
    if (present && present.id !== account.id) return present;
    const user = this.setAuthUser(account);
    this.signIns.next(user);
    return user;
  }

  private signedInUser(): User | null {
    return this.auth.isAuthenticated() ? this.auth.getUser() : null;
  }

  private async signOutOfIdentity(): Promise<void> {
    if (this.isAvailable()) await (await this.identity()).signOut();
  }

  private isBrowser(): boolean {
    return !this.platform.isNative();
  }

  private async identity(): Promise<IdentityService> {
    if (!this.loadIdentity) throw new Error('Social sign-in is not set up for this application.');
    // A failed load clears the field, so the next call tries again instead of meeting the old
    // failure.
    this.loaded ??= this.loadIdentity().catch((error: unknown) => {
      this.loaded = undefined;
      throw error;
    });
    return this.loaded;
  }
}
