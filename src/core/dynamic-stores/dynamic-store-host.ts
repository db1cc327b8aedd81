import { DestroyRef, inject, Injector, Service } from '@angular/core';
import { StoreRegistry, type AnyStore } from '#platform';
import type { DynamicStoreOptions } from './dynamic-store-options';

/** The last states of reentrant and persistent stores, by name. A sign-out empties it. */
@Service()
class RememberedStates {
  readonly plain = new Map<string, object>();
  readonly entity = new Map<string, object>();

  constructor() {
    inject(StoreRegistry).reset$.subscribe((isSpared) => {
      for (const states of [this.plain, this.entity]) {
        for (const [name, state] of states) if (!isSpared(name, state)) states.delete(name);
      }
    });
  }
}

/** What a dynamic store needs from the page or service that makes it. */
export class DynamicStoreHost {
  readonly registry: StoreRegistry;
  readonly remembered: Map<string, object>;
  private readonly owner: DestroyRef;

  constructor(kind: 'plain' | 'entity', options: DynamicStoreOptions<unknown>) {
    const injector = options.injector ?? inject(Injector);
    this.registry = injector.get(StoreRegistry);
    this.remembered = injector.get(RememberedStates)[kind];
    this.owner = injector.get(DestroyRef);
  }

  /** Ends the store with its owner and, if asked to, remembers its states until it ends. */
  adopt(store: AnyStore & { destroy(): void }, remember: boolean): void {
    const release = this.owner.onDestroy(() => store.destroy());
    store
      .watch((state) => state)
      .subscribe({
        next: (state) => remember && this.remembered.set(store.name, state),
        complete: () => this.owner.destroyed || release(),
      });
  }
}
