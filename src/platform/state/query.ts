import type { Observable } from 'rxjs';
import type { Store } from './store';

/** The reading side of a store. Its streams start with the current value and skip repeats. */
export class Query<S extends object> {
  constructor(private readonly source: Pick<Store<S>, 'getValue' | 'watch'>) {}

  getValue(): S {
    return this.source.getValue();
  }

  select(): Observable<S>;
  select<K extends keyof S>(key: K): Observable<S[K]>;
  select<R>(project: (state: S) => R): Observable<R>;
  select(part?: keyof S | ((state: S) => unknown)): Observable<unknown> {
    if (typeof part === 'function') return this.source.watch(part);
    return this.source.watch((state) => (part === undefined ? state : state[part]));
  }
}
