import { type EntityState, packTables, type UnpackedRows, unpackTables } from '#platform';
import { getOwn } from '#util';
import type { SyncItem, SyncUI } from './sync-item';
import { holdsEdits, isSyncCapable } from './sync-state';

/** What one tab tells the others about an item that it has written to the disk. */
export interface SharedItem<E extends SyncItem = SyncItem> {
  id: string;
  /** The copy from which the tab started. Whoever holds other content has changed it as well. */
  base?: E;
  /** The item. It and its UI record are absent when the item was removed. */
  item?: E;
  ui?: SyncUI<E>;
}

/** A store and its UI store at one moment. Saved states may lack any field. */
export interface StorePair {
  items: Partial<EntityState<SyncItem>>;
  records: Partial<EntityState<SyncUI<SyncItem>>>;
}

/** The rest of a UI record, such as the selected card, is each tab's own. */
const SHARED_FIELDS = [
  'syncState',
  'deletedAs',
  'head',
  'pendingEdits',
  'sent',
  'modified',
] as const;

/**
 * The user's own items that differ: those that take part in sync or that `isShared` names. What a tab
 * has merely looked at is of no use to the others.
 */
export function changedItems(
  before: StorePair,
  after: StorePair,
  isShared: (item: SyncItem) => boolean,
): SharedItem[] {
  const ids = new Set([before, after].flatMap(({ items }) => Object.keys(items.entities ?? {})));
  return [...ids].flatMap((id) => {
    const [base, item] = [before, after].map(({ items }) => getOwn(items.entities ?? {}, id));
    const [old, ui] = [before, after].map(({ records }) => getOwn(records.entities ?? {}, id));
    const isOther = (field: (typeof SHARED_FIELDS)[number]) =>
      (old?.[field] ?? null) !== (ui?.[field] ?? null);
    const isChanged = base !== item || SHARED_FIELDS.some(isOther);
    const isOwn =
      [old, ui].some((record) => isSyncCapable(record) || holdsEdits(record)) ||
      [base, item].some((copy) => copy && isShared(copy));
    return isChanged && isOwn ? [{ id, base, item, ui }] : [];
  });
}

/** The items as they travel to the other tabs: a large binder is packed, as on the disk. */
export function packItems(items: readonly SharedItem[]): SharedItem[] {
  return items.map((one) => mapCopies(one, packTables));
}

export function unpackItems(items: readonly SharedItem[]): SharedItem[] {
  const known: UnpackedRows = new Map();
  return items.map((one) => mapCopies(one, (copy) => unpackTables(copy, known)));
}

function mapCopies(
  { id, base, item, ui }: SharedItem,
  change: (copy: unknown) => unknown,
): SharedItem {
  return { id, base: change(base), item: change(item), ui: change(ui) } as SharedItem;
}

export function withSharedItems<S extends StorePair['items']>(
  state: S,
  shared: readonly SharedItem[],
): S {
  return withEntities(state, shared, ({ item }) => item);
}

export function withSharedRecords<S extends StorePair['records']>(
  state: S,
  shared: readonly SharedItem[],
): S {
  return withEntities(state, shared, ({ id, ui }) => {
    const own = getOwn(state.entities ?? {}, id);
    if (!own || !ui) return ui;
    const { syncState, deletedAs, head = null, pendingEdits = null, sent = null, modified } = ui;
    return { ...own, syncState, deletedAs, head, pendingEdits, sent, modified };
  });
}

function withEntities<S extends Partial<EntityState<object>>>(
  state: S,
  shared: readonly SharedItem[],
  entityOf: (one: SharedItem) => object | undefined,
): S {
  const table = new Map(Object.entries(state.entities ?? {}));
  for (const one of shared) {
    const entity = entityOf(one);
    if (entity) table.set(one.id, entity);
    else table.delete(one.id);
  }
  const ids = [...new Set([...(state.ids ?? []), ...table.keys()])].filter((id) => table.has(id));
  const isActiveGone = !!state.active && !table.has(state.active);
  return {
    ...state,
    entities: Object.fromEntries(table),
    ids,
    ...(isActiveGone && { active: null }),
  };
}
