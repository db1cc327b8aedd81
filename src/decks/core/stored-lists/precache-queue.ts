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
 * Gathers the decks or binders that a list shows, each content once, and has them worked on
 * together, one run at a time. Needs an injection context.
 */
export class PrecacheQueue<E extends { id: string }> {
  /** By item, the content that was last queued. */
  private readonly history = new Map<string, { item: E; content: readonly unknown[] }>();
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

  /**
   * Queues an item. Returns false if it was queued last with the very same `content`: the entries
   * and whatever else the results depend on, compared by identity.
   */
  add(item: E, content: readonly unknown[]): boolean {
    const earlier = this.history.get(item.id)?.content;
    if (earlier?.every((part, index) => part === content[index])) return false;
    this.history.set(item.id, { item, content });
    this.request(item);
    return true;
  }

  /** Queues all items again that were ever queued, or those of the given ids. */
  repeat(ids: Iterable<string> = this.history.keys()): void {
    for (const id of ids) {
      const earlier = this.history.get(id);
      if (earlier) this.request(earlier.item);
    }
  }

  private request(item: E): void {
    this.requests.set(item.id, item);
    this.requested.next();
  }
}
