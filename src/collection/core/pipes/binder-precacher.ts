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
import { type CardLike, CardPopulater, listify, PriceService } from '#cards/core';
import { PrecacheQueue } from '#decks/core';
import { transaction } from '#platform';
import { Sort } from '#util';
import { BinderPopulater, MAX_CARD_AGE } from '../population';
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
  private readonly populater = inject(BinderPopulater);
  private readonly queue = new PrecacheQueue<Binder>((waiting) => this.run(waiting));
  private readonly populated = new Subject<PopulatedBinder>();

  constructor() {
    const prices$ = inject(PriceService).priceConfig$.pipe(
      skip(1),
      tap(() => this.forgetTotals()),
    );
    merge(prices$, inject(CardPopulater).retries$)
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

  /** Two price sources name their prices alike, and sums of the old one would pass for the new. */
  private forgetTotals(): void {
    const { query, store } = this.collection;
    transaction(() => {
      for (const { id } of query.ui.getAll()) store.updateBinderUI(id, { stats: undefined });
    });
  }

  private run(waiting: Binder[]): Observable<void> {
    return from(Sort.asc(waiting, ({ totalCards }) => totalCards ?? 0)).pipe(
      concatMap((binder) =>
        timer(PAUSE_MILLIS).pipe(
          concatMap(() => this.collection.populateBinder$(binder).pipe(take(1))),
          concatMap(async (populated) => {
            await this.updateTotals(binder, listify(populated.cards));
            this.populated.next(populated);
          }),
          concatMap(() => this.renewPrices(binder)),
        ),
      ),
    );
  }

  /** The prices of a binder that nobody opens move as well. */
  private renewPrices(binder: Binder): Observable<void> {
    return this.populater.populateBinderCards$(binder.cards, { maxAgeMillis: MAX_CARD_AGE }).pipe(
      // The first list is as old as the totals. There is a second only if some cards were too old.
      skip(1),
      concatMap((entries) => this.updateTotals(binder, entries)),
    );
  }

  private async updateTotals(binder: Binder, entries: readonly CardLike[]): Promise<void> {
    try {
      await this.collection.updateBinderTotals(binder, { population$: of(entries) });
    } catch (error) {
      console.error('Failed to update stats for binder', binder.id, error);
    }
  }
}
