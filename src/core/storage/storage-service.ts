import { DestroyRef, DOCUMENT, ErrorHandler, inject, Service } from '@angular/core';
import { filter, fromEvent, Subscription, timer } from 'rxjs';
import {
  EntityStoreWithUI,
  KeyValueStorages,
  StorePersistence,
  StoreRegistry,
  type Entity,
  type EntityUI,
  type KeyValueStorage,
  type PersistenceConfig,
  type SavedStore,
  UI_STORE_PREFIX,
} from '#platform';
import { RememberMeStrategy } from '../auth/remember-me-strategy';
import { CacheService } from '../cache';

export interface StorageStatus {
  percentUsed: number;
  bytesRemain: number;
  bytesTotal: number;
  bytesUsed: number;
}

/** Stores that carry this anywhere in their name are never persisted. */
export const TRANSIENT_STORE_MARK = 'dynamic-store-';

/** They may hold private decks. */
const PLAYTESTS = 'simulation';
/** The tournament that is being set up. It may hold contacts. */
const NEW_TOURNAMENT = `${TRANSIENT_STORE_MARK}tournament-add`;
/** What needs no account outlives a sign-in that has ended by itself. */
const STORES_WITHOUT_ACCOUNT = [
  'life_counter_game',
  PLAYTESTS,
  UI_STORE_PREFIX + PLAYTESTS,
  NEW_TOURNAMENT,
];
/** The key of the id of the user for whom they were spared. */
const SPARED_FOR = 'spared-for';
/** The key of the ids of that user's playtests. Earlier versions have not noted them. */
const SPARED_PLAYTESTS = 'spared-playtests';

/** Holds the id of the user whose data this is. A visitor's has no owner. */
const OWNER_KEY = 'owner';

const PERSISTENCE: PersistenceConfig = {
  include: (name) => !name.includes(TRANSIENT_STORE_MARK),
  quietPeriod: 2000,
  longestWait: 10_000,
};
const CACHE_LIFETIME_SECONDS = 86_400;
const CLEAN_UP_DELAY = 15_000;

/** Owns the device's key-value storage: persists the stores in it, and empties it on sign-out. */
@Service()
export class StorageService {
  private readonly storages = inject(KeyValueStorages);
  private readonly storage = this.storages.main;
  private readonly registry = inject(StoreRegistry);
  private readonly cache = inject(CacheService);
  private readonly errors = inject(ErrorHandler);
  private readonly document = inject(DOCUMENT);
  private readonly signIn = new RememberMeStrategy('qv_a_t');

  private readonly persistence = new StorePersistence(this.registry, this.storage, PERSISTENCE);
  private readonly subscription = new Subscription(() => this.persistence.stop());
  private opening?: Promise<void>;
  private opened = false;
  private clearing: Promise<unknown> = Promise.resolve();
  /** Also in memory, since another tab may have dealt with the stored note. */
  private sparedFor?: string;
  private sparedTournament?: object;

  /** Emits each write of the stores, as it starts. */
  readonly writes$ = this.persistence.writes$;
  /** Whether some of the user's data could not be written, as on a full disk. */
  readonly isFailing$ = this.storage.isFailing$;
  /** Unless it is "usual", stores that are empty may only seem so. */
  readonly databaseState = this.storage.databaseState;

  constructor() {
    inject(DestroyRef).onDestroy(() => this.subscription.unsubscribe());
    this.writeBeforePageEnds();
  }

  /** Resolves once the saved states are back in their stores. */
  ready(): Promise<void> {
    return (this.opening ??= this.open());
  }

  async instance(): Promise<KeyValueStorage> {
    await this.ready();
    return this.storage;
  }

  /** Resolves once the storage is open and no `clear()` is under way. */
  async settled(): Promise<void> {
    await this.ready();
    await this.clearing;
  }

  /** Writes the stores' waiting changes now. */
  flush(): Promise<void> {
    return this.persistence.flush();
  }

  /** Tells the persistence what another tab has written of a store. */
  noteWritten(name: string, change: (state: object) => object): void {
    this.persistence.noteWritten(name, change);
  }

