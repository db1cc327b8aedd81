import { ErrorHandler, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import {
  auditTime,
  catchError,
  concatMap,
  defer,
  EMPTY,
  type ObservableInput,
  Subject,
} from 'rxjs';
import { AuthService } from '#core';

const GATHER_MILLIS = 1500;

/**
 * Gathers the decks or binders that a list shows, each version once, and has them worked on
 * together, one run at a time. Needs an injection context.
 */
export class PrecacheQueue<E extends { id: string }> {
  /** By item, the time of the version that was last queued. */
  private readonly history = new Map<string, number>();
  private readonly requests = new Map<string, E>();
  private readonly requested = new Subject<void>();

  constructor(work: (items: E[]) => ObservableInput<unknown>) {
    const errors = inject(ErrorHandler);
    const run$ = defer(() => {
      const waiting = [...this.requests.values()];
      this.requests.clear();
      return work(waiting);
    }).pipe(
      catchError((error: unknown) => {
        errors.handleError(error);
        return EMPTY;
      }),
    );
    this.requested
      .pipe(
        auditTime(GATHER_MILLIS),
        concatMap(() => run$),
        takeUntilDestroyed(),
      )
      .subscribe();

    // The results go with the items, and are needed again when the user comes back.
    inject(AuthService)
      .deauthenticated$.pipe(takeUntilDestroyed())
      .subscribe(() => {
        this.history.clear();
        this.requests.clear();
      });
  }

  /** Queues an item. Returns false if this version or a later one has been queued before. */
  add(item: E, time: number): boolean {
    if (time <= (this.history.get(item.id) ?? -1)) return false;
    this.history.set(item.id, time);
    this.requests.set(item.id, item);
    this.requested.next();
    return true;
  }
}
