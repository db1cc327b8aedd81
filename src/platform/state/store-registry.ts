import { Service } from '@angular/core';
import { Subject, type Observable } from 'rxjs';
import { transaction } from './transaction';

/** A store as seen by those who deal with all stores alike. */
export interface AnyStore {
  readonly name: string;
  readonly initialState: object;
  readonly shared: readonly string[];
  readonly loaded$: Observable<boolean>;
  getValue(): object;
  sharesEntity(entity: object): boolean;
  watch<R>(select: (state: object) => R): Observable<R>;
  isLoaded(): boolean;
  setLoaded(loaded: boolean): void;
  restore(saved: object): void;
  reset(): void;
}

/** Whether a reset leaves the store of this name, which is in this state, as it is. */
export type IsSpared = (name: string, state: object) => boolean;

/** Knows every living store. */
@Service()
export class StoreRegistry {
  private readonly stores = new Set<AnyStore>();
  private readonly created = new Subject<AnyStore>();
  private readonly destroyed = new Subject<AnyStore>();
  private readonly wasReset = new Subject<IsSpared>();

  readonly created$ = this.created.asObservable();
  readonly destroyed$ = this.destroyed.asObservable();
  /** Tells those who remember states of stores that no longer live to forget them, but for these. */
  readonly reset$ = this.wasReset.asObservable();

  all(): AnyStore[] {
    return [...this.stores];
  }

  add(store: AnyStore): void {
    this.stores.add(store);
    this.created.next(store);
  }

  delete(store: AnyStore): void {
    if (this.stores.delete(store)) this.destroyed.next(store);
  }

  /** Puts every store back to its initial state, as one change, but for the spared ones. */
  resetAll(isSpared: IsSpared = () => false): void {
    transaction(() => {
      this.wasReset.next(isSpared);
      for (const store of this.all()) {
        if (!isSpared(store.name, store.getValue())) store.reset();
      }
    });
  }
}
