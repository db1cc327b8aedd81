/*
 * Runs the timing helpers on a fake clock that starts at 0, which makes each expected time an
 * exact number of milliseconds. `runsOf` plays a list of call times against a limited function and
 * logs its runs, so that debounce and throttle share one table. The promise-based helpers are
 * driven by advancing the timers and then awaiting the outcome.
 */
import { AsyncCache } from './async-cache';
import { Debounce } from './debounce';
import { TaskSet } from './task-set';
import { InterruptedError, Threads } from './threads';
import { Throttle } from './throttle';
import { Timer } from './timer';

// The fake clock also replaces `Date`, which `Timer`, `Throttle` and `AsyncCache` read alongside
// their timers.
beforeEach(() => vi.useFakeTimers({ now: 0 }));
afterEach(() => vi.useRealTimers());

type Limiter = (fn: (calledAt: number) => void) => (calledAt: number) => unknown;

/** Calls a limited function at the times, and gives each run as "call@run". */
function runsOf(limit: Limiter, times: number[]): string[] {
  const runs: string[] = [];
  const limited = limit((calledAt) => runs.push(`${calledAt}@${Date.now()}`));
  for (const time of times) {
    // Timers due up to this moment fire before the call is made, as they would in real time.
    vi.advanceTimersByTime(time - Date.now());
    limited(time);
  }
  vi.runAllTimers();
  return runs;
}

describe('Timer', () => {
  it('can be cancelled until it is due', async () => {
    const [callback, onCancel] = [vi.fn(), vi.fn()];
    const stopped = Timer.fn(callback, 1000, { onCancel });
    const due = Timer.fn(() => 'ran');
    // With a delay of 0 the call is due at once, so `cancel` reports false and the callback still
    // runs.
    expect(due.cancel()).toBe(false);
    vi.advanceTimersByTime(200);
    expect([stopped.cancel(), stopped.cancel()]).toEqual([true, true]);
    vi.runAllTimers();
    expect(await due).toBe('ran');
    expect(callback).not.toHaveBeenCalled();
    expect(onCancel).toHaveBeenCalledOnce();
  });

  it('fails with what its callback throws', async () => {
    const timer = Timer.fn(() => JSON.parse('{'));
    vi.runAllTimers();
    await expect(timer).rejects.toThrow(SyntaxError);
  });
});

describe('Threads', () => {
  it('stops an interrupted task at its next step, and no task that takes none', async () => {
    const tasks = new TaskSet();
    let steps = 0;
    const endless = tasks.add(
      Threads.exec(async (context) => {
        for (;;) {
          // The task interrupts itself in step 3, and the `yield` that follows rejects and ends
          // the loop, so `steps` stays at 3.
          if (++steps === 3) tasks.interrupt();
          await context.yield();
        }
      }),
    );
    const short = Threads.exec(() => 'done');
    short.interrupt();
    // `exec` gives way before it calls the task, so nothing has run yet.
    expect(steps).toBe(0);
    await vi.runAllTimersAsync();
    // The handler that `TaskSet.add` attached keeps this rejection from counting as unhandled
    // while the timers run.
    await expect(endless).rejects.toThrow(InterruptedError);
    expect([steps, await short]).toEqual([3, 'done']);
  });
});

describe('Debounce and Throttle', () => {
  // In the plain throttle the call at 100 sets a timer for the remaining 400 ms. The call at 200
  // only replaces the arguments, hence `200@500`. In the leading debounce the calls at 50 and 120
  // extend the burst to 220, so the one at 300 starts anew.
  it.each<[string, Limiter, number[], string[]]>([
    ['debounce', (fn) => Debounce.fn(fn, 100), [0, 50, 120], ['120@220']],
    ['leading debounce', (fn) => Debounce.fn(fn, 100, true), [0, 50, 120, 300], ['0@0', '300@300']],
    ['throttle', (fn) => Throttle.fn(fn, 500), [0, 100, 200], ['0@0', '200@500']],
    ['idle throttle', (fn) => Throttle.fn(fn, 500), [0, 600], ['0@0', '600@600']],
    ['leading throttle', (fn) => Throttle.fn(fn, 500, { trailing: false }), [0, 100], ['0@0']],
    [
      'trailing throttle',
      (fn) => Throttle.fn(fn, 500, { leading: false }),
      [0, 100, 2000],
      ['100@500', '2000@2500'],
    ],
  ])('times the runs of a %s', (_, limit, times, runs) => {
    expect(runsOf(limit, times)).toEqual(runs);
  });

  // Both calls share one outcome: the last value normally, the first with `leading`. There the
  // first call runs at once, so only the second is reported as skipped.
  it.each([
    [false, [2, 2], [[1], [2]]],
    [true, [1, 1], [[2]]],
  ])('settles every call of a burst (leading: %s)', async (leading, results, skipped) => {
    const onSkip = vi.fn();
    const debounced = Debounce.fn(async (value: number) => value, 100, leading, onSkip);
    const calls = Promise.all([debounced(1), debounced(2)]);
    vi.runAllTimers();
    expect(await calls).toEqual(results);
    expect(onSkip.mock.calls).toEqual(skipped);
  });

  it('does not hold a throttled call back when the clock was put back', () => {
    const throttled = Throttle.fn((value: number) => value, 500);
    expect([throttled(1), throttled(2)]).toEqual([1, 1]);
    vi.setSystemTime(-10_000);
    // The window seems to have 10,500 ms left, more than its full 500, so the call runs at once
    // and clears the timer left by the second call.
    expect(throttled(3)).toBe(3);
    expect(vi.getTimerCount()).toBe(0);
  });
});

describe('AsyncCache', () => {
  it('gives a stale answer while it fetches the next, and survives a failed refresh', async () => {
    const ask = vi.fn<() => Promise<string>>();
    ask.mockResolvedValueOnce('a').mockRejectedValueOnce(new Error()).mockResolvedValue('b');
    const cached = AsyncCache.fn(ask, 500);
    expect([await cached(), await cached()]).toEqual(['a', 'a']);
    expect(ask).toHaveBeenCalledOnce();
    vi.advanceTimersByTime(500);
    // An age of exactly 500 is already stale. The first call starts the refresh that fails and
    // leaves the old answer in place, so the second call asks again and fetches `b`.
    expect([await cached(), await cached()]).toEqual(['a', 'a']);
    await vi.runAllTimersAsync();
    expect(await cached()).toBe('b');
  });

  it('never trusts a falsy answer, and waits for the next when told to', async () => {
    let count = 0;
    const cached = AsyncCache.fn(async () => count++, 500, { awaitOnInvalidate: true });
    // The 0 is stored but falsy, so the second call asks again, and its 1 then serves the third.
    expect([await cached(), await cached(), await cached()]).toEqual([0, 1, 1]);
  });
});
