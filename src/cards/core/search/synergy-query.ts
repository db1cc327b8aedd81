/*
 * Turns synergy search options into a request query of trimmed strings and flags.
 */
import type { RequestQuery } from '#core';
import type { SynergySearchOptions } from './card-replies';

export function synergyQuery(options: SynergySearchOptions): RequestQuery {
  // Undefined and 0 both become an empty string.
  const trimmed = (value: string | number | undefined) => String(value || '').trim();
  return {
    orderBy: trimmed(options.orderBy),
    userId: trimmed(options.userId),
    page: trimmed(options.page),
    limit: trimmed(options.limit),
    populate: options.populate !== false || null,
    strict: options.strict !== false || null,
    cache: 'no',
  };
}
