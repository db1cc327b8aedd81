import { HttpHeaders } from '@angular/common/http';
import { inject, Service, signal, type Type } from '@angular/core';
import {
  BehaviorSubject,
  defer,
  distinctUntilChanged,
  filter,
  map,
  type Observable,
  ReplaySubject,
  Subject,
} from 'rxjs';
import { TaskQueue, Throttle, Time } from '#util';
import { refusalStatusOf } from '../api';
import { PlatformService } from '../runtime';
import { type AuthToken, authorizationOf, isTokenActive } from './auth-token';
import { AUTH_PROVIDER, type AuthProvider, type AuthProvidersByName } from './providers';
import { RememberMeStrategy } from './remember-me-strategy';
import { SESSION_HOOKS } from './session-hooks';
import { User, type UserRecord } from './user';

const NO_PROVIDERS = [
  'No AuthProvider instances were found. Have they been configured in the root Module?',
  ...['Local', 'Google', 'Facebook'].map(
    (name) => `{ provide: AUTH_PROVIDER, useExisting: ${name}AuthProvider, multi: true }`,
  ),
  'Note, native plugins are required for their respective providers.',
].join('\n');

/**
 * One stay of one account, or of nobody. Renewals keep it; every sign-out and change of account
 * begins a new one. Compare by identity to learn whether a late reply still has an addressee.
 */
export interface Session {
  readonly userId?: string;
  /** Whether the session was restored from an earlier run, rather than begun by a sign-in. */
  readonly restored: boolean;
}

/** Knows who is signed in, remembers it across restarts, and announces every change. */
@Service()
export class AuthService {
  private readonly platform = inject(PlatformService);
  private readonly hooks = inject(SESSION_HOOKS);
  private readonly providers: AuthProvider[] = [];
  private readonly current = signal<User | null>(null);
  private readonly users = new BehaviorSubject<User | null>(null);
  private readonly signIns = new Subject<User>();
  private readonly signOuts = new Subject<User>();
  private readonly expiries = new ReplaySubject<void>(1);
  private session: Session = { restored: false };
  private hasStarted = false;
  private readonly announcements = new TaskQueue();
  private readonly lastTasks: (() => Promise<void> | undefined)[] = [];
  private readonly started = this.start();

  /**
   * To be called when the back end takes a request for that of a visitor: a page that stays open
   * learns in this way that its sign-in has ended.
   */
  readonly renewAfterRefusal = Throttle.fn(() => this.renew(), Time.MINUTE, { trailing: false });

  readonly rememberMeStrategy = new RememberMeStrategy('qv_a_t');
  private readonly expired = signal(this.rememberMeStrategy.hasExpired());
  /** Whether nobody is signed in because the last sign-in has expired, rather than by choice. */
  readonly hasExpired = this.expired.asReadonly();

  /** The current user for templates. `isAuthenticated()` and `is()` are reactive as well. */
  readonly user = this.current.asReadonly();
  readonly rawAuthenticatedUser$ = this.users.asObservable();
  readonly authenticatedUser$ = this.users.pipe(filter((user) => user !== null));
  /** Whether there is a user, whatever the state of the token. */
  readonly isAuthenticated$ = this.users.pipe(map(Boolean), distinctUntilChanged());
  readonly isNotAuthenticated$ = this.isAuthenticated$.pipe(map((present) => !present));
  /** Every sign-in, restore and renewal. */
  readonly authenticated$ = this.signIns.asObservable();
  /** The user who has just been signed out. */
  readonly deauthenticated$ = this.signOuts.asObservable();
  /** Each sign-in that has expired in this run, the last one also for those who listen later. */
  readonly expired$ = this.expiries.asObservable();
  readonly ready$ = defer(() => this.ready());

  constructor() {
    const providers = inject(AUTH_PROVIDER);
    if (!providers?.length) throw new Error(NO_PROVIDERS);
    for (const provider of providers) this.wire(provider);
    for (const provider of this.providers) void quietly(() => provider.init());
  }

  /** Resolves once the remembered user is restored; the renewal may still be under way. */
  ready(): Promise<void> {
    return this.started;
  }

  /** Resolves once every sign-in so far has been through the session hooks and been announced. */
  settled(): Promise<void> {
    return this.announcements.idle();
  }

  events() {
    return { authenticated: this.authenticated$, deauthenticated: this.deauthenticated$ };
  }

  getProvider<Name extends keyof AuthProvidersByName>(name: Name): AuthProvidersByName[Name];
  getProvider<Provider extends AuthProvider>(type: Type<Provider>): Provider;
  getProvider(name: string): AuthProvider;
  getProvider(wanted: string | Type<AuthProvider>): AuthProvider {
    const byName = typeof wanted === 'string';
    const found = this.providers.find((provider) =>
      byName ? provider.getName() === wanted : provider instanceof wanted,
    );
    if (!found) throw new Error(`No such AuthProvider: ${byName ? wanted : wanted.name}`);
    return found;
  }

  /** The live record: a change made to it is seen by everybody. */
  getUser(): User | null {
    return this.users.value;
  }

  getUserId(): string | undefined {
    return this.getUser()?.id;
  }

  getSession(): Session {
    return this.session;
  }

  isAuthenticated(): boolean {
    return !!this.user()?.isAuthenticated();
  }

  is(role: string): boolean {
    return this.isAuthenticated() && !!role && this.getUser()?.role === role;
  }

  is$(role: string): Observable<boolean> {
    return this.users.pipe(
      map(() => this.is(role)),
      distinctUntilChanged(),
    );
  }

