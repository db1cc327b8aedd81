import { computed, type Signal } from '@angular/core';
import { DynamicStore } from '#core';

/**
 * The values of a form, kept in memory for the next visit to its page until `drop` is called or the
 * user signs out. Needs an injection context.
 */
export class FormKeeper<Values extends object> {
  readonly values: Signal<Values>;
  private readonly store: DynamicStore<{ entered: Partial<Values> }>;

  constructor(name: string, defaults: Values) {
    this.store = DynamicStore.createStore({ name, reentrant: true, initialState: { entered: {} } });
    const entered = this.store.query.signal('entered');
    this.values = computed(() => ({ ...defaults, ...entered() }));
  }

  update(fields: Partial<Values>): void {
    this.store.update(({ entered }) => ({ entered: { ...entered, ...fields } }));
  }

  drop(): void {
    this.store.update({ entered: {} });
  }
}
