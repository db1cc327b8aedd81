import { merge, skip, Subject, Subscription } from 'rxjs';
import { equal, getOwn } from '#util';
import type { KeyValueStorage } from '../storage';
import { convertOlderLayout } from './convert-older-layout';
import { UI_STORE_PREFIX } from './entity-state';
import {
  assemblePieces,
  changedPieces,
  lacksPiece,
  STATE_KEY_PREFIX,
  type Fields,
  type SavedStore,
} from './state-layout';
import type { AnyStore, IsSpared, StoreRegistry } from './store-registry';
import { transaction } from './transaction';

export interface PersistenceConfig {
  /** Whether the store of this name is persisted. */
  include(name: string): boolean;
  /** How long a store must have been quiet before it is written, in milliseconds. */
  quietPeriod: number;
  /** How long a store that is never quiet may go unwritten. */
  longestWait: number;
}

export interface StoreWrite {
  store: AnyStore;
  /** What the storage held of the store. */
  before: object;
  /** What it holds now. */
  after: object;
}

/** The stores of one write, by name. */
export type StoreWrites = ReadonlyMap<string, StoreWrite>;

interface Tracked {
  /** What the storage holds of the store, as far as this tab knows. */
  written: SavedStore;
  subscription: Subscription;
}

const NOTHING: SavedStore = { state: {}, loaded: false };

/** Restores stores from the key-value storage and writes their changes back. */
export class StorePersistence {
  /** The last known state of every persisted store, living or not. */
  private saved = new Map<string, SavedStore>();
  private readonly tracked = new Map<AnyStore, Tracked>();
  /** By group. `due` is the latest time at which the group must be written. */
  private readonly timers = new Map<
    string,
    { timer: ReturnType<typeof setTimeout>; due: number }
  >();
  private readonly subscription = new Subscription();
  private readonly writes = new Subject<StoreWrites>();
  private isWriting = true;
  private outdone = new Map<string, unknown>();

  readonly writes$ = this.writes.asObservable();

  constructor(
    private readonly registry: StoreRegistry,
    private readonly storage: KeyValueStorage,
    private readonly config: PersistenceConfig,
  ) {}

  /** Reads the saved states and restores the stores that exist; later ones as they are made. */
  async start(): Promise<void> {
    await convertOlderLayout(this.storage);
    const stored = await this.storage.entries(STATE_KEY_PREFIX);
    const left = [...(await this.storage.leftovers())].filter(([key]) =>
      key.startsWith(STATE_KEY_PREFIX),
    );
    const missed = new Map(left.filter(([key]) => lacksPiece(stored, key)));
    this.outdone = new Map(left.filter(([key]) => !missed.has(key)));
    this.saved = assemblePieces([...stored, ...missed]);
    if (this.subscription.closed) return;
    const { created$, destroyed$, reset$ } = this.registry;
    this.subscription.add(created$.subscribe((store) => this.track(store)));
    this.subscription.add(destroyed$.subscribe((store) => this.release(store)));
    this.subscription.add(reset$.subscribe((isSpared) => this.forgetAllBut(isSpared)));
    transaction(() => this.registry.all().forEach((store) => this.track(store)));
    // What an earlier page could not finish is waiting for any write to go with.
    const written = this.storage.write(missed);
    if (missed.size) void written.then(() => this.storage.dropLeftovers(missed.keys()));
  }

  /**
   * What a run without the database has saved of items that the database has too. The edits among it
   * are for the caller to put back; then the rest can go.
   */
  leftovers(): Map<string, SavedStore> {
    return assemblePieces(this.outdone);
  }

  /** The stores of a user that were set aside, whose edits are for the caller to keep as well. */
  async getSetAside(): Promise<{ userId: string; stores: Map<string, SavedStore> } | undefined> {
    const aside = await this.storage.getSetAside();
    const pieces = [...(aside?.entries ?? [])].filter(([key]) => key.startsWith(STATE_KEY_PREFIX));
    return aside ? { userId: aside.userId, stores: assemblePieces(pieces) } : undefined;
  }

  async dropLeftovers(): Promise<void> {
    await this.storage.dropLeftovers(this.outdone.keys());
    await this.storage.dropSetAside();
    this.outdone.clear();
  }

  /** The names of the persisted stores, those that have not been made in this run included. */
  names(): string[] {
    return [
      ...new Set([...this.saved.keys(), ...[...this.tracked.keys()].map(({ name }) => name)]),
    ];
  }

  /** Starts to write all waiting changes before it returns. Fails when the write does. */
  flush(): Promise<void> {
    this.stopTimers();
    return this.write([...this.tracked.keys()]);
  }

  /**
   * To be called when the storage has been emptied: what the stores hold now is written anew, and the
   * spared ones at once, even if they have not been made in this run.
   */
  startOver(isSpared: IsSpared): void {
    this.forgetAllBut(isSpared);
    const pieces = [...this.saved].flatMap(([name, saved]) => changedPieces(name, NOTHING, saved));
    void this.storage.write(new Map(pieces));
    for (const [store, tracked] of this.tracked) {
      const initial = { state: store.initialState as Fields, loaded: false };
      tracked.written = this.saved.get(store.name) ?? initial;
      this.schedule(store);
    }
  }

