/*
 * Keeps each result in a map owned by the instance; without a `transform`, the parsed date itself
 * is the result.
 */
import { type DateLike, Dates } from './dates';

/** Turns dates into values, once for each distinct date. */
export class CachedDateTransform<T = Date | undefined> {
  private readonly results = new Map<string | undefined, T>();

  constructor(private readonly options: { transform?: (date: Date | undefined) => T } = {}) {}

  transform(value: DateLike | null | undefined): T {
    // A string is its own key and needs no parsing; nil and invalid dates share the key undefined.
    const key = typeof value === 'string' ? value : Dates.ensureDate(value)?.toISOString();
    const known = this.results.get(key);
    if (known) return known;
    const date = Dates.ensureDate(value);
    const result = this.options.transform ? this.options.transform(date) : (date as T);
    this.results.set(key, result);
    return result;
  }
}
