import { inject, Service } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { Arrays, type Nil, Numbers, Sort, type TaskHandle, Threads } from '#util';
import { CardsService } from '../catalogue';
import { CurrencyService } from '../currencies';
import { PriceService } from '../prices';
import type { CardLike, CardSet } from '../records';
import { type CardStats, mergeCardStats, type SetProgress, type SetStats } from './card-stats';
import {
  type BasisOptions,
  getCardStats,
  getCostBasis,
  type StatsOptions,
  type ValuationTerms,
  type ValuedCards,
} from './valuation';

const SLICE_MS = 8;

export interface SetStatsOptions {
  /** The catalogue's sets unless given. */
  sets?: readonly CardSet[] | Nil;
  /** The user's price point unless given. */
  point?: string | Nil;
}

/** Sums lists of cards into counts and US dollars, by the user's price source. */
@Service()
export class CardValuationService {
  private readonly catalogue = inject(CardsService);
  private readonly currencies = inject(CurrencyService);
  private readonly prices = inject(PriceService);

  readonly merge = mergeCardStats;

  async getBasis(cards: ValuedCards, options?: BasisOptions): Promise<number> {
    return getCostBasis(cards, await this.getTerms(), options);
  }

  async getStats(cards: ValuedCards, options?: StatsOptions): Promise<CardStats> {
    return getCardStats(cards, await this.getTerms(), options);
  }

  /** Gives way to the page between its steps. Once interrupted it fails, without a part result. */
  getSetStats(cards: ValuedCards, options: SetStatsOptions = {}): TaskHandle<SetStats> {
    return Threads.exec(async (task) => {
      const setList = options.sets ?? (await firstValueFrom(this.catalogue.loadCardSets()));
      const sets = Arrays.toDictionary(setList, 'code');
      const terms = await this.getTerms();
      // As in the basis, or a printing without a price would show as a loss.
      const detail = { point: options.point || terms.config.preferredPoint, default: true };

      const groups = Arrays.toDictionaryTable(
        cards?.filter((card) => !!card),
        (card) => card.set_code || null,
      );
      const codes = Sort.desc(Object.keys(groups), (code) =>
        sets[code] ? sets[code].released : code,
      );
      const result: SetStats = { codes, sets, names: {}, progress: {}, stats: {}, basis: {} };
      let sliceEnd = 0;
      for (const code of codes) {
        // A timer for each of several hundred sets would take longer than all the sums.
        if (performance.now() >= sliceEnd) {
          await task.yield();
          sliceEnd = performance.now() + SLICE_MS;
        }
        const group = groups[code] ?? [];
        result.progress[code] = progressOf(group, sets[code]);
        result.names[code] = sets[code]?.name || group[0]?.set_name || code;
        result.stats[code] = getCardStats(group, terms, { detail });
        result.basis[code] = getCostBasis(group, terms);
      }
      return result;
    });
  }

  private async getTerms(): Promise<ValuationTerms> {
    const config = await firstValueFrom(this.prices.priceConfig$);
    return { config, rates: await firstValueFrom(this.currencies.getConfig$()) };
  }
}

function progressOf(cards: readonly CardLike[], set: CardSet | undefined): SetProgress {
  const count = new Set(cards.map(({ id }) => id)).size;
  const size = Numbers.ensureInteger(set?.card_count);
  return { count, percent: size > 0 ? (100 * count) / size : 0 };
}
