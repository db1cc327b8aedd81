/*
 * Simulates one device of a sync test: an injector of its own with real storage and sync services,
 * a sign-in state that the test sets, and an engine whose requests go to a `SyncTestServer` that
 * devices can share. `start()` must come first, because it makes the injector that the other
 * methods use. Requests wait at the server until the test answers them, and outcomes gather in
 * `results` and `errors`. `stop()` drops the injector and the engine but keeps the disk, so the
 * next `start()` finds what was persisted.
 */
import {
  createEnvironmentInjector,
  EnvironmentInjector,
  ErrorHandler,
  runInInjectionContext,
} from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { BehaviorSubject, Subject } from 'rxjs';
import { EntityStoreWithUI, KeyValueStorages, StoreRegistry } from '#platform';
import { provideTestStorage, TestDisk } from '#platform/testing';
import { AuthService } from '../auth';
import { CacheService, CacheStorage } from '../cache';
import { StorageService } from '../storage';
import { SyncEngine, TabSharing, UnsentItems, type SyncResult, type SyncUI } from '../sync';
import type { Note, SyncTestServer } from './sync-test-server';

type NoteStore = EntityStoreWithUI<Note, SyncUI<Note>>;

class NoteSync extends SyncEngine<Note, SyncUI<Note>> {
  constructor(
    readonly store: NoteStore,
    private readonly server: SyncTestServer,
    private readonly device: object,
  ) {
    super(store, { isDifferent: (a, b) => a.lines.join() !== b.lines.join() });
  }

  getSyncEventKey = () => 'NOTE_SYNC';
  getRemoteItems = (userId: string) => this.server.list(userId);
  loadFromServer = ({ id }: Note) => this.server.load(id);
  /**
   * The device goes along as the sender, so a test can look up in `server.senders` which device a
   * stored note came from.
   */
  saveToServer = (note: Note, { userId }: { userId: string }) =>
    this.server.save(note, userId, this.device);
  deleteRemote = ({ id }: Note) => this.server.delete(id);
  findUndeleted = (ids: readonly string[]) => this.server.findUndeleted(ids);
}

/** As much of the sign-in state as sync looks at. */
class TestAuth {
  readonly rawAuthenticatedUser$ = new BehaviorSubject<{ id: string } | null>({ id: 'ada' });
  readonly deauthenticated$ = new Subject<void>();
  readonly rememberMeStrategy = { getUser: () => null };

  ready = () => Promise.resolve();
  getSession = () => this.rawAuthenticatedUser$.value;
  getUser = this.getSession;
  getUserId = () => this.rawAuthenticatedUser$.value?.id;
  isAuthenticated = () => !!this.getUserId();
}

/** Lets all promise callbacks run that need no timer. */
export async function drainPromises(): Promise<void> {
  // A promise callback may queue another, so a single turn would not be enough. A chain of more
  // than 60 steps can outlast the loop.
  for (let turn = 0; turn < 60; turn++) await Promise.resolve();
}

/**
 * A test device with the real stores, persistence, writer and engine, on which "ada" is signed in.
 */
export class SyncTestDevice {
  readonly results: SyncResult<Note>[] = [];
  readonly errors: unknown[] = [];
  private readonly auth = new TestAuth();
  private injector!: EnvironmentInjector;
  private engine?: NoteSync;

  /** Given another device's disk, this is a second tab on that device. */
  constructor(
    private readonly server: SyncTestServer,
    readonly disk = new TestDisk(),
  ) {}

  /** Made on first use, as the real ones are. */
  get sync(): NoteSync {
    // The result is kept until `stop()`, so after a restart the next access builds a new store and
    // engine in the new injector. An engine held from before belongs to the destroyed one.
    return (this.engine ??= runInInjectionContext(this.injector, () => {
      const store: NoteStore = new EntityStoreWithUI({}, { name: 'notes', uiDefaults: {} });
      const engine = new NoteSync(store, this.server, this);
      engine.synced$.subscribe((result) => this.results.push(result));
      return engine;
    }));
  }

  /** Makes a store or service of this device's. */
  make<T>(create: () => T): T {
    return runInInjectionContext(this.injector, create);
  }

  get notes(): Note[] {
    return this.sync.writer.query.getAll();
  }

  note(id: string): Note | undefined {
    return this.sync.writer.get(id);
  }

  edit(id: string, line: string): void {
    this.sync.store.update(id, ({ lines }) => ({ lines: [...lines, line] }));
  }

  async start(): Promise<this> {
    const providers = [
      [StoreRegistry, KeyValueStorages, CacheStorage, CacheService, StorageService],
      [UnsentItems, TabSharing],
      provideTestStorage(this.disk),
      { provide: AuthService, useValue: this.auth },
      { provide: ErrorHandler, useValue: { handleError: (e: unknown) => this.errors.push(e) } },
    ];
    // Services listed above are made anew for this device; whatever is not listed comes from the
    // TestBed injector, which all devices of a test share.
    this.injector = createEnvironmentInjector(providers, TestBed.inject(EnvironmentInjector));
    // Providers are lazy, so asking for this one builds it before the storage gets ready.
    this.injector.get(TabSharing);
    await this.injector.get(StorageService).ready();
    return this;
  }

  /** The user turns to another tab. */
  async blur(): Promise<void> {
    await this.injector.get(StorageService).flush();
    await drainPromises();
  }

  /** Closes the page, with whatever is under way. */
  stop(): void {
    // Not awaited, so the injector is destroyed without waiting for the flush to finish.
    void this.injector.get(StorageService).flush();
    this.injector.destroy();
    this.engine = undefined;
  }

  async restart(): Promise<void> {
    this.stop();
    await this.start();
  }

  async signOut({ forced = false } = {}): Promise<void> {
    const user = this.auth.getSession();
    // Only a forced sign-out runs this hook, and it does so while the user is still set. The user
    // then becomes null before `deauthenticated$` fires, so its listeners already find nobody
    // signed in.
    if (forced && user) await this.injector.get(UnsentItems).beforeForcedSignOut(user);
    this.auth.rawAuthenticatedUser$.next(null);
    this.auth.deauthenticated$.next();
    await this.injector.get(StorageService).clear();
  }

  async signIn(id = 'ada'): Promise<void> {
    this.auth.rawAuthenticatedUser$.next({ id });
    await this.injector.get(UnsentItems).beforeAuthenticated({ id }, { restored: false });
  }
}