  /** See `StorePersistence.isWaiting`. */
  isWaiting(name: string, field: string, id?: string): boolean {
    return this.persistence.isWaiting(name, field, id);
  }

  /** Writes these entities of a store whole, with their UI records. */
  rewrite(name: string, ids: readonly string[]): void {
    this.persistence.rewrite(name, ids);
  }

  /** See `StorePersistence.leftovers`. */
  leftovers(): Map<string, SavedStore> {
    return this.persistence.leftovers();
  }

  /** See `StorePersistence.getSetAside`. */
  getSetAside(): ReturnType<StorePersistence['getSetAside']> {
    return this.persistence.getSetAside();
  }

  /** Notes whose data the device has. To be called at each sign-in, after `hideFrom`. */
  async setOwner(userId: string): Promise<void> {
    if ((await this.storage.get(OWNER_KEY)) === userId) return;
    // After a sign-out meanwhile, the stores are a visitor's. Without the database they are nobody's.
    const isRemembered = this.signIn.getUserId() === userId;
    if (isRemembered && this.databaseState() === 'usual') await this.storage.set(OWNER_KEY, userId);
  }

  /**
   * Hides what another user has left whose sign-in has ended unheard, as when the browser loses its
   * local storage. It is set aside whole, and `UnsentItems` keeps the edits among it.
   */
  async hideFrom(userId?: string, owner = this.storage.get<string>(OWNER_KEY)): Promise<void> {
    const ownerId = await owner;
    if (!ownerId || ownerId === userId) return;
    await attempt('Failed to set data aside', async () => {
      // Another tab may have done so since this one read its stores, and a visitor have begun anew.
      const isThere = (await this.storage.get(OWNER_KEY)) === ownerId;
      if (isThere) await this.storage.setAside(ownerId);
    });
    await this.clearEverything(ownerId, () => Promise.resolve());
    await attempt('Failed to tell other tabs', () => this.signIn.announceEnd());
  }

  dropLeftovers(): Promise<void> {
    return this.persistence.dropLeftovers();
  }

  /** Stops persisting, for a page whose stores still hold a user who has signed out elsewhere. */
  stopWriting(): void {
    this.persistence.stopWriting();
  }

  /** The names of the persisted stores, whether or not they have been made in this run. */
  getStoreNames(): string[] {
    return this.persistence.names();
  }

  getStorageConfig(): PersistenceConfig {
    return PERSISTENCE;
  }

  /**
   * The storage quota. All -1 if the browser gives no estimate; -100 percent if it reports no
   * quota.
   */
  async getStatus(): Promise<StorageStatus> {
    const estimate = await navigator.storage?.estimate?.();
    if (!estimate) return { percentUsed: -1, bytesRemain: -1, bytesTotal: -1, bytesUsed: -1 };
    const { usage = 0, quota = 0 } = estimate;
    return {
      percentUsed: quota ? (usage / quota) * 100 : -100,
      bytesRemain: quota - usage,
      bytesTotal: quota,
      bytesUsed: usage,
    };
  }

  /**
   * Resets all stores and empties the cache and the storage. Never fails. With the id of a user
   * whose sign-in has expired, a database that can't be read now keeps that user's unsent edits, and
   * what needs no account goes on.
   */
  clear(expiredId?: string): Promise<void> {
    const cleared = this.clearEverything(expiredId);
    this.clearing = Promise.all([this.clearing, cleared]);
    return cleared;
  }

  /**
   * Removes the playtests and the new tournament that were spared for somebody else than who signs in
   * now. What a visitor has made since then is theirs.
   */
  async claimSpared(userId: string): Promise<void> {
    const { kept } = this.storages;
    const owner = this.sparedFor ?? (await kept.get<string>(SPARED_FOR));
    if (!owner) return;
    await this.settled();
    if (owner !== userId) {
      const playtests = await kept.get<string[]>(SPARED_PLAYTESTS);
      this.withStore(PLAYTESTS, (store) => store.remove(playtests ?? store.getValue().ids));
      this.registry.resetAll(
        (name, state) => name !== NEW_TOURNAMENT || state !== this.sparedTournament,
      );
    }
    this.sparedFor = undefined;
    await this.noteSpared();
  }

