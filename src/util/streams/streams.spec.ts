/*
 * Subscribes to each helper over a small source and compares what comes out with literal values.
 * Sources made with `of` or `from` emit on subscription, so `record` holds the whole result when
 * it returns; subjects are fed afterwards. The cases about time run on a fake clock that they
 * advance by hand.
 */
import { BehaviorSubject, from, map, type Observable, of, Subject } from 'rxjs';
import { allowedOrDefault } from './allowed-or-default';
import {
  accumulate,
  allTrue,
  distinctPropertyList,
  firstTruthy,
  whenAllTrue,
} from './boolean-streams';
import { distinctEqual, distinctListBy, distinctProps } from './distinct';
import { failWhenSilent } from './fail-when-silent';
import { pausable } from './pausable';
import { shareDistinct } from './share-distinct';
import { SubscriptionBag } from './subscription-bag';
import { switchToFallback } from './switch-to-fallback';

// Two cases install the fake clock, and a failed expectation would otherwise leave it to the next
// case.
afterEach(() => vi.useRealTimers());

/**
 * The list is live: the subscription stays open, so values that a subject emits after the call
 * still turn up in the array that the caller already holds.
 */
function record<T>(stream: Observable<T>): T[] {
  const values: T[] = [];
  stream.subscribe((value) => values.push(value));
  return values;
}

describe('shared streams', () => {
  it('drops repeats, replays to late listeners and lets go with the last', () => {
    const source = new Subject<number>();
    const shared = source.pipe(shareDistinct());
    const seen: number[] = [];
    // The managed subscription keeps the source connected while the first 1 goes by, so the `sink`
    // listener gets it by replay; the second 1 is dropped as a repeat.
    const bag = new SubscriptionBag().manage(shared, null);
    source.next(1);
    bag.sink = shared.subscribe((value) => seen.push(value));
    [1, 2].forEach((value) => source.next(value));
    bag.unsubscribe();
    expect(seen).toEqual([1, 2]);
    expect(source.observed).toBe(false);
    // The replayed value went with the last listener, so a new one starts empty.
    expect(record(shared)).toEqual([]);
  });

  it('keeps a setting within its allowed values', () => {
    const sizes = of('medium', 'small', null, 'large');
    const options = { allowed: ['small', 'large'], default: 'small' };
    expect(record(sizes.pipe(allowedOrDefault(options)))).toEqual(['small', 'large']);
    const doubled = allowedOrDefault({ default: 5, pipe: map((value: number) => value * 2) });
    expect(record(of(0, undefined).pipe(doubled))).toEqual([0, 10]);
  });

  it('lists the values of a field once, whatever their order', () => {
    const lists = from(['bab', 'ab', 'c'].map((codes) => [...codes].map((c) => ({ c }))));
    expect(record(distinctPropertyList(lists, { property: 'c' }))).toEqual([['a', 'b'], ['c']]);
  });
});

describe('dropping repeats', () => {
  it('notices two values that change places', () => {
    const records = [{ a: 1, b: 2, c: 0 }, { a: 1, b: 2, c: 9 }, { a: 2, b: 1, c: 9 }, null];
    const [first, , swapped] = records;
    expect(record(from(records).pipe(distinctProps('a', 'b')))).toEqual([first, swapped, null]);
    expect(record(of({ a: 1, b: 2 }, { b: 2, a: 1 }).pipe(distinctProps()))).toHaveLength(1);
  });

  it('keeps the values of one item apart, and minds the order only when told', () => {
    const [x, y] = [
      { a: 1, b: 12 },
      { a: 11, b: 2 },
    ];
    // Run together, 1 and 12 would read the same as 11 and 2, so the comparison must keep the two
    // fields apart.
    expect(record(of([x], [y]).pipe(distinctListBy(['a', 'b'])))).toHaveLength(2);
    expect(record(of([x, y], [y, x], [], null).pipe(distinctListBy('a')))).toEqual([[x, y], []]);
    expect(record(of([x, y], [y, x]).pipe(distinctListBy('a', { order: true })))).toHaveLength(2);
    expect(record(of([x], [{ ...x }], [y]).pipe(distinctEqual()))).toEqual([[x], [y]]);
  });
});

describe('switching', () => {
  it('combines flags', () => {
    expect(record(allTrue(of(true), of(1, true)))).toEqual([false, true]);
    // The third stream emits twice after "x" has arrived, and each time "x" is passed on, repeated
    // or not.
    expect(record(firstTruthy(of(0), of('', 'x'), of(null, true)))).toEqual(['x', 'x']);
    expect(record(firstTruthy(of(0), of(null)))).toEqual([false]);
  });

  it('listens to a source only while its conditions hold', () => {
    const [source, condition] = [new BehaviorSubject(1), new BehaviorSubject(true)];
    const values = record(whenAllTrue(source, condition));
    condition.next(false);
    [2, 3].forEach((value) => source.next(value));
    condition.next(true);
    // 2 went by while the condition was false; 3 is the current value that the `BehaviorSubject`
    // hands out on resubscribing.
    expect(values).toEqual([1, 3]);
  });

  it('pauses, subscribes afresh at each resume, and ends with its source', () => {
    const source = new BehaviorSubject(1);
    const stream = pausable(source);
    const values = record(stream);
    const listener = stream.subscribe();
    stream.pause();
    [2, 3].forEach((value) => source.next(value));
    stream.resume().resume();
    source.complete();
    // Each of the two resumes subscribes again and gets the current 3, hence the second 3.
    expect(values).toEqual([1, 3, 3]);
    expect(listener.closed).toBe(true);
  });

  it('falls back while there is no stream', () => {
    expect(record(switchToFallback(undefined))).toEqual([null]);
    expect(record(switchToFallback(of(of(1), null), of('none')))).toEqual([1, 'none']);
  });

  it('fails a stream that is silent for too many seconds in a row', () => {
    vi.useFakeTimers();
    const source = new Subject<number>();
    const [next, error] = [vi.fn(), vi.fn()];
    source.pipe(failWhenSilent(3)).subscribe({ next, error });
    vi.advanceTimersByTime(2900);
    source.next(1);
    vi.advanceTimersByTime(2000);
    expect([next.mock.calls, error.mock.calls]).toEqual([[[1]], []]);
    // The value at 2900 ms restarts the count, and the failure comes at 5000 ms, which fits
    // silence counted at the whole seconds 3000, 4000 and 5000.
    vi.advanceTimersByTime(100);
    expect(error).toHaveBeenCalledOnce();
    expect(source.observed).toBe(false);
  });

  it('reveals a list item by item, and drops the rest when a new one comes', () => {
    vi.useFakeTimers();
    const lists = new BehaviorSubject([1, 2, 3]);
    const shown = record(accumulate(lists, 100, { leading: true }));
    vi.advanceTimersByTime(250);
    lists.next([9]);
    vi.runAllTimers();
    // With items 100 ms apart, 3 was due at 300 ms, but the list that came at 250 ms replaced it,
    // and 9 joined the items already shown.
    expect(shown).toEqual([[], [1], [1, 2], [1, 2, 9]]);
    expect(record(accumulate(of([1, 2])))).toEqual([[1], [1, 2]]);
  });
});
