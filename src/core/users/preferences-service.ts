import { DestroyRef, inject, Service } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { filter, firstValueFrom, merge, type Observable, of, timer } from 'rxjs';
import { Debounce, Objects } from '#util';
import { RestApi } from '../api';
import { AuthService, type Session, type User } from '../auth';
import { defaultPreferences, NEVER_UPDATED } from './default-preferences';
import {
  isUpdateRequired,
  stampAfter,
  type UnstampedPreferences,
  withDefaults,
} from './preference-copies';
import { NOTIFICATION_TYPES, NOTIFICATION_TYPES_MOBILE, type Preferences } from './preferences';
import { UserQuery } from './user-query';
import { UserStore } from './user-store';
import { LegacyUsersServiceAddress } from './users-module';

const WRITE_DELAY_MS = 2000;
const READ_DELAY_MS = 5000;
const FIRST_READ_DELAY_MS = 500;

/** Keeps the preferences on the device and with the account in step: the later change wins. */
@Service()
export class PreferencesService {
  static readonly NOTIFICATION_TYPES = NOTIFICATION_TYPES;
  static readonly NOTIFICATION_TYPES_MOBILE = NOTIFICATION_TYPES_MOBILE;
  static readonly defaultPreferences = defaultPreferences;

  private readonly api = new RestApi(LegacyUsersServiceAddress);
  private readonly auth = inject(AuthService);
  private readonly store = inject(UserStore);
  private readonly query = inject(UserQuery);
  private readonly destroyRef = inject(DestroyRef);

  private readonly defaults = defaultPreferences();
  private readonly requestRead = Debounce.fn(() => this.read(), READ_DELAY_MS);
  private readonly requestWrite = Debounce.fn(
    (preferences: Preferences, userId?: string) => this.write(preferences, userId),
    WRITE_DELAY_MS,
  );
  /** Changes asked for before the stored copy is back; null from then on. */
  private earlyChanges: (() => void)[] | null = [];
  private knownSession?: Session;
  private readonly started = this.start();

  readonly NOTIFICATION_TYPES = NOTIFICATION_TYPES;
  readonly getDefaultPreferences = defaultPreferences;
  readonly isUpdateRequired = isUpdateRequired;

  readonly preferences$ = this.query.selectPreferences$;
  readonly rawPreferences$ = this.query.select('prefs');
  /** The preferences as a signal: the defaults until the stored copy is loaded. */
  readonly preferences = toSignal(this.preferences$, { initialValue: this.defaults });

  /** Resolves after the first read from the server, some seconds after the start. */
  ready(): Promise<void> {
    return this.started;
  }

  /** `preferences$`, and a read from the server once the asking has stopped for a while. */
  getPreferences(): Observable<Preferences> {
    // Offline the local copy simply stands.
    this.updatePreferencesFromServer().catch(() => undefined);
    return this.preferences$;
  }

  /** Sets the value at a dotted path. The promise is that of the server write, and may be dropped. */
  updatePreference(path: string, value: unknown): Promise<void> {
    return this.change((current) => Objects.set(Objects.clone(current), path, value));
  }

  savePreferences(preferences: UnstampedPreferences): Promise<void> {
    return this.change(() => preferences);
  }

  resetAllFilters(): Promise<void> {
    return this.change((current) => ({ ...current, filters: defaultPreferences().filters }));
  }

  async saveIfNecessary(
    current: Preferences | null,
    incoming: Preferences,
    { updateServer = false } = {},
  ): Promise<void> {
    if (!isUpdateRequired(current, incoming)) return;
    // Handed over first: a listener that answers with a change of its own must be sent last.
    const written = updateServer ? this.savePreferencesToServer(incoming) : undefined;
    this.savePreferencesLocal(incoming);
    await written;
  }

  savePreferencesLocal(prefs: Preferences): void {
    this.store.update({ prefs });
  }

  savePreferencesToServer(preferences: Preferences): Promise<void> {
    return this.requestWrite(preferences, this.auth.getUserId());
  }

  updatePreferencesFromServer(): Promise<void> {
    return this.requestRead();
  }

  loadPreferencesFromServer(): Observable<Preferences | null> {
    const userId = this.signedInUserId();
    return userId ? this.api.get(['users', userId, 'preferences']) : of(null);
  }

  invalidatePreferences(preferences: Preferences): void {
    preferences.updated = NEVER_UPDATED;
  }

  private async start(): Promise<void> {
    await this.auth.ready();
    if (this.destroyRef.destroyed) return;
    this.auth.authenticatedUser$
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe((user) => this.onUser(user));
    // There is no copy on a first start, and again whenever local data has been cleared.
    merge(this.auth.deauthenticated$, this.rawPreferences$.pipe(filter((prefs) => !prefs)))
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe(() => this.startOver());

    const changes = this.earlyChanges ?? [];
    this.earlyChanges = null;
    for (const change of changes) change();

    await firstValueFrom(timer(FIRST_READ_DELAY_MS));
    await this.updatePreferencesFromServer().catch(() => undefined);
  }

  private startOver(): void {
    const own = this.auth.getUser()?.preferences;
    this.savePreferencesLocal(own?.updated ? withDefaults(own) : this.defaults);
  }

  /** A sign-in brings the account's copy whatever its age; a restore or renewal only a newer one. */
  private onUser(user: User): void {
    const session = this.auth.getSession();
    const signedInNow = session !== this.knownSession && !session.restored;
    this.knownSession = session;
    this.adopt(user.preferences, signedInNow ? null : this.store.getValue().prefs);
  }

  private adopt(incoming: Preferences | null | undefined, current: Preferences | null): void {
    if (incoming?.updated) void this.saveIfNecessary(current, withDefaults(incoming));
  }

  private change(edit: (current: Preferences) => UnstampedPreferences): Promise<void> {
    const saved = new Promise<void>((resolve) => {
      const apply = () => {
        const current = this.store.getValue().prefs ?? this.defaults;
        const edited = { ...edit(current), updated: stampAfter(current) };
        resolve(this.saveIfNecessary(current, edited, { updateServer: true }));
      };
      if (this.earlyChanges) this.earlyChanges.push(apply);
      else apply();
    });
    // The device has the change and the next write carries it again, so nobody needs to listen.
    saved.catch(() => undefined);
    return saved;
  }

  private async write(preferences: Preferences, userId?: string): Promise<void> {
    if (!userId || userId !== this.signedInUserId()) return;
    const path = ['users', userId, 'preferences'];
    await firstValueFrom(this.api.text('PUT', path, { body: preferences }));
  }

  private async read(): Promise<void> {
    await this.auth.ready();
    const session = this.auth.getSession();
    const stored = await firstValueFrom(this.loadPreferencesFromServer());
    if (session === this.auth.getSession()) this.adopt(stored, this.store.getValue().prefs);
  }

  private signedInUserId(): string | undefined {
    const user = this.auth.getUser();
    return !this.destroyRef.destroyed && user?.isAuthenticated() ? user.id : undefined;
  }
}