  /** Many stores load on demand: one that is not there yet is opened for the moment. */
  withStore<E extends Entity, U extends EntityUI, T>(
    name: string,
    work: (store: EntityStoreWithUI<E, U>) => T,
  ): T {
    const living = this.registry.all().find((store) => store.name === name);
    if (living instanceof EntityStoreWithUI) return work(living);
    const uiDefaults = {} as Omit<U, 'id'>;
    const store = new EntityStoreWithUI<E, U>({}, { name, registry: this.registry, uiDefaults });
    try {
      return work(store);
    } finally {
      store.destroy();
    }
  }

  private noteSpared(userId?: string, playtests?: readonly string[]): Promise<void> {
    const notes: [string, unknown][] = [
      [SPARED_FOR, userId],
      [SPARED_PLAYTESTS, playtests],
    ];
    return this.storages.kept.write(new Map(notes));
  }

  private async open(): Promise<void> {
    await this.storage.ready();
    this.cache.setDefaultTTL(CACHE_LIFETIME_SECONDS);
    this.cache.setOfflineInvalidate(false);
    // Read before the stores, which may be those of this user even if another tab hides them now.
    const owner = this.storage.get<string>(OWNER_KEY);
    await Promise.all([this.cache.ready(), this.persistence.start()]);
    this.opened = true;
    await this.hideFrom(this.signIn.getUserId(), owner);
    const { cache } = this.storages;
    void cache.leftovers().then((left) => cache.dropLeftovers(left.keys()));

    this.subscription.add(
      timer(CLEAN_UP_DELAY)
        // Offline, expired entries are all there is, and are still served.
        .pipe(filter(() => this.cache.isOnline()))
        .subscribe(
          () =>
            void this.cache
              .clearExpired()
              .catch((error: unknown) => this.errors.handleError(error)),
        ),
    );
  }

  private writeBeforePageEnds(): void {
    const view = this.document.defaultView ?? this.document;
    const on = <E extends Event>(target: EventTarget, type: string, act: (event: E) => void) =>
      this.subscription.add(fromEvent<E>(target, type).subscribe(act));
    const secure = () => {
      void this.flush();
      this.storage.secure();
    };

    // The user may be turning to a second window, which must have the edits before it makes more.
    on(view, 'blur', () => void this.flush());
    // Safari drops a write that begins only at "pagehide", and the journal may be too small for it.
    on(view, 'beforeunload', () => void this.flush());
    // Being hidden is the last thing that a page can count on hearing before it is closed.
    on(this.document, 'visibilitychange', () => {
      if (this.document.visibilityState === 'hidden') secure();
    });
    on<PageTransitionEvent>(view, 'pagehide', ({ persisted }) => {
      secure();
      if (persisted) this.storages.leave();
    });
  }

  private async clearEverything(
    expiredId?: string,
    empty = () => this.storage.clear(expiredId),
  ): Promise<void> {
    const isSpared = (name: string) => !!expiredId && STORES_WITHOUT_ACCOUNT.includes(name);
    this.sparedFor = expiredId;
    // A restore that is still under way would bring back what is reset below.
    if (this.opening && !this.opened) await this.opening.catch(() => undefined);
    await attempt('Failed to reset stores', () =>
      this.registry.resetAll((name, state) => {
        if (name === NEW_TOURNAMENT) this.sparedTournament = state;
        return isSpared(name);
      }),
    );
    await attempt('Failed to empty caches', () => this.cache.clearAll());
    await attempt('Failed to empty storage', async () => {
      const idsOf = () => this.withStore(PLAYTESTS, (store) => store.getValue().ids);
      void this.noteSpared(expiredId, expiredId ? idsOf() : undefined);
      await empty();
      this.persistence.startOver(isSpared);
    });
  }
}

async function attempt(failure: string, step: () => unknown): Promise<void> {
  try {
    await step();
  } catch (error) {
    console.error(failure, error);
  }
}
