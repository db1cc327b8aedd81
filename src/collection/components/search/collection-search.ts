import { DestroyRef, inject, Injector } from '@angular/core';
import { combineLatest, distinctUntilChanged, map, type Observable, of, switchMap } from 'rxjs';
import { CardsQuery, CardsService, type SearchOptions } from '#cards/core';
import { transaction } from '#platform';
import { equal } from '#util';
import { fromCollection } from './from-collection';

/** What the search filters and "Search my cards" add to a search. */
export interface SearchScope {
  /** The user's search filters; none while they are switched off. */
  filters: SearchOptions;
  /** The condition on owned ids, while it applies. */
  owned: SearchOptions;
  /** Present while "Search my cards" is on, which then settles what is unique. */
  collection?: Pick<SearchOptions, 'unique'>;
}

/**
 * Offers "Search my cards" and the unique control among the search options, for as long as the
 * page lives in whose injection context it is made.
 */
export class CollectionSearch {
  private readonly injector = inject(Injector);
  private readonly catalogue = inject(CardsService);
  private readonly query = inject(CardsQuery);

  readonly mode$ = this.query.selectCollectionSearchMode$.pipe(distinctUntilChanged());

  constructor() {
    const { catalogue } = this;
    const registrations = [
      catalogue.registerFilterVisibility('unique', true),
      catalogue.registerSearchFilter({
        section: 'general',
        enabled: this.mode$.pipe(map((mode) => mode !== 'disabled')),
        reset: () =>
          transaction(() => {
            catalogue.updateCollectionSearchMode('disabled');
            catalogue.updateCollectionSearchInMode('any');
          }),
      }),
    ];
    inject(DestroyRef).onDestroy(() => registrations.forEach((one) => one.unsubscribe()));
  }

  /** Follows the toggle, the filters and, while it restricts the search, the collection. */
  scope$(filtersEnabled$: Observable<boolean>): Observable<SearchScope> {
    const searchIn$ = this.query.selectCollectionSearchInMode$;
    return combineLatest([filtersEnabled$, this.mode$, searchIn$]).pipe(
      switchMap(([enabled, mode, search]): Observable<SearchScope> => {
        // The plain search needs nothing, and so doesn't wait for the filters' allowed values.
        if (!enabled && mode === 'disabled') return of({ filters: {}, owned: {} });
        const parsed$ = this.catalogue.getParsedSearchFilters$();
        if (mode === 'disabled') return parsed$.pipe(map((filters) => ({ filters, owned: {} })));

        return parsed$.pipe(
          switchMap((filters) => {
            const collection = { unique: filters.unique };
            if (!enabled) return of({ filters: {}, owned: {}, collection });
            const type = filters.unique ? 'oracle_id' : 'id';
            const key = mode === 'none' ? `!${type}` : type;
            return fromCollection(this.injector, (lookups) =>
              lookups.ownedIds$(mode, { search, type }),
            ).pipe(map((ids) => ({ filters, owned: { [key]: ids }, collection })));
          }),
        );
      }),
      distinctUntilChanged<SearchScope>(equal),
    );
  }
}
