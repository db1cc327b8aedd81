export class Debounce {
  static readonly TIMEOUT_TYPING_OFFLINE = 500;
  static readonly TIMEOUT_TYPING_ONLINE = 1000;

  /**
   * Runs `fn` once for each burst of calls less than `ms` apart: after its last call or, with
   * `leading`, at its first. Every call of the burst gets the outcome of that run.
   *
   * @param onSkip Hears of each call that does not run at once.
   */
  static fn<Args extends unknown[], Result>(
    fn: (...args: Args) => Result,
    ms: number,
    leading = false,
    onSkip?: (...args: Args) => void,
  ): (...args: Args) => Promise<Awaited<Result>> {
    let timer: ReturnType<typeof setTimeout> | undefined;
    let burst: Burst<Awaited<Result>> | undefined;

    return (...args) => {
      const runsNow = leading && !burst;
      const { outcome, settle } = (burst ??= startBurst());
      const run = () => settle((async (): Promise<Awaited<Result>> => await fn(...args))());
      clearTimeout(timer);
      timer = setTimeout(() => {
        burst = undefined;
        if (!leading) run();
      }, ms);
      if (runsNow) run();
      else onSkip?.(...args);
      return outcome;
    };
  }
}

interface Burst<T> {
  outcome: Promise<T>;
  settle: (run: Promise<T>) => void;
}

function startBurst<T>(): Burst<T> {
  let settle!: Burst<T>['settle'];
  const outcome = new Promise<T>((resolve) => (settle = resolve));
  return { outcome, settle };
}
