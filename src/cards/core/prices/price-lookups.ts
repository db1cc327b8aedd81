import type { Nil } from '#util';
import { type CardLike, type PriceResult, TIX } from '../records';
import { CombinedPriceProvider } from './combined-price-provider';
import { getHeldFinish, getPriceSummary, type PriceSummaryQuery } from './combined-prices';
import type { PriceProvider, PriceQuery } from './price-provider';

/** The user's choice of prices. */
export interface PriceConfig {
  provider: PriceProvider;
  preferredPoint: string;
}

/** `point` wins over `preferredPoint`. */
export interface PriceOptions extends PriceQuery, Partial<PriceConfig> {
  /** Lets the ticket price stand in for a missing one. */
  default?: boolean;
}

export interface PriceSummaryOptions extends PriceSummaryQuery, Partial<PriceConfig> {}

export type PriceFn = (card: CardLike | Nil, options?: PriceOptions) => PriceResult;
export type PriceSummaryFn = (card: CardLike | Nil, options?: PriceSummaryOptions) => PriceResult;

/** A card's price; 0 when it has none. A `config` takes the place of the one in the options. */
export function lookUpPrice(
  card: CardLike | Nil,
  options: PriceOptions = {},
  config: Partial<PriceConfig> = options,
): PriceResult {
  const provider = config.provider ?? CombinedPriceProvider.instance;
  const askedPoint = options.point || config.preferredPoint;
  const point = provider.resolvePoint(askedPoint);
  const variation =
    !options.variation || options.variation === 'default' ? getHeldFinish(card) : options.variation;

  let quote = provider.getQuote(card, { point, variation });
  if (!quote.price && (options.default || !askedPoint) && card?.games?.includes('mtgo')) {
    const tickets = CombinedPriceProvider.instance.getQuote(card, { point: TIX, variation });
    if (tickets.price) quote = tickets;
  }
  return { currency: quote.currency, point, price: quote.price ?? 0, variation };
}

/** A price over all printings of a card. Only the combined source has these. */
export function lookUpPriceSummary(
  card: CardLike | Nil,
  options: PriceSummaryOptions = {},
): PriceResult {
  const variation = getHeldFinish(card);
  const point = options.point || options.preferredPoint || null;
  if (!card) return { currency: 'USD', point, price: 0, variation };

  const range = options.range ?? 'average';
  let summary = getPriceSummary(card, { point, variation, range });
  if (!summary.price && card.games?.length === 1 && card.games[0] === 'mtgo') {
    summary = getPriceSummary(card, { point: TIX, variation, range });
  }
  return { ...summary, price: summary.price ?? 0 };
}