  /** Another tab has changed what the storage holds of a store. A living store is left as it is. */
  noteWritten(name: string, change: (state: object) => object): void {
    const tracked = [...this.tracked].find(([store]) => store.name === name)?.[1];
    const known = tracked?.written ?? this.saved.get(name) ?? { state: {}, loaded: false };
    const written = { ...known, state: change(known.state) as Fields };
    this.saved.set(name, written);
    if (tracked) tracked.written = written;
  }

  /** Whether the store, or this entity of it, has been changed in a way that is not written yet. */
  isWaiting(name: string, field: string, id?: string): boolean {
    const [store, tracked] = [...this.tracked].find(([one]) => one.name === name) ?? [];
    if (!store || !tracked) return false;
    const [now, written] = [store.getValue(), tracked.written.state].map((state) => {
      const value = getOwn(state as Fields, field);
      return id === undefined ? value : getOwn(value as Fields, id);
    });
    // A copy with the same content is no change, and must not prevail over another tab's.
    return !equal(now, written);
  }

  /** Writes these entities of a store and their UI records again, changed or not. */
  rewrite(name: string, ids: readonly string[]): void {
    const pieces = [...this.tracked]
      .filter(([store]) => groupOf(store) === name)
      .flatMap(([store, { written }]) => {
        const table = written.state['entities'] as Fields;
        const entities = Object.fromEntries(ids.map((id) => [id, getOwn(table, id)]));
        const after = { state: { entities }, loaded: false };
        return changedPieces(store.name, { state: {}, loaded: false }, after);
      });
    void this.storage.write(new Map(pieces));
  }

  /** Stops writing for good. Stores that are made later are still restored. */
  stopWriting(): void {
    this.isWriting = false;
  }

  stop(): void {
    this.stopTimers();
    this.subscription.unsubscribe();
    for (const { subscription } of this.tracked.values()) subscription.unsubscribe();
    this.tracked.clear();
  }

  private forgetAllBut(isSpared: IsSpared): void {
    for (const [name, { state }] of this.saved) {
      if (!isSpared(name, state)) this.saved.delete(name);
    }
  }

  private track(store: AnyStore): void {
    if (!this.config.include(store.name)) return;
    const changedEarly = store.getValue() !== store.initialState;
    const saved = this.saved.get(store.name);
    if (saved) {
      store.restore(saved.state);
      if (saved.loaded) store.setLoaded(true);
    }
    const changes = [store.watch((state) => state).pipe(skip(1)), store.loaded$.pipe(skip(1))];
    this.tracked.set(store, {
      written: { state: { ...store.initialState, ...saved?.state }, loaded: !!saved?.loaded },
      subscription: merge(...changes).subscribe(() => this.schedule(store)),
    });
    if (changedEarly) this.schedule(store);
  }

  private release(store: AnyStore): void {
    const tracked = this.tracked.get(store);
    if (!tracked) return;
    store.setLoaded(false);
    this.writeGroup(groupOf(store));
    tracked.subscription.unsubscribe();
    this.tracked.delete(store);
  }

  private schedule(store: AnyStore): void {
    const group = groupOf(store);
    const { quietPeriod, longestWait } = this.config;
    const waiting = this.timers.get(group);
    const due = waiting?.due ?? Date.now() + longestWait;
    clearTimeout(waiting?.timer);
    const wait = Math.min(quietPeriod, due - Date.now());
    this.timers.set(group, { due, timer: setTimeout(() => this.writeGroup(group), wait) });
  }

  private writeGroup(group: string): void {
    clearTimeout(this.timers.get(group)?.timer);
    this.timers.delete(group);
    // The storage reports a failure itself, and tries again with its next write.
    void this.write([...this.tracked.keys()].filter((store) => groupOf(store) === group));
  }

  private write(stores: AnyStore[]): Promise<void> {
    if (!this.isWriting) return Promise.resolve();
    const changes = new Map<string, unknown>();
    const writes = new Map<string, StoreWrite>();
    for (const store of stores) {
      const tracked = this.tracked.get(store);
      if (!tracked) continue;
      const now = { state: store.getValue() as Fields, loaded: store.isLoaded() };
      const pieces = changedPieces(store.name, tracked.written, now);
      for (const piece of pieces) changes.set(...piece);
      writes.set(store.name, { store, before: tracked.written.state, after: now.state });
      tracked.written = now;
      if (pieces.length) this.saved.set(store.name, now);
    }
    const written = this.storage.write(changes);
    if (changes.size) this.writes.next(writes);
    return written;
  }

  private stopTimers(): void {
    for (const { timer } of this.timers.values()) clearTimeout(timer);
    this.timers.clear();
  }
}

/** An entity store and its UI store are written together: neither is right without the other. */
function groupOf({ name }: AnyStore): string {
  return name.startsWith(UI_STORE_PREFIX) ? name.slice(UI_STORE_PREFIX.length) : name;
}