  getAuthenticatedHttpHeaders(): HttpHeaders {
    const token = this.getUser()?.token;
    return new HttpHeaders(isTokenActive(token) ? authorizationOf(token) : {});
  }

  /** Makes the record the current user at once; `authenticated$` follows the session hooks. */
  setAuthenticated(record: UserRecord): User {
    return this.admit(record, { restored: false });
  }

  /** Signs out on this device only; `logout` also tells the providers. */
  removeAuthenticated(): void {
    const previous = this.getUser();
    this.session = { restored: false };
    this.remember((memory) => memory.delete());
    if (!previous) return;
    this.setUser(null);
    this.signOuts.next(previous);
  }

  /**
   * Adds work, such as a write that is due, which must end before the user can be signed out on
   * request. It gives nothing when there is none, must not fail, and must not take long.
   */
  finishBeforeLogout(task: () => Promise<void> | undefined): void {
    this.lastTasks.push(task);
  }

  /** `forced` says that the user has not asked for it, so that other tabs keep their unsent edits. */
  async logout({ forced = false } = {}): Promise<void> {
    const session = this.session;
    const due = forced ? [] : this.lastTasks.flatMap((task) => task() ?? []);
    if (due.length) await Promise.all(due);
    if (session !== this.session) return;

    if (!forced) this.remember((memory) => memory.markLeaving());
    for (const provider of this.providers) void quietly(() => provider.logout());
    this.removeAuthenticated();
  }

  /**
   * Restores the remembered user and renews the token. With `await` it gives the renewed user, or
   * null when that failed; without, the remembered record, while the renewal goes on.
   */
  refresh(options: { await: true }): Promise<User | null | undefined>;
  refresh(options?: { await?: boolean }): Promise<UserRecord | null | undefined>;
  async refresh(options: { await?: boolean } = {}): Promise<UserRecord | null | undefined> {
    await Promise.resolve();
    try {
      const token = this.rememberMeStrategy.get();
      if (!token) return undefined;
      if (!isTokenActive(token)) return await this.forceSignOut().then(() => undefined);

      const remembered = this.rememberMeStrategy.getUser();
      // Another tab has changed the account, and this one's decks must not sync into it.
      if (remembered && this.getUser() && remembered.id !== this.getUserId()) return null;
      // Later on, a remembered user has just signed in in another tab.
      const restored = !this.hasStarted;
      if (remembered?.token?.token === token.token) this.admit(remembered, { restored });
      else this.rememberMeStrategy.delete();

      const renewal = this.renewWith(token);
      return options.await ? renewal : remembered;
    } catch (error) {
      console.error(error);
      return undefined;
    }
  }

  /**
   * Gets the signed-in account as it is now, which another device may have changed, with a new token.
   * Gives null if that fails, and signs out if the back end refuses it.
   */
  async renew(): Promise<User | null> {
    const token = this.getUser()?.token;
    return token ? this.renewWith(token) : null;
  }

  private async start(): Promise<void> {
    await this.platform.ready();
    await this.refresh();
    this.hasStarted = true;
    await this.announcements.idle();
  }

  private wire(provider: AuthProvider): void {
    try {
      if (!provider.getName()) return;
      provider.setAuthService(this);
      provider.setAuthenticatedUserCB((record) => this.setAuthenticated(record));
      provider.setRemoveAuthenticatedUserCB(() => this.removeAuthenticated());
      this.providers.push(provider);
    } catch {
      // One broken provider must not disable the others.
    }
  }

  private admit(record: UserRecord, { restored }: Pick<Session, 'restored'>): User {
    const user = new User(record);
    if (!this.getUser() || user.id !== this.session.userId) {
      this.session = { userId: user.id, restored };
    }
    this.remember((memory) => {
      memory.set(user.token);
      memory.setUser(user);
    });
    const session = this.session;
    this.expired.set(false);
    this.setUser(user);
    this.announce(user, session);
    return user;
  }

  private announce(user: User, session: Session): void {
    const emit = () => {
      if (session === this.session) this.signIns.next(user);
    };
    if (!this.hooks.length) return emit();
    void this.announcements.run(async () => {
      for (const hook of this.hooks) {
        if (session !== this.session) return;
        await hook.beforeAuthenticated?.(user, session).catch(console.error);
      }
      emit();
    });
  }

  private async renewWith(token: AuthToken): Promise<User | null> {
    const session = this.session;
    try {
      return await this.getProvider('local').refresh(token);
    } catch (error) {
      const refused = [401, 403].includes(refusalStatusOf(error) ?? 0);
      if (refused && session === this.session) await this.forceSignOut().catch(console.error);
      return null;
    }
  }

  private async forceSignOut(): Promise<void> {
    const session = this.session;
    await this.announcements.idle();
    const user = this.getUser();
    for (const hook of this.hooks) {
      if (user && session === this.session) await hook.beforeForcedSignOut?.(user);
    }
    if (session !== this.session) return;
    // First, for those who hear of the sign-out.
    this.expired.set(true);
    await this.logout({ forced: true });
    this.remember((memory) => memory.markExpired());
    this.expiries.next();
  }

  private setUser(user: User | null): void {
    this.current.set(user);
    this.users.next(user);
  }

  /** Storage that is full or forbidden costs the next start its sign-in, but not this run. */
  private remember(change: (memory: RememberMeStrategy) => void): void {
    try {
      change(this.rememberMeStrategy);
    } catch (error) {
      console.error(error);
    }
  }
}

async function quietly(action: () => unknown): Promise<void> {
  try {
    await action();
  } catch {
    // A provider's own trouble must not hold up the start or a sign-out.
  }
}
