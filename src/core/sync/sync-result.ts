import type { SyncItem } from './sync-item';

export const SyncOperation = {
  Delete: 'DELETE',
  UpdateLocal: 'UPDATE_LOCAL',
  UpdateRemote: 'UPDATE_REMOTE',
} as const;
export type SyncOperation = (typeof SyncOperation)[keyof typeof SyncOperation];

export interface SyncErrorDetails<E> {
  operation?: SyncOperation;
  local?: E;
  remote?: E | null;
  /** The cause. */
  error?: unknown;
}

export class SyncError<E extends SyncItem = SyncItem> extends Error {
  override readonly name = 'SyncError';
  readonly operation?: SyncOperation;
  readonly local?: E;
  readonly remote?: E | null;
  readonly error?: unknown;

  constructor(message: string, { operation, local, remote, error }: SyncErrorDetails<E> = {}) {
    super(message);
    this.operation = operation;
    this.local = local;
    this.remote = remote;
    this.error = error;
    if (error instanceof Error && error.stack) this.stack = error.stack;
  }
}

export interface SyncConflict<E extends SyncItem = SyncItem> {
  id: string;
  local: E;
  remote: E;
}

/** The outcome of a sync run or of a conflict resolution. */
export interface SyncResult<E extends SyncItem = SyncItem> {
  /** The engine's event key. */
  type: string;
  /** How many items were updated, deleted or saved. */
  changes: number;
  /** Copies of the back end that were taken into the store. */
  updated: E[];
  deleted: E[];
  saved: E[];
  obsolete: SyncConflict<E>[];
  unchanged: E[];
  errors: Error[];
}
