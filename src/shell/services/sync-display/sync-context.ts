import type { SyncState } from '#core';

type Moment = Date | string | number | null | undefined;

/** What a page knows about the conflict of its deck or binder. */
export interface SyncContext<
  Item extends { updated?: Moment } = { updated?: Moment },
  Diff = unknown,
  Details = unknown,
> {
  state: SyncState;
  /** "deck" or "binder", as the texts call the item. */
  type: string;
  /** The local copy matches the incoming one already. */
  equivalent: boolean;
  current?: Item | null;
  /** After a conflict, the incoming copy. */
  head?: Item | null;
  /** When the local copy was last edited. */
  modified?: Moment;
  /** A count for each changed part, and under `total` the number of changed fields. */
  changes?: Readonly<Record<string, number | undefined>>;
  diff?: Diff;
  details?: Details;
  openDiff?(): unknown;
  /** Keeps the local copy. */
  commit?(): unknown;
  /** Takes the incoming copy. */
  rollback?(): unknown;
}
