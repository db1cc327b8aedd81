/*
 * Turns two price settings, a range and a preferred point, into valuation options and price-point
 * names, and sums up a deck's colours, counts and card values. The pricing members derive from one
 * joined stream of the settings. `getDeckStats` does not read that stream, so its caller has to
 * pass the options.
 */
import { inject, Service } from '@angular/core';
import { combineLatest, map, type Observable } from 'rxjs';
import { CardValuationService, PriceService, type StatsOptions } from '#cards/core';
import { shareDistinct } from '#util';
import type { DeckLike } from '../records';
import {
  getCombinedZones,
  getDeckColors,
  getNonTokenCards,
  getPriceStatsPointForRange,
  getZoneCount,
  PLAYED_ZONES,
} from '../rules';
import { DecksQuery, type DeckStats } from '../store';

/** The part of `DecksService` that sums up populated decks. */
@Service()
export class DeckStatistics {
  private readonly valuation = inject(CardValuationService);
  /**
   * `combineLatest` emits nothing until both settings have emitted once. It must stay above
   * `pricing$`, whose initializer reads it during construction.
   */
  private readonly priceChoice$ = combineLatest({
    range: inject(DecksQuery).selectPriceSummaryRange$,
    point: inject(PriceService).priceConfig$.pipe(map(({ preferredPoint }) => preferredPoint)),
  });

  /** How every screen values a deck. Emits at each change of a price setting. */
  readonly pricing$: Observable<StatsOptions> = this.priceChoice$.pipe(
    map(({ range, point }) => ({
      detail: { point },
      summary: range !== 'exact',
      useVariation: true,
    })),
  );

  /**
   * Tokens are left out of the counts but are still in the entries handed to the valuation.
   * Colours come from the deck itself, not from the played zones.
   */
  readonly getDeckStats = async (deck: DeckLike, options?: StatsOptions): Promise<DeckStats> => {
    const entries = getCombinedZones(deck, { zones: PLAYED_ZONES });
    return {
      colors: getDeckColors(deck).map(({ code }) => code),
      counts: getZoneCount(getNonTokenCards(entries)),
      stats: await this.valuation.getStats(entries, options),
    };
  };

  /** The price point at which decks are valued. */
  readonly getPriceStatsPoint$ = (): Observable<string | undefined> =>
    this.priceChoice$.pipe(
      map(({ range, point }) => getPriceStatsPointForRange(range, { point })),
      shareDistinct(),
    );

  /**
   * Differs from `getPriceStatsPoint$` for `average` alone, which is given back as it is instead
   * of being mapped to a point.
   */
  readonly getPriceStatsPointLabel$ = (): Observable<string | undefined> =>
    this.priceChoice$.pipe(
      map(({ range, point }) =>
        range === 'average' ? range : getPriceStatsPointForRange(range, { point }),
      ),
      shareDistinct(),
    );
}
