/*
 * Breaks prices into prefix, number and suffix. Parsing cuts up a text that is already written,
 * while the builders pass their pieces through `toStructuredPrice`, which fills the gaps.
 */
import type { Nil } from '#util';
import { PRICE_NOT_AVAILABLE, TIX } from '../records';

/** A price in the pieces that are set in different type. */
export interface StructuredPrice {
  currency: string | null;
  detail?: unknown;
  /** Whether there is a price to show. */
  exists: boolean;
  prefix: string;
  price: number | string;
  suffix: string;
}

export const EMPTY_STRUCTURED_PRICE: Readonly<StructuredPrice> = {
  currency: null,
  detail: null,
  exists: false,
  prefix: '',
  price: PRICE_NOT_AVAILABLE,
  suffix: '',
};

/** Splits a written price around its number. */
export function parseFormattedPrice(formatted: string | Nil): StructuredPrice {
  const text = formatted?.trim() ?? '';
  // `10.00 kr` gives an empty prefix, `10.00` and ` kr`. A text without a digit doesn't match, and
  // the defaults make the whole of it the price.
  const [, prefix = '', price = text, suffix = ''] = /^(\D*)(\d[\d.,-]*)(\D*)/.exec(text) ?? [];
  return { currency: null, exists: text !== PRICE_NOT_AVAILABLE, prefix, price, suffix };
}

export function createStructuredPrice(
  price: number,
  options: { currency?: string | Nil; prefix?: string | Nil; suffix?: string | Nil } = {},
): StructuredPrice {
  // A price of 0 or `NaN` is kept as it is, but marked as not existing.
  return toStructuredPrice({
    currency: options.currency,
    exists: price > 0,
    prefix: options.prefix ?? '',
    price,
    suffix: options.suffix ?? '',
  });
}

export function tixStructuredPrice(price: number): StructuredPrice {
  return createStructuredPrice(price, { suffix: TIX });
}

export function toStructuredPrice(
  partial: Partial<StructuredPrice> | Nil,
  fallback?: number | string | Nil,
): StructuredPrice {
  // The spread comes first, so that a key present but undefined still gets its default; `detail`
  // passes through untouched.
  return {
    ...partial,
    currency: partial?.currency ?? null,
    exists: !!partial?.exists,
    prefix: partial?.prefix ?? '',
    price: partial?.price ?? fallback ?? '',
    suffix: partial?.suffix ?? '',
  };
}
