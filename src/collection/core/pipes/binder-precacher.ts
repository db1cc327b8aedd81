import { inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import {
  concatMap,
  filter,
  from,
  merge,
  type Observable,
  of,
  skip,
  Subject,
  take,
  tap,
  timer,
} from 'rxjs';
import { CardPopulater, listify, PriceService } from '#cards/core';
import { PrecacheQueue } from '#decks/core';
import { Sort } from '#util';
import type { Binder, PopulatedBinder } from '../records';
import { CollectionService } from '../service';

const PAUSE_MILLIS = 250;

/**
 * Warms the cards and totals of listed binders, smallest first and once for each content. A change
 * of the price settings has the totals worked out again.
 */
@Service()
export class BinderPrecacher {
  private readonly collection = inject(CollectionService);
  private readonly queue = new PrecacheQueue<Binder>((waiting) => this.run(waiting));
  private readonly populated = new Subject<PopulatedBinder>();

  constructor() {
    const prices = inject(PriceService).priceConfig$.pipe(skip(1));
    merge(prices, inject(CardPopulater).retries$)
      .pipe(takeUntilDestroyed())
      .subscribe(() => this.queue.repeat());
  }

  precache(binder: Binder): Observable<PopulatedBinder> {
    return this.queue.add(binder, [binder.cards])
      ? this.populated.pipe(filter(({ id }) => id === binder.id))
      : this.collection.populateBinder$(binder);
  }

  /** `precache` for a caller that wants the totals kept current, and has no use for the cards. */
  warm(binder: Binder): void {
    this.queue.add(binder, [binder.cards]);
  }

  private run(waiting: Binder[]): Observable<PopulatedBinder> {
    return from(Sort.asc(waiting, ({ totalCards }) => totalCards ?? 0)).pipe(
      concatMap((binder) =>
        timer(PAUSE_MILLIS).pipe(
          concatMap(() => this.collection.populateBinder$(binder).pipe(take(1))),
          concatMap((populated) => this.updateTotals(binder, populated)),
        ),
      ),
      tap((populated) => this.populated.next(populated)),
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
