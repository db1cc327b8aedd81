import { inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { concatMap, Subject } from 'rxjs';
import {
  EntityStoreWithUI,
  Store,
  StoreRegistry,
  TAB_CHANNEL,
  transaction,
  UI_STORE_PREFIX,
  type AnyStore,
  type StoreWrite,
  type StoreWrites,
} from '#platform';
import { equal, getOwn } from '#util';
import { AuthService } from '../auth';
import { StorageService } from '../storage';
import {
  changedItems,
  packItems,
  unpackItems,
  withSharedItems,
  withSharedRecords,
  type SharedItem,
  type StorePair,
} from './shared-items';
import type { SyncItem } from './sync-item';
import { holdsEdits } from './sync-state';

/** Whoever watches over the edits in a store. */
export interface EditKeeper {
  prevailsOver(shared: SharedItem): boolean;
  noteReplaced(ids: readonly string[]): void;
}

interface TabMessage {
  userId: string | undefined;
  store: string;
  items: SharedItem[];
  /** The store's `shared` fields that have changed. Tabs of earlier versions post none. */
  fields?: object;
}

/**
 * Keeps the decks and binders of all open tabs alike. They share one disk, so a tab that went on
 * with an old copy would write it over edits that exist nowhere else.
 *
 * Each tab posts what it writes, and takes what the others post unless that would cost it an edit
 * which the sender has not seen. The same goes for the `shared` fields of any store, such as the game
 * of the life counter.
 */
@Service()
export class TabSharing {
  private readonly channel = inject(TAB_CHANNEL);
  private readonly storage = inject(StorageService);
  private readonly registry = inject(StoreRegistry);
  private readonly auth = inject(AuthService);
  private readonly keepers = new Map<string, EditKeeper>();
  /**
   * Where a copy with edits was refused, the one that this tab last posted. Naming the refused copy
   * as the base of the next would make its tab give those edits up.
   */
  private readonly bases = new Map<string, SyncItem | undefined>();
  /** The items that another tab has written since this one did. */
  private readonly received = new Set<string>();
  private readonly replaced = new Subject<{ store: string; ids: readonly string[] }>();

  /** The items that were just replaced by another tab's, for a page that works on a copy. */
  readonly replaced$ = this.replaced.asObservable();

  constructor() {
    this.storage.writes$.pipe(takeUntilDestroyed()).subscribe((writes) => this.post(writes));
    this.channel.messages$
      .pipe(
        concatMap((message) => this.storage.ready().then(() => message as TabMessage)),
        takeUntilDestroyed(),
      )
      .subscribe((message) => this.receive(message));
  }

  protect(store: string, keeper: EditKeeper): void {
    this.keepers.set(store, keeper);
  }

  private post(writes: StoreWrites): void {
    for (const [store, write] of writes) {
      const [items, fields] = [this.changedItems(store, writes), changedFields(write)];
      if (!items.length && !Object.keys(fields).length) continue;
      const userId = this.auth.getUserId();
      const message: TabMessage = { userId, store, items: packItems(items), fields };
      this.channel.post(message);
    }
  }

  private changedItems(name: string, writes: StoreWrites): SharedItem[] {
    const [items, records] = [writes.get(name), writes.get(UI_STORE_PREFIX + name)];
    if (!items || !records) return [];
    const changed = changedItems(
      { items: items.before, records: records.before },
      { items: items.after, records: records.after },
      (item) => items.store.sharesEntity(item),
    );
    for (const one of changed) {
      if (this.bases.has(one.id)) one.base = this.bases.get(one.id);
      this.bases.delete(one.id);
    }
    // Only changed pieces were written. Had two writes crossed, the rest would be the other tab's.
    const mixed = changed.map(({ id }) => id).filter((id) => this.received.delete(id));
    if (mixed.length) this.storage.rewrite(name, mixed);
    return changed;
  }

  private receive({ userId, store, items, fields = {} }: TabMessage): void {
    // A tab that nobody is signed in to is about to follow the remembered user.
    const present = this.auth.getUser() ?? this.auth.rememberMeStrategy.getUser();
    if (userId !== present?.id) return;
    transaction(() => {
      this.receiveFields(store, fields);
      if (items.length) this.receiveItems(store, unpackItems(items));
    });
  }

  private receiveItems(store: string, items: readonly SharedItem[]): void {
    for (const { id } of items) this.received.add(id);
    const keeper = this.keepers.get(store);
    const refused = items.filter((one) =>
      keeper ? keeper.prevailsOver(one) : this.storage.isWaiting(store, 'entities', one.id),
    );
    const taken = items.filter((one) => !refused.includes(one));
    const contested = refused.filter(({ ui }) => holdsEdits(ui));
    for (const one of items) if (!contested.includes(one)) this.bases.delete(one.id);

    this.storage.noteWritten(store, (state: StorePair['items']) => {
      for (const { id } of contested) {
        if (!this.bases.has(id)) this.bases.set(id, getOwn(state.entities ?? {}, id));
      }
      return withSharedItems(state, items);
    });
    this.storage.noteWritten(UI_STORE_PREFIX + store, (state) => withSharedRecords(state, items));
    this.take(store, taken);

    // The disk must have the edits back at once. When both tabs hold some, though, each keeps its
    // own until a sync shows the conflict, and answering each other would never end.
    if (refused.length > contested.length) void this.storage.flush();
  }

  /** What was changed here since the last write is later, and replaces the other tab's. */
  private receiveFields(name: string, fields: object): void {
    const taken = Object.entries(fields).filter(([field]) => !this.storage.isWaiting(name, field));
    this.storage.noteWritten(name, (state) => ({ ...state, ...fields }));
    const store = this.storeOf(name);
    if (store instanceof Store) store.update(Object.fromEntries(taken));
  }

  private storeOf(name: string): AnyStore | undefined {
    return this.registry.all().find((one) => one.name === name);
  }

  private take(name: string, items: readonly SharedItem[]): void {
    const store = this.storeOf(name);
    if (!(store instanceof EntityStoreWithUI) || !items.length) return;
    const ids = items.map(({ id }) => id);
    transaction(() => {
      store.ui.setState(withSharedRecords(store.ui.getValue(), items));
      store.setState(withSharedItems(store.getValue(), items));
      this.keepers.get(name)?.noteReplaced(ids);
    });
    this.replaced.next({ store: name, ids });
  }
}

function changedFields({ store, before, after }: StoreWrite): object {
  const [old, now] = [before, after] as Record<string, unknown>[];
  const changed = store.shared.filter((name) => !equal(old?.[name], now?.[name]));
  return Object.fromEntries(changed.map((name) => [name, now?.[name]]));
}
