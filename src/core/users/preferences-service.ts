import { DestroyRef, inject, Service } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { filter, firstValueFrom, fromEvent, merge, type Observable, of, race, timer } from 'rxjs';
import { Debounce, equal, Objects, TaskQueue, Time } from '#util';
import { RestApi } from '../api';
import { AuthService, type Session, type User } from '../auth';
import { defaultPreferences, NEVER_UPDATED } from './default-preferences';
import { changesBetween, type PreferenceChanges, withChanges } from './preference-changes';
import {
  isLater,
  isUpdateRequired,
  type UnstampedPreferences,
  withDefaults,
} from './preference-copies';
import { NOTIFICATION_TYPES, NOTIFICATION_TYPES_MOBILE, type Preferences } from './preferences';
import { UnsentPreferences } from './unsent-preferences';
import { UserQuery } from './user-query';
import { UserStore } from './user-store';
import { LegacyUsersServiceAddress } from './users-module';

const WRITE_DELAY_MS = 2000;
const READ_DELAY_MS = 5000;
const FIRST_READ_DELAY_MS = 500;
const LAST_WRITE_MS = 4000;

/**
 * Keeps the preferences on the device and with the account in step. The account may have been
 * changed elsewhere, so each write first reads its copy, and replaces only what was changed here.
 *
 * The device's copy bears the stamp of the last copy that was read from the account or sent to it.
 */
@Service()
export class PreferencesService {
  static readonly NOTIFICATION_TYPES = NOTIFICATION_TYPES;
  static readonly NOTIFICATION_TYPES_MOBILE = NOTIFICATION_TYPES_MOBILE;
  static readonly defaultPreferences = defaultPreferences;

  private readonly api = new RestApi(LegacyUsersServiceAddress);
  private readonly auth = inject(AuthService);
  private readonly store = inject(UserStore);
  private readonly query = inject(UserQuery);
  private readonly unsent = inject(UnsentPreferences);
  private readonly destroyRef = inject(DestroyRef);

  private readonly defaults = defaultPreferences();
  private readonly requestRead = Debounce.fn(() => this.read(), READ_DELAY_MS);
  private readonly requestWrite = Debounce.fn(() => this.send(), WRITE_DELAY_MS);
  private readonly writes = new TaskQueue();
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

  constructor() {
    this.auth.finishBeforeLogout(() => this.finish());
  }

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

  savePreferencesLocal(prefs: Preferences): void {
    this.store.update({ prefs });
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

    this.unsent.changes$
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe(() => this.adopt(null));

    const changes = this.earlyChanges ?? [];
    this.earlyChanges = null;
    for (const change of changes) change();

    this.sendSoon();
    fromEvent(window, 'online')
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe(() => this.sendSoon());

    await firstValueFrom(timer(FIRST_READ_DELAY_MS));
    await this.updatePreferencesFromServer().catch(() => undefined);
  }

  private startOver(): void {
    const own = this.auth.getUser()?.preferences;
    this.savePreferencesLocal(own?.updated ? withDefaults(own) : this.defaults);
    this.adopt(null);
  }

  /** A sign-in brings the account's copy whatever its age; a restore or renewal only a newer one. */
  private onUser(user: User): void {
    const session = this.auth.getSession();
    const signedInNow = session !== this.knownSession && !session.restored;
    this.knownSession = session;
    this.adopt(user.preferences, { force: signedInNow });
  }

  /** Takes a copy of the account's if it is later, and lays over it what the account lacks. */
  private adopt(
    incoming: Preferences | null | undefined,
    { force = false, changes = {} as PreferenceChanges } = {},
  ): void {
    const current = this.store.getValue().prefs ?? this.defaults;
    const base = isLater(incoming, force ? null : current) ? withDefaults(incoming) : current;
    const unsent = this.unsent.of(this.auth.getUserId());
    const prefs = withChanges(base, { ...changes, ...unsent });
    if (!equal(prefs, current)) this.savePreferencesLocal(prefs);
  }

  private change(edit: (current: Preferences) => UnstampedPreferences): Promise<void> {
    const saved = new Promise<void>((resolve) => {
      const apply = () => resolve(this.save(edit));
      if (this.earlyChanges) this.earlyChanges.push(apply);
      else apply();
    });
    // The device has the change and sends it until it arrives, so nobody needs to listen.
    saved.catch(() => undefined);
    return saved;
  }

  private async save(edit: (current: Preferences) => UnstampedPreferences): Promise<void> {
    const current = this.store.getValue().prefs ?? this.defaults;
    const edited = { ...edit(current), updated: current.updated };
    if (equal(edited, current)) return;
    const userId = this.auth.getUserId();
    // Noted first: a listener that answers with a change of its own must be noted last.
    if (userId) this.unsent.add(userId, changesBetween(current, edited));
    this.savePreferencesLocal(edited);
    await this.requestWrite();
  }

  private sendSoon(): void {
    // What fails stays noted.
    if (this.hasUnsent()) this.requestWrite().catch(() => undefined);
  }

  private send(): Promise<void> {
    return this.writes.run(() => this.write());
  }

  private async write(): Promise<void> {
    const userId = this.signedInUserId();
    if (!userId || !this.hasUnsent()) return;
    const session = this.auth.getSession();
    // Noted before the read: another tab may send and forget some of them while it is under way.
    const changes = this.unsent.of(userId);
    const stored = await firstValueFrom(this.loadPreferencesFromServer());
    if (session !== this.auth.getSession()) return;

    this.adopt(stored, { changes });
    const sent = { ...changes, ...this.unsent.of(userId) };
    const current = this.store.getValue().prefs ?? this.defaults;
    const updated = Time.stampAfter(current.updated).toISOString();
    const body = { ...current, updated };
    await firstValueFrom(this.api.text('PUT', ['users', userId, 'preferences'], { body }));
    this.unsent.settle(userId, sent);
    if (session === this.auth.getSession())
      this.store.update(({ prefs }) => ({ prefs: prefs && { ...prefs, updated } }));
  }

  private async read(): Promise<void> {
    await this.auth.ready();
    const session = this.auth.getSession();
    const stored = await firstValueFrom(this.loadPreferencesFromServer());
    if (session !== this.auth.getSession()) return;
    this.adopt(stored);
    this.sendSoon();
  }

  /** What still can't be sent is dropped with all else that the device keeps for the user. */
  private finish(): Promise<void> | undefined {
    const userId = this.auth.getUserId();
    if (!userId || !this.hasUnsent()) return undefined;
    const sent = this.send().catch(() => undefined);
    return firstValueFrom(race(sent, timer(LAST_WRITE_MS))).then(() => this.unsent.clear(userId));
  }

  private hasUnsent(): boolean {
    return Object.keys(this.unsent.of(this.auth.getUserId())).length > 0;
  }

  private signedInUserId(): string | undefined {
    const user = this.auth.getUser();
    return !this.destroyRef.destroyed && user?.isAuthenticated() ? user.id : undefined;
  }
}
