import { ErrorHandler, inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import {
  auditTime,
  catchError,
  concatMap,
  EMPTY,
  filter,
  from,
  type Observable,
  of,
  Subject,
  take,
  timer,
} from 'rxjs';
import { listify } from '#cards/core';
import { AuthService } from '#core';
import { updatedTimeOf } from '#decks/core';
import { Sort } from '#util';
import type { Binder, PopulatedBinder } from '../records';
import { CollectionService } from '../service';

const GATHER_MILLIS = 1500;
const PAUSE_MILLIS = 250;

/** Warms the cards and totals of listed binders, smallest first and once for each saved version. */
@Service()
export class BinderPrecacher {
  private readonly collection = inject(CollectionService);
  private readonly errors = inject(ErrorHandler);

  /** By binder, the time of the version that was last queued. */
  private readonly history = new Map<string, number>();
  private readonly requests = new Map<string, Binder>();
  private readonly requested = new Subject<void>();
  private readonly populated = new Subject<PopulatedBinder>();

  constructor() {
    this.requested
      .pipe(
        auditTime(GATHER_MILLIS),
        concatMap(() => this.run()),
        takeUntilDestroyed(),
      )
      .subscribe((binder) => this.populated.next(binder));

    // The totals go with the binders, and are needed again when the user comes back.
    inject(AuthService)
      .deauthenticated$.pipe(takeUntilDestroyed())
      .subscribe(() => {
        this.history.clear();
        this.requests.clear();
      });
  }

  precache(binder: Binder): Observable<PopulatedBinder> {
    const updated = updatedTimeOf(binder);
    if (updated <= (this.history.get(binder.id) ?? -1)) {
      return this.collection.populateBinder$(binder);
    }
    this.history.set(binder.id, updated);
    this.requests.set(binder.id, binder);
    this.requested.next();
    return this.populated.pipe(filter(({ id }) => id === binder.id));
  }

  private run(): Observable<PopulatedBinder> {
    const waiting = Sort.asc([...this.requests.values()], ({ totalCards }) => totalCards ?? 0);
    this.requests.clear();
    return from(waiting).pipe(
      concatMap((binder) =>
        timer(PAUSE_MILLIS).pipe(
          concatMap(() => this.collection.populateBinder$(binder).pipe(take(1))),
          concatMap((populated) => this.updateTotals(binder, populated)),
        ),
      ),
      catchError((error: unknown) => {
        this.errors.handleError(error);
        return EMPTY;
      }),
    );
  }

  private async updateTotals(binder: Binder, populated: PopulatedBinder): Promise<PopulatedBinder> {
    try {
      await this.collection.updateBinderTotals(binder, {
        population$: of(listify(populated.cards)),
      });
    } catch (error) {
      console.error('Failed to update stats for binder', binder.id, error);
    }
    return populated;
  }
}
