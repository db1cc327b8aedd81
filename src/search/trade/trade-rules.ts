import {
  type Card,
  type CardRef,
  convertAmount,
  type Finish,
  lookUpPrice,
  type ValuationTerms,
} from '#cards/core';
import type { BinderEntry } from '#collection/core';
import { type Nil, Numbers } from '#util';
import type { Trade, TradeSide } from './trade';

/** The card's image takes up the start of a row, so its sides meet to the right of its centre. */
const DIVIDER_OFFSET = 70;

export type TradedCard = CardRef & Partial<BinderEntry> & { finish?: Finish };

export function isUserTrade(trade: Trade & { sourceId?: string }, userId: string | Nil): boolean {
  return !!userId && trade.sourceId === userId;
}

/** What a trade keeps of a card. A `finish` on the card moves into the details. */
export function reduce({ id, oracle_id, quantity, details, finish }: TradedCard) {
  return { id, oracle_id, quantity, details: { ...details, ...(finish && { finish }) } };
}

export const TradeAnalyzer = { isUserTrade, reduce } as const;

/** The side that a tap on a search result means. */
export function sideOfTap(row: Pick<DOMRect, 'left' | 'width'>, x: number): TradeSide {
  return x <= row.left + DIVIDER_OFFSET + row.width / 2 ? 0 : 1;
}

type PricedEntry = Card & BinderEntry;

/** The value of one side in US dollars. A custom price takes the place of the card's own. */
export function getTradeValue(
  entries: readonly PricedEntry[],
  { config, rates }: ValuationTerms,
): number {
  return entries.reduce((total, entry) => {
    const { price, currency } = priceOf(entry, config);
    const unit = convertAmount(price ?? 0, 'USD', { sourceCurrency: currency, config: rates });
    const value = Numbers.ensureInteger(entry.quantity) * unit;
    return total + value + (value * (entry.details?.percentAdjust ?? 0)) / 100;
  }, 0);
}

/** How many cards of one side add nothing to its value, because they have no price. */
export function countUnpriced(
  entries: readonly PricedEntry[],
  { config }: Pick<ValuationTerms, 'config'>,
): number {
  return entries
    .filter((entry) => !priceOf(entry, config).price)
    .reduce((total, { quantity }) => total + Numbers.ensureInteger(quantity), 0);
}

function priceOf(entry: PricedEntry, config: ValuationTerms['config']) {
  const { customPrice, finish } = entry.details ?? {};
  return customPrice
    ? { price: customPrice, currency: 'USD' }
    : lookUpPrice(entry, { ...config, variation: finish });
}
