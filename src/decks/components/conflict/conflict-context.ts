/*
 * Combines the streams of a conflict into one signal for the conflict panel. The caller's
 * `describe` adds what is specific to a deck or a binder, and the fields set here win over its
 * fields of the same name.
 */
import { toSignal } from '@angular/core/rxjs-interop';
import { combineLatest, debounceTime, map, type Observable } from 'rxjs';
import { SyncState } from '#core';
import type { SyncContext } from '#shell/services';
import type { Nil } from '#util';

const SETTLING_MS = 100;

interface ConflictSources<Item> {
  current: Observable<Item>;
  /** The incoming copy. */
  head: Observable<Item | Nil>;
  dirty: Observable<boolean>;
  modified: Observable<SyncContext['modified']>;
}

/** Follows a deck or binder that is in conflict. Call it in an injection context. */
export function conflictContext<Item, Description extends object>(
  type: 'deck' | 'binder',
  sources: ConflictSources<Item>,
  describe: (current: Item, head: Item | Nil) => Description,
) {
  // Undefined until all four sources have emitted and 100 ms have passed quietly. Changes that
  // arrive in a burst are thus described once, from their latest values.
  return toSignal(
    combineLatest({ ...sources }).pipe(
      debounceTime(SETTLING_MS),
      map(({ current, head, dirty, modified }) => ({
        ...describe(current, head),
        current,
        head,
        modified,
        equivalent: !dirty,
        state: SyncState.Obsolete,
        type,
      })),
    ),
  );
}
