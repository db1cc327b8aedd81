import { inject, type Provider, Service } from '@angular/core';
import { firstValueFrom, forkJoin, of, race, timer } from 'rxjs';
import {
  EntityStoreWithUI,
  KeyValueStorages,
  type SavedStore,
  StoreRegistry,
  transaction,
  UI_STORE_PREFIX,
} from '#platform';
import { equal, getOwn, TaskQueue } from '#util';
import { SESSION_HOOKS, type Session, type SessionHook } from '../auth';
import { StorageService } from '../storage';
import type { SyncItem, SyncUI } from './sync-item';
import { holdsEdits, isSyncCapable } from './sync-state';

type SyncedStore = EntityStoreWithUI<SyncItem, SyncUI<SyncItem>>;

interface UnsentItem {
  store: string;
  item: SyncItem;
  ui: SyncUI<SyncItem>;
}

const KEY_PREFIX = 'unsent:';
const LAST_SYNC_MS = 4000;

/**
 * A sign-out clears the device. When the user did not ask for it, the decks and binders whose edits
 * exist nowhere else are set aside first, and put back when the same account signs in again.
 */
@Service()
export class UnsentItems implements SessionHook {
  private readonly storage = inject(StorageService);
  private readonly registry = inject(StoreRegistry);
  private readonly kept = inject(KeyValueStorages).kept;
  private readonly senders = new Map<string, () => Promise<void>>();
  /** A sign-in can end twice at once, here and in another tab, and the first end empties the stores. */
  private readonly turns = new TaskQueue();

  /** Each sync engine registers here how its store is sent. */
  sendWith(store: string, sync: () => Promise<void>): void {
    this.senders.set(store, sync);
  }

  /** How many decks, binders and tournaments have changes that the back end lacks. */
  async count(inStore?: string): Promise<number> {
    await this.storage.settled();
    return this.collect()
      .filter(({ store }) => store === (inStore ?? store))
      .filter(({ item }) => item.source !== 'trade').length;
  }

  /**
   * Syncs once, and waits a few seconds at most. Stores without edits take part too: after a
   * restored backup, this device may hold the only copy of what it has sent before.
   */
  async trySending(): Promise<void> {
    await this.storage.settled();
    const stores = this.syncedStores().filter((name) =>
      this.withStore(name, (store) => store.getValue().ids.length > 0),
    );
    const runs = forkJoin(stores.map((store) => this.senders.get(store)?.() ?? of(null)));
    await firstValueFrom(race(runs, timer(LAST_SYNC_MS)), { defaultValue: null });
  }

  beforeForcedSignOut({ id }: { id: string }): Promise<void> {
    return this.turns.run(async () => {
      await this.storage.settled();
      // The user may go on editing while the disk is busy.
      let written: UnsentItem[] = [];
      for (let items = this.collect(); !equal(items, written); items = this.collect()) {
        await this.setAside(id, items);
        written = items;
      }
    });
  }

  beforeAuthenticated({ id }: { id: string }, session: Session): Promise<void> {
    return this.turns.run(async () => {
      await this.storage.settled();
      await this.storage.hideFrom(id);
      await this.storage.claimSpared(id);
      const hidden = await this.storage.getSetAside();
      if (hidden) await this.setAside(hidden.userId, unsentItemsOf(hidden.stores));
      // Earlier versions did not note whose data the device has.
      if (!session.restored) await this.setAsideOthers(id);
      await this.putBackOwn(id);
      await this.storage.setOwner(id);
    });
  }

  /** Adds to what is there if another tab came first, or if putting it back has failed. */
  private async setAside(userId: string, items: readonly UnsentItem[]): Promise<void> {
    const earlier = (await this.kept.get<UnsentItem[]>(KEY_PREFIX + userId)) ?? [];
    const latest = items.filter((one) => !earlier.some((other) => isLaterCopy(other, one)));
    const others = earlier.filter(({ item }) => !latest.some((one) => one.item.id === item.id));
    await this.kept.set(KEY_PREFIX + userId, [...latest, ...others]);
  }

