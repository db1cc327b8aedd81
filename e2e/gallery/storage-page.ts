/*
 * Adds decks to a persistent store by name and prints their sorted ids once storage is ready.
 */
import { Component, inject, signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { DynamicEntityStore, StorageService } from '#core';

@Component({
  selector: 'app-storage-page',
  template: `
    @if (ready()) {
      <input #name aria-label="New deck" (keydown.enter)="decks.add({ id: name.value })" />
      <output>{{ ids().toSorted().join() }}</output>
    }
  `,
})
export default class StoragePage {
  protected readonly decks = DynamicEntityStore.createStore({ name: 'decks', persistent: true });
  /**
   * With requireSync the signal has no undefined state, but toSignal throws if the query does not
   * emit at once on subscription.
   */
  protected readonly ids = toSignal(this.decks.query.select('ids'), { requireSync: true });
  protected readonly ready = signal(false);

  /**
   * Keeps the input out of the page until storage is ready, so no deck can be entered before then.
   */
  constructor() {
    void inject(StorageService)
      .ready()
      .then(() => this.ready.set(true));
  }
}
