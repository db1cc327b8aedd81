import { Time } from './time';

export interface AsyncCacheOptions<Args extends unknown[]> {
  /** Waits for the fresh answer instead of giving the stale one. */
  awaitOnInvalidate?: boolean;
  /** Hears of each refresh in the background. */
  invalidating?: (...args: Args) => void;
  /** Asks once, without arguments, right away. */
  eagerCache?: boolean;
}

export class AsyncCache {
  /**
   * Remembers one truthy answer of `fn` for `ms`, whatever the arguments. A stale or falsy answer
   * is given once more while the next is fetched.
   */
  static fn<Args extends unknown[], Value>(
    fn: (...args: Args) => Promise<Value>,
    ms: number,
    { awaitOnInvalidate, invalidating, eagerCache }: AsyncCacheOptions<Args> = {},
  ): (...args: Args) => Promise<Value> {
    let slot: { value: Value; time: number } | undefined;

    const refresh = async (args: Args) => {
      const value = await fn(...args);
      slot = { value, time: Date.now() };
      return value;
    };
    const refreshQuietly = (args: Args) => void refresh(args).catch(() => undefined);

    if (eagerCache) refreshQuietly([] as unknown[] as Args);

    return async (...args) => {
      if (slot?.value && Time.ageOf(slot.time) < ms) return slot.value;
      if (!slot || awaitOnInvalidate) return refresh(args);
      invalidating?.(...args);
      refreshQuietly(args);
      return slot.value;
    };
  }
}
