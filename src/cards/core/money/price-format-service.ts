/*
 * Writes a price as text in three pieces, prefix, number and suffix, which `formatPrice` joins.
 * Each piece asks `isPrice` for itself, so a missing price comes out as the bare placeholder,
 * without `$` or ticket mark. Nothing is converted here.
 */
import { Service } from '@angular/core';
import { type Nil, Numbers } from '#util';
import { PRICE_NOT_AVAILABLE, TIX } from '../records';
import {
  createStructuredPrice,
  parseFormattedPrice,
  tixStructuredPrice,
  toStructuredPrice,
} from './structured-price';

export interface PriceFormatOptions {
  currency?: string | Nil;
}

/** Writes dollars and tickets as they are. For the user's currency see `PriceContext`. */
@Service()
export class PriceFormatService {
  readonly parseFormatted = parseFormattedPrice;
  readonly createStructured = createStructuredPrice;
  readonly tixStructured = tixStructuredPrice;
  readonly toStructured = toStructuredPrice;

  formatPrice(price: number | Nil, options?: PriceFormatOptions): string {
    const prefix = this.getPricePrefix(price, options);
    return prefix + this.getPriceString(price) + this.getPriceSuffix(price, options);
  }

  formatTix(price: number | Nil): string {
    return this.formatPrice(price, { currency: TIX });
  }

  getPricePrefix(price: number | Nil, options?: PriceFormatOptions): string {
    return isPrice(price) && options?.currency !== TIX ? '$' : '';
  }

  getPriceString(price: number | Nil): string {
    return isPrice(price) ? price.toFixed(2) : PRICE_NOT_AVAILABLE;
  }

  getPriceSuffix(price: number | Nil, options?: PriceFormatOptions): string {
    return isPrice(price) && options?.currency === TIX ? TIX : '';
  }
}

/**
 * Zero and negative numbers count as missing. As a type guard, this also lets `getPriceString`
 * call `toFixed` without a null check of its own.
 */
function isPrice(price: number | Nil): price is number {
  return Numbers.isNumeric(price) && price > 0;
}
