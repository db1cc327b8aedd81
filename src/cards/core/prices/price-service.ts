/*
 * Turns the stored preferences into a pair of price source and point, and offers prices,
 * summaries, sort paths and currencies that follow it. Preferences pass through configOf into
 * priceConfig$, from which select derives the streams for single aspects; lookUpPrice and
 * lookUpPriceSummary do the pricing. The providers are registered in the constructor, after the
 * streams are set up, which works because the streams read the map only once they are subscribed
 * to. getPrice and getPriceSummary need no stream and don't consult the preferences.
 */
import { inject, Service } from '@angular/core';
import {
  defer,
  distinctUntilChanged,
  firstValueFrom,
  map,
  type Observable,
  of,
  shareReplay,
} from 'rxjs';
import { PreferencesService } from '#core';
import { type Nil, Objects, shareDistinct } from '#util';
import type { CardLike, PriceResult } from '../records';
import { CombinedPriceProvider } from './combined-price-provider';
import {
  lookUpPrice,
  lookUpPriceSummary,
  type PriceConfig,
  type PriceFn,
  type PriceOptions,
  type PriceSummaryFn,
  type PriceSummaryOptions,
} from './price-lookups';
import type { PriceProvider } from './price-provider';
import { DEFAULT_SORT_PROPERTIES } from './price-sort-properties';
import {
  CardhoarderPriceProvider,
  CardKingdomPriceProvider,
  CardmarketPriceProvider,
  TcgplayerPriceProvider,
} from './vendor-price-providers';

/**
 * Prices cards by the source and point that the user has chosen. Code that prices many cards takes
 * one function from `getPriceFn$` instead of opening a stream for each.
 */
@Service()
export class PriceService {
  static readonly DEFAULT_SORT_PROPERTIES = DEFAULT_SORT_PROPERTIES;

  private readonly providers = new Map<string, PriceProvider>();

  /**
   * Deferred, so that a subscriber gets the sources registered by then. It emits one list and
   * completes, so later additions don't reach an earlier subscriber.
   */
  readonly priceSources$ = defer(() =>
    of([...this.providers].map(([value, provider]) => ({ name: provider.getName(), value }))),
  );

  /** The price source and point. All other streams derive from it, so that the two always match. */
  readonly priceConfig$: Observable<PriceConfig> = inject(PreferencesService)
    .getPreferences()
    .pipe(
      map((preferences) => this.configOf(preferences)),
      distinctUntilChanged(
        (a, b) => a.provider === b.provider && a.preferredPoint === b.preferredPoint,
      ),
      shareReplay({ bufferSize: 1, refCount: false }),
    );

  /**
   * select reads priceConfig$ at once, so the fields that use it must stay below its initializer.
   */
  readonly priceProvider$ = this.select(({ provider }) => provider);
  readonly priceSource$ = this.select(({ provider }) => provider.getId());
  readonly pricePoints$ = this.select(({ provider }) => provider.getConfig().points);
  readonly pricePoint$ = this.select(({ preferredPoint }) => preferredPoint);
  /**
   * No card is involved, so this is the currency of the point. The combined source may fall back
   * on another currency for a card, so label an amount with the currency in its own result.
   */
  readonly pricePointCurrency$ = this.select(({ provider, preferredPoint }) =>
    provider.getCurrency({ point: preferredPoint }),
  );

  /**
   * Emits price functions. Each keeps the source and point of the moment it was made, ignoring its
   * options.
   */
  readonly getPriceFn$ = this.select<PriceFn>(
    (config) => (card, options) => lookUpPrice(card, options, config),
  );
  /**
   * lookUpPriceSummary takes no separate config, so the config is spread last to beat a
   * preferredPoint in the options. A point in the options still wins.
   */
  readonly getPriceSummaryFn$ = this.select<PriceSummaryFn>(
    (config) => (card, options) => lookUpPriceSummary(card, { ...options, ...config }),
  );
  readonly getPriceSortPropertiesFn$ = this.select(
    ({ provider, preferredPoint }) =>
      () =>
        provider.getSortProperties({ point: preferredPoint }),
  );

  /**
   * Uses what the options name, else the combined source and its default point. When no point is
   * asked for, a card that has no price but is on MTGO can get its ticket price.
   */
  readonly getPrice: PriceFn = (card, options) => lookUpPrice(card, options);
  readonly getPriceSummary: PriceSummaryFn = lookUpPriceSummary;

  constructor() {
    this.addProvider(CombinedPriceProvider.instance);
    this.addProvider(new CardhoarderPriceProvider());
    this.addProvider(new CardKingdomPriceProvider());
    this.addProvider(new CardmarketPriceProvider());
    this.addProvider(new TcgplayerPriceProvider());
  }

  addProvider(provider: PriceProvider): void {
    // A second provider with the same id replaces the first. A choice already worked out keeps its
    // provider until the preferences emit again.
    if (provider.getId()) this.providers.set(provider.getId(), provider);
  }

  getProvider(id: string | Nil): PriceProvider | undefined {
    return this.providers.get(id ?? '');
  }

  /** Follows the user's choice, as far as the options don't name a source or point of their own. */
  getPrice$(card: CardLike | Nil, options?: PriceOptions): Observable<PriceResult> {
    // The options are spread last and so win. If "low" is chosen and the options name CardHoarder,
    // which has no such point, lookUpPrice resolves it to "mid".
    return this.priceConfig$.pipe(map((config) => lookUpPrice(card, { ...config, ...options })));
  }

  getPriceSummary$(card: CardLike | Nil, options?: PriceSummaryOptions): Observable<PriceResult> {
    return this.priceConfig$.pipe(
      map((config) => lookUpPriceSummary(card, { ...config, ...options })),
    );
  }

  getPriceFn(): Promise<PriceFn> {
    return firstValueFrom(this.getPriceFn$);
  }

  getPriceSummaryFn(): Promise<PriceSummaryFn> {
    return firstValueFrom(this.getPriceSummaryFn$);
  }

  private configOf(preferences: unknown): PriceConfig {
    const source = Objects.get<string>(preferences, 'filters.prices.preferredSource');
    const point = Objects.get<string>(preferences, 'filters.prices.preferredPoint');
    const provider = this.getProvider(source) ?? CombinedPriceProvider.instance;
    // Resolving the point against the provider keeps the pair consistent: "buy" with TCGplayer
    // becomes "market".
    return { provider, preferredPoint: provider.resolvePoint(point) };
  }

  private select<T>(project: (config: PriceConfig) => T): Observable<T> {
    return this.priceConfig$.pipe(map(project), shareDistinct());
  }
}
