import {
  asyncScheduler,
  combineLatest,
  concatAll,
  EMPTY,
  identity,
  interval,
  map,
  type Observable,
  observeOn,
  scan,
  type SchedulerLike,
  startWith,
  switchMap,
  take,
} from 'rxjs';
import { equal } from '../objects';
import { shareDistinct } from './share-distinct';

/** Whether the latest value of every stream is exactly true. */
export function allTrue(...streams: Observable<unknown>[]): Observable<boolean> {
  return combineLatest(streams).pipe(map((values) => values.every((value) => value === true)));
}

export function notAllTrue(...streams: Observable<unknown>[]): Observable<boolean> {
  return allTrue(...streams).pipe(map((all) => !all));
}

/** Listens to the source only while all conditions are true, afresh each time they say so. */
export function whenAllTrue<T>(
  source: Observable<T>,
  ...conditions: Observable<unknown>[]
): Observable<T> {
  return allTrue(...conditions).pipe(switchMap((all) => (all ? source : EMPTY)));
}

/** The first truthy one of the streams' latest values, or false. */
export function firstTruthy<Values extends unknown[]>(
  ...streams: { [Index in keyof Values]: Observable<Values[Index]> }
): Observable<NonNullable<Values[number]> | false> {
  const latest = combineLatest(streams as Observable<Values[number]>[]);
  return latest.pipe(map((values) => values.find(Boolean) ?? false));
}

/** The values that the items of a list have in one field: each once, sorted by their texts. */
export function distinctPropertyList<Item, Key extends keyof Item>(
  source: Observable<readonly Item[]>,
  { property }: { property: Key },
): Observable<Item[Key][]> {
  return source.pipe(
    map((items) => {
      const byText = new Map<string, Item[Key]>();
      for (const { [property]: value } of items) {
        if (!byText.has(String(value))) byText.set(String(value), value);
      }
      return [...byText.values()].sort();
    }),
    shareDistinct(equal),
  );
}

/** A list that grows by one item of the source's lists every `ms`, for gradual display. */
export function accumulate<Item>(
  source: Observable<readonly Item[]>,
  ms = 0,
  { leading, scheduler = asyncScheduler }: { leading?: boolean; scheduler?: SchedulerLike } = {},
): Observable<Item[]> {
  const grow = scan((list: Item[], item: Item) => [...list, item], []);
  if (ms <= 0) return source.pipe(concatAll(), grow);
  return source.pipe(
    switchMap((items) =>
      interval(ms, scheduler).pipe(
        take(items.length),
        map((index) => items[index] as Item),
      ),
    ),
    grow,
    leading ? startWith<Item[]>([]) : identity,
    observeOn(scheduler),
  );
}

export const BooleanStreams = {
  accumulate,
  allTrue,
  distinctPropertyList,
  firstTruthy,
  notAllTrue,
  whenAllTrue,
};
