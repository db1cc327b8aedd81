/*
 * Registers a finish and a quantity filter with the card catalogue, turns off the visibility of
 * its sort filter, and lets search filters be stored per binder. The registrations made in the
 * constructor last until the surrounding `DestroyRef` is destroyed, while `storeWith` replaces its
 * provider each time it is called. An instance has to be created in an injection context.
 */
import { DestroyRef, inject } from '@angular/core';
import { map, type Unsubscribable } from 'rxjs';
import { CardsQuery, CardsService } from '#cards/core';
import { CollectionSearch } from '#collection/components';
import { CollectionService } from '#collection/core';

/** Adds the binder view's own filters to the search options, for as long as its page lives. */
export class BinderFilters {
  private readonly cards = inject(CardsQuery);
  private readonly collection = inject(CollectionService);
  private readonly query = this.collection.query;
  private storage?: Unsubscribable;

  readonly owned = new CollectionSearch({
    mode$: this.query.selectCollectionSearchMode$,
    place$: this.query.selectCollectionSearchInMode$,
    setMode: this.collection.updateCollectionSearchMode,
    setPlace: this.collection.updateCollectionSearchInMode,
  });
  /** The settings whose change switches the filters on. */
  readonly settings = [
    this.query.selectFinishFilter$,
    this.query.selectQuantityFilterState$,
    this.owned.mode$,
  ];

  constructor() {
    const catalogue = inject(CardsService);
    // Both filters count as enabled while their name isn't `any`, and their reset puts `any` back,
    // which also ends that state.
    const registrations = [
      catalogue.registerFilterVisibility('sort', false),
      catalogue.registerSearchFilter({
        section: 'general',
        enabled: this.query.selectFinishFilter$.pipe(map(({ name }) => name !== 'any')),
        reset: () => this.collection.updateBinderFinishFilter('any'),
      }),
      catalogue.registerSearchFilter({
        section: 'general',
        enabled: this.query.selectQuantityFilter$.pipe(map(({ name }) => name !== 'any')),
        reset: () => this.collection.updateBinderQuantityFilter('any'),
      }),
    ];
    // `this.storage` is read when the callback runs, so the provider that `storeWith` registered
    // last is released too. It may be undefined, hence the `?.`.
    inject(DestroyRef).onDestroy(() =>
      [...registrations, this.storage].forEach((one) => one?.unsubscribe()),
    );
  }

  /** Lets the search options keep their filters with this binder; with none after `undefined`. */
  storeWith(id: string | undefined): void {
    // The former provider is released first, even when no id follows, so this object holds at most
    // one at a time.
    this.storage?.unsubscribe();
    if (!id) return;
    this.storage = this.cards.registerFilterStorageProvider({
      label: 'This Binder',
      get: () => this.query.getSearchFilters(id),
      select: () => this.query.selectSearchFilters$(id),
      set: (filters) => this.collection.updateSearchFilters(id, filters),
    });
  }
}