  /** The next sync would take another account's edited items for deleted ones, and save them anew. */
  private async setAsideOthers(userId: string): Promise<void> {
    const isOthers = ({ item, ui }: UnsentItem) =>
      !!item.sourceId && item.sourceId !== userId && isSyncCapable(ui);
    const byOwner = Map.groupBy(this.collect().filter(isOthers), ({ item }) => item.sourceId!);
    for (const [ownerId, items] of byOwner) {
      await this.setAside(ownerId, items);
      for (const { store, item } of items) this.withStore(store, (one) => one.remove(item.id));
    }
    if (byOwner.size) await this.storage.flush();
  }

  private async putBackOwn(id: string): Promise<void> {
    const key = KEY_PREFIX + id;
    const setAside = (await this.kept.get<UnsentItem[]>(key)) ?? [];
    // A run without the database has set them aside in local storage.
    const others = ((await this.kept.leftovers()).get(key) ?? []) as UnsentItem[];
    // Edits that were made without the database, to decks and binders which it has too.
    const items = [...setAside, ...others, ...unsentItemsOf(this.storage.leftovers())];
    if (!items.length) return this.storage.dropLeftovers();
    for (const name of new Set(items.map(({ store }) => store))) {
      await this.withStore(name, (store) => {
        for (const unsent of items) if (unsent.store === name) putBack(store, unsent);
        return this.storage.flush();
      });
    }
    // The copies are deleted only now that the items are persisted in their stores again. Those of
    // another account wait for its own sign-in.
    await this.kept.write(new Map([[key, undefined]]));
    await this.kept.dropLeftovers([key]);
    await this.storage.dropLeftovers();
  }

  private collect(): UnsentItem[] {
    return this.syncedStores().flatMap((name) =>
      this.withStore(name, (store) =>
        store.getValue().ids.flatMap((id) => unsentItemOf(store, id) ?? []),
      ),
    );
  }

  private syncedStores(): string[] {
    const names = this.storage.getStoreNames();
    return names.filter((name) => names.includes(UI_STORE_PREFIX + name));
  }

  private withStore<T>(name: string, work: (store: SyncedStore) => T): T {
    return this.storage.withStore(name, work);
  }
}

function unsentItemsOf(stores: Map<string, SavedStore>): UnsentItem[] {
  const entitiesOf = <T>(name: string) =>
    (stores.get(name)?.state['entities'] ?? {}) as Record<string, T>;
  return [...stores.keys()].flatMap((store) => {
    const uis = entitiesOf<SyncUI<SyncItem>>(UI_STORE_PREFIX + store);
    return Object.values(entitiesOf<SyncItem>(store)).flatMap((item) => {
      const ui = getOwn(uis, item.id);
      return ui && holdsEdits(ui) ? { store, item, ui } : [];
    });
  });
}

function unsentItemOf(store: SyncedStore, id: string): UnsentItem | undefined {
  const item = getOwn(store.getValue().entities, id);
  const ui = getOwn(store.ui.getValue().entities, id);
  return item && ui && holdsEdits(ui) ? { store: store.name, item, ui } : undefined;
}

function isLaterCopy(one: UnsentItem, other: UnsentItem): boolean {
  const timeOf = ({ ui }: UnsentItem) => new Date(ui.modified ?? 0).getTime();
  return one.item.id === other.item.id && timeOf(one) > timeOf(other);
}

function putBack(store: SyncedStore, unsent: UnsentItem): void {
  const { item, ui } = unsent;
  // Edits in the store are mostly the later ones: it was never cleared, or has had this item back
  // already. Those of a run without the database can be later still.
  const own = unsentItemOf(store, item.id);
  if (own && !isLaterCopy(unsent, own)) return;
  // Removed first, so that it enters as a new entity and is measured against the head it brings.
  store.remove(item.id);
  transaction(() => {
    store.put(item);
    store.ui.put(ui);
  });
}

/** Registers `UnsentItems` with the sign-in, which knows nothing of syncing. */
export function provideUnsentItems(): Provider {
  return { provide: SESSION_HOOKS, useExisting: UnsentItems, multi: true };
}
