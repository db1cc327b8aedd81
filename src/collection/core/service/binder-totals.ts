import { inject, Service } from '@angular/core';
import { firstValueFrom, type Observable } from 'rxjs';
import { type CardLike, CardValuationService, listify, PriceService } from '#cards/core';
import { transaction } from '#platform';
import { Numbers } from '#util';
import { CachedBinderPopulater } from '../population';
import type { Binder } from '../records';
import { getCardCount } from '../rules';
import { CollectionQuery, CollectionStore } from '../store';
import { binderPricing } from './binder-pricing';

export interface BinderTotalsOptions {
  /** The binder's populated entries, where the caller has them. */
  population$?: Observable<readonly CardLike[]>;
}

/** The part of `CollectionService` that works out what a binder is worth. */
@Service()
export class BinderTotals {
  private readonly store = inject(CollectionStore);
  private readonly query = inject(CollectionQuery);
  private readonly populater = inject(CachedBinderPopulater);
  private readonly prices = inject(PriceService);
  private readonly valuation = inject(CardValuationService);

  private readonly runs = new Map<string, Promise<Binder>>();

  /** A call for a binder whose totals are being worked out joins that run. */
  readonly updateBinderTotals = (
    binder: Binder,
    options?: BinderTotalsOptions,
  ): Promise<Binder> => {
    if (!binder?.id || !binder.cards) return Promise.resolve(binder);
    const run =
      this.runs.get(binder.id) ??
      this.run(binder, options).finally(() => this.runs.delete(binder.id));
    this.runs.set(binder.id, run);
    return run;
  };

  private async run(given: Binder, { population$ }: BinderTotalsOptions = {}): Promise<Binder> {
    const { id } = given;
    const current = () => this.query.getEntity(id) ?? given;
    const population = await firstValueFrom(
      population$ ?? this.populater.populateBinderCards$(current()),
    );
    const { provider, preferredPoint: point } = await firstValueFrom(this.prices.priceConfig$);
    const stats = await this.valuation.getStats(population, binderPricing(point));

    // Offline some cards are missing, and the binder may have been edited since: a value of other
    // cards than it holds would be worse than an old one.
    const binder = current();
    const isComplete = holdsSameCopies(listify(binder.cards), population);
    const totals = {
      totalCards: getCardCount(binder.cards),
      ...(isComplete && { value: stats.prices[point] ?? stats.prices.market }),
    };
    transaction(() => {
      this.store.update(id, totals);
      if (isComplete || !this.query.ui.getEntity(id)?.stats) {
        this.store.updateBinderUI(id, { stats, statsSource: provider.getId() });
      }
    });
    return { ...binder, ...totals };
  }
}

function holdsSameCopies(a: readonly CardLike[], b: readonly CardLike[]): boolean {
  const surplus = new Map<string | undefined, number>();
  const tally = (entries: readonly CardLike[], sign: 1 | -1) => {
    for (const { id, quantity } of entries) {
      surplus.set(id, (surplus.get(id) ?? 0) + sign * Numbers.ensureInteger(quantity));
    }
  };
  tally(a, 1);
  tally(b, -1);
  return [...surplus.values()].every((copies) => copies === 0);
}
