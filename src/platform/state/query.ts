import type { Signal } from '@angular/core';
import type { Observable } from 'rxjs';
import { signalOf } from './signal-of';
import type { Store } from './store';

type Part<S> = keyof S | ((state: S) => unknown);

/** The reading side of a store. Its streams start with the current value and skip repeats. */
export class Query<S extends object> {
  constructor(private readonly source: Pick<Store<S>, 'getValue' | 'watch'>) {}

  getValue(): S {
    return this.source.getValue();
  }

  select(): Observable<S>;
  select<K extends keyof S>(key: K): Observable<S[K]>;
  select<R>(project: (state: S) => R): Observable<R>;
  select(part?: Part<S>): Observable<unknown> {
    return this.watch(part);
  }

  /** Like `select`, for templates. Call it in an injection context. */
  signal(): Signal<S>;
  signal<K extends keyof S>(key: K): Signal<S[K]>;
  signal<R>(project: (state: S) => R): Signal<R>;
  signal(part?: Part<S>): Signal<unknown> {
    return signalOf(this.watch(part));
  }

  private watch(part?: Part<S>): Observable<unknown> {
    if (typeof part === 'function') return this.source.watch(part);
    return this.source.watch((state) => (part === undefined ? state : state[part]));
  }
}
