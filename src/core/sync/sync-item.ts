import type { EntityUI } from '#platform';
import { equal } from '#util';
import type { SizeRefusal } from './size-refusal';
import type { SyncState } from './sync-state';

/** What sync needs of a deck or binder: its id and the back end's bookkeeping. */
export interface SyncItem {
  id: string;
  source?: string | null;
  /** The owner. */
  sourceId?: string | null;
  version?: number | null;
  created?: string | Date | null;
  updated?: string | Date | null;
  /** See `lineageOf`. */
  lineage?: number[] | null;
}

/**
 * An edit that is committed by itself, and perhaps only once something else is done. Until the back
 * end has it, neither "Cancel" nor a newer copy takes it out of the item.
 */
export interface PendingEdit {
  id: string;
  /** Whether the committed copy has it. */
  isCommitted?: boolean;
  /** Whether the back end has it too. */
  isSaved?: boolean;
}

/** What sync keeps in an item's UI record. */
export interface SyncUI<E> extends EntityUI {
  syncState?: SyncState;
  /** The item as last committed or synchronised; kept only while it has uncommitted edits. */
  head?: E | null;
  pendingEdits?: readonly PendingEdit[] | null;
  /** The copy that was last sent, until the back end confirms it. It may have arrived all the same. */
  sent?: E | null;
  /** The state in which the user deleted the item. After an undo it tells whether that was all. */
  deletedAs?: SyncState;
  /** The id that the item had before it was deleted and came back. */
  formerId?: string;
  /** The back end has refused the item for its size, and has saved it at no size since. */
  refusal?: SizeRefusal | null;
}

const TRACKING_FIELDS = ['source', 'sourceId', 'version', 'created', 'updated'] as const;

/** Everything else in an item is its content. */
const BOOKKEEPING = new Set<string>(['id', ...TRACKING_FIELDS, 'lineage', 'checksum', 'queried']);

/** Whether the item has been saved to the back end before. */
export function isTrackedOnServer(item: SyncItem): boolean {
  return TRACKING_FIELDS.every((field) => item[field] !== undefined);
}

export function versionOf(item: SyncItem): number {
  return Number(item.version) || 0;
}

/** The item's content alone: what a copy that is to live under a new id starts from. */
export function withoutBookkeeping<E extends SyncItem>(item: E): Omit<E, keyof SyncItem> {
  return fieldsOf(item, (field) => !BOOKKEEPING.has(field)) as Omit<E, keyof SyncItem>;
}

/** The content of `earlier` with the bookkeeping of `stored`. Fields that `earlier` lacks go. */
export function withContentOf<E extends SyncItem>(stored: E, earlier: E): E {
  const bookkeeping = fieldsOf(stored, (field) => BOOKKEEPING.has(field));
  return { ...bookkeeping, ...withoutBookkeeping(earlier) } as E;
}

/** The stored item with whatever bookkeeping the back end's answer carries. */
export function withBookkeepingOf<E extends SyncItem>(stored: E, answer: E): E {
  return { ...stored, ...fieldsOf(answer, (field) => BOOKKEEPING.has(field)), id: stored.id };
}

/** Compares all content, also the fields that a diff of the two would pass over. */
export function hasSameContent<E extends SyncItem>(
  a: E,
  b: E,
  ignored: readonly (keyof E)[] = [],
): boolean {
  if (a === b) return true;
  return Object.keys({ ...a, ...b }).every((key) => {
    const field = key as keyof E;
    return BOOKKEEPING.has(key) || ignored.includes(field) || equal(a[field], b[field]);
  });
}

function fieldsOf(item: object, wanted: (field: string) => boolean): object {
  return Object.fromEntries(Object.entries(item).filter(([field]) => wanted(field)));
}
