/** Where an item stands with the back end. Kept in the item's UI record. */
export const SyncState = {
  /** Made on this device and not saved to the back end yet. */
  New: 'NEW',
  /** Has committed edits that the back end lacks. */
  Dirty: 'DIRTY',
  Saving: 'SAVING',
  Synced: 'SYNCED',
  Loading: 'LOADING',
  /** In conflict: the back end has a newer version, and this copy has edits of its own. */
  Obsolete: 'OBSOLETE',
  /** Goes with the next run, on the back end and here. */
  Deleting: 'DELETING',
  /** Takes no part in sync: somebody else's, or read-only. */
  Disabled: 'DISABLED',
  Failed: 'FAILED',
} as const;
export type SyncState = (typeof SyncState)[keyof typeof SyncState];

/** The states in which an item may hold something that the back end lacks. */
export const DIRTY_STATES: readonly SyncState[] = [
  'DIRTY',
  'FAILED',
  'LOADING',
  'NEW',
  'OBSOLETE',
  'SAVING',
];

export const SyncResolution = { Ours: 'OURS', Theirs: 'THEIRS' } as const;
export type SyncResolution = (typeof SyncResolution)[keyof typeof SyncResolution];

/** Whether the item of this UI record takes part in sync. */
export function isSyncCapable(ui: { syncState?: SyncState } | null | undefined): boolean {
  return !!ui?.syncState && ui.syncState !== SyncState.Disabled;
}

/** Whether the item of this UI record has edits, committed or not, that are still to be sent. */
export function holdsEdits(ui: { syncState?: SyncState; head?: unknown } | undefined): boolean {
  return !!ui?.head || isUnsent(ui?.syncState);
}

/** Whether an item in this state has a change, its deletion included, that is still to be sent. */
export function isUnsent(state: SyncState | undefined): boolean {
  return !!state && (state === SyncState.Deleting || DIRTY_STATES.includes(state));
}
