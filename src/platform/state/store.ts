import { inject } from '@angular/core';
import { BehaviorSubject, distinctUntilChanged, Observable } from 'rxjs';
import { applyPatch, type Patch } from './patch';
import { StoreRegistry, type AnyStore } from './store-registry';
import { reportChange, type Participant } from './transaction';

export interface StoreOptions {
  name: string;
  /** Needed only where a store is made outside an injection context. */
  registry?: StoreRegistry;
  /**
   * The fields that hold the user's own work, as opposed to how a page shows it. Other tabs take them
   * over, or one that went on with an old copy would write it back.
   */
  shared?: readonly string[];
}

interface Watcher<S> {
  /** The revision at which it began; announcements of older ones may still be waiting. */
  since: number;
  see(state: S): void;
  end(): void;
}

/** Holds one state, which is replaced and never changed in place. Read it through a `Query`. */
export class Store<
  S extends object,
  Options extends StoreOptions = StoreOptions,
> implements AnyStore {
  readonly name: string;
  readonly shared: readonly string[];
  protected readonly registry: StoreRegistry;

  private state: S;
  private revision = 0;
  private destroyed = false;
  private readonly watchers = new Set<Watcher<S>>();
  private readonly loaded = new BehaviorSubject(false);

  /** Whether the store has been filled from its source, in this run or an earlier one. */
  readonly loaded$ = this.loaded.pipe(distinctUntilChanged());

  private readonly participant: Participant = {
    announcement: () => {
      const { state, revision } = this;
      return () => {
        for (const watcher of this.watchers) if (watcher.since < revision) watcher.see(state);
      };
    },
  };

  constructor(
    readonly initialState: S,
    protected readonly options: Options,
  ) {
    this.name = options.name;
    this.shared = options.shared ?? [];
    this.state = initialState;
    this.registry = options.registry ?? inject(StoreRegistry);
    // A saved state is restored in this call, before the fields of any subclass exist.
    this.registry.add(this);
  }

  getValue(): S {
    return this.state;
  }

  /** Whether other tabs take over an entity that takes no part in sync. */
  sharesEntity(_entity: object): boolean {
    return false;
  }

  /** Writes fields over the state. Nothing is emitted when none of them changes. */
  update(patch: Patch<S>): void {
    this.setState(applyPatch(this.state, patch));
  }

  /** Replaces the whole state. */
  setState(state: S): void {
    const previous = this.state;
    if (state === previous) return;
    this.advance(state);
    reportChange(this.participant, () => this.advance(previous));
  }

  /** The selected value, at once and whenever it is another one by identity. */
  watch<R>(select: (state: S) => R): Observable<R> {
    return new Observable<R>((subscriber) => {
      let last = select(this.state);
      const watcher: Watcher<S> = {
        since: this.revision,
        see: (state) => {
          try {
            const value = select(state);
            if (!Object.is(value, last)) subscriber.next((last = value));
          } catch (error) {
            subscriber.error(error);
          }
        },
        end: () => subscriber.complete(),
      };
      subscriber.next(last);
      // It joins only now, so that an update made from inside its first call does not call it
      // again before that call has returned.
      while (watcher.since !== this.revision && !subscriber.closed) {
        watcher.since = this.revision;
        watcher.see(this.state);
      }
      if (this.destroyed) subscriber.complete();
      else this.watchers.add(watcher);
      return () => this.watchers.delete(watcher);
    });
  }

  isLoaded(): boolean {
    return this.loaded.value;
  }

  setLoaded(loaded: boolean): void {
    this.loaded.next(loaded);
  }

  /** Lays a saved state over the current one; fields that it lacks keep their values. */
  restore(saved: Partial<S>): void {
    this.setState(applyPatch(this.state, saved));
  }

  reset(): void {
    this.setState(this.initialState);
    this.setLoaded(false);
  }

  /** Completes the store's streams and takes it out of the registry. */
  destroy(): void {
    this.destroyed = true;
    this.registry.delete(this);
    for (const watcher of this.watchers) watcher.end();
    this.loaded.complete();
  }

  private advance(state: S): void {
    this.state = state;
    this.revision++;
  }
}
