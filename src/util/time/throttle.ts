import { Debounce } from './debounce';

export interface ThrottleOptions {
  /** False makes the first call of a burst wait for the end of its window. */
  leading?: boolean;
  /** False drops the calls inside a window, where the last would run at its end. */
  trailing?: boolean;
}

export class Throttle {
  static readonly TIMEOUT_TYPING_OFFLINE = Debounce.TIMEOUT_TYPING_OFFLINE;
  static readonly TIMEOUT_TYPING_ONLINE = Debounce.TIMEOUT_TYPING_ONLINE;

  /** Runs `fn` at most once in `ms`. Each call returns the result of the latest run. */
  static fn<Args extends unknown[], Result>(
    fn: (...args: Args) => Result,
    ms: number,
    { leading = true, trailing = true }: ThrottleOptions = {},
  ): (...args: Args) => Result | undefined {
    let windowStart: number | undefined;
    let timer: ReturnType<typeof setTimeout> | undefined;
    let latestArgs: Args;
    let result: Result | undefined;

    const run = (nextWindowStart: number | undefined) => {
      clearTimeout(timer);
      timer = undefined;
      windowStart = nextWindowStart;
      result = fn(...latestArgs);
    };

    return (...args) => {
      const now = Date.now();
      if (!leading) windowStart ??= now;
      const remaining = windowStart === undefined ? 0 : windowStart + ms - now;
      latestArgs = args;
      // More than a whole window remains when the clock was put back.
      if (remaining <= 0 || remaining > ms) run(now);
      else if (trailing)
        timer ??= setTimeout(() => run(leading ? Date.now() : undefined), remaining);
      return result;
    };
  }
}
