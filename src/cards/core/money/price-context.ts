import { computed, inject, Service } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { getOwn, type Nil } from '#util';
import {
  convertAmount,
  formatConverted,
  getCurrencySymbol,
  getShownCurrency,
} from '../currencies/amounts';
import { DEFAULT_CURRENCY } from '../currencies/currency-config';
import { CurrencyService } from '../currencies/currency-service';
import {
  CombinedPriceProvider,
  lookUpPrice,
  lookUpPriceSummary,
  type PriceConfig,
  type PriceOptions,
  PriceService,
  type PriceSummaryOptions,
} from '../prices';
import type { CardLike, PriceResult } from '../records';
import { parseFormattedPrice, type StructuredPrice } from './structured-price';

export interface ExchangeOptions {
  /** The currency of the amount; US dollars unless given. */
  from?: string | Nil;
  /** The user's currency unless given. */
  to?: string | Nil;
}

/**
 * Everything that a shown price depends on, as signals. Its operations read them, so an element
 * needs one `computed` and no stream to follow the source, the point, the currency and the rates:
 *
 *     computed(() => {
 *       const { price, currency } = this.prices.priceOf(this.card());
 *       return this.prices.structure(price, { from: currency });
 *     });
 */
@Service()
export class PriceContext {
  private readonly currencies = inject(CurrencyService);
  private readonly chosen = toSignal(inject(PriceService).priceConfig$);

  readonly config = computed<PriceConfig>(() => {
    const provider = CombinedPriceProvider.instance;
    return this.chosen() ?? { provider, preferredPoint: provider.getDefaultPoint() };
  });
  readonly provider = computed(() => this.config().provider);
  readonly source = computed(() => this.provider().getId());
  readonly point = computed(() => this.config().preferredPoint);
  /** The currency in which the source quotes the point: "USD", "EUR" or "TIX". */
  readonly pointCurrency = computed(() => this.provider().getCurrency({ point: this.point() }));

  /** The code of the currency in which the user reads prices. */
  readonly currency = toSignal(this.currencies.getCurrencyCode$(), {
    initialValue: DEFAULT_CURRENCY.code,
  });
  readonly symbol = computed(() => getCurrencySymbol(this.currency()));
  readonly rates = toSignal(this.currencies.getConfig$());

  /**
   * False until the stored price preferences and exchange rates are loaded; prices may change till
   * then.
   */
  readonly ready = computed(() => !!this.chosen() && !!this.rates());

  /** The card's price by the user's source and point, unless the options name their own. */
  priceOf(card: CardLike | Nil, options?: PriceOptions): PriceResult {
    return lookUpPrice(card, { ...this.config(), ...options });
  }

  summaryOf(card: CardLike | Nil, options?: PriceSummaryOptions): PriceResult {
    return lookUpPriceSummary(card, { ...this.config(), ...options });
  }

  hasRate(code: string | Nil): boolean {
    return !!code && !!getOwn(this.rates()?.rates, code);
  }

  convert(amount: number | string | Nil, { from, to }: ExchangeOptions = {}): number {
    const options = { sourceCurrency: from, config: this.rates() };
    return convertAmount(amount, to || this.currency(), options);
  }

  /** The converted amount with its symbol. One that can't be converted keeps its own. */
  format(amount: number, { from, to }: ExchangeOptions = {}): string {
    const options = { sourceCurrency: from, config: this.rates() };
    return formatConverted(to || this.currency(), amount, options);
  }

  /** `format`, split around the number and with the code of its currency. */
  structure(amount: number, options: ExchangeOptions = {}): StructuredPrice {
    const exchange = { sourceCurrency: options.from, config: this.rates() };
    const currency = getShownCurrency(options.to || this.currency(), exchange);
    return { ...parseFormattedPrice(this.format(amount, options)), currency };
  }
}
