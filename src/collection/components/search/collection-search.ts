import { inject, Injector } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { combineLatest, distinctUntilChanged, EMPTY, map, Observable, of, switchMap } from 'rxjs';
import {
  CardsQuery,
  CardsService,
  type CollectionSearchInMode,
  type CollectionSearchMode,
  type SearchOptions,
} from '#cards/core';
import type { CollectedIdsOptions } from '#collection/core';
import { transaction } from '#platform';
import { equal } from '#util';
import { fromCollection } from './from-collection';

/** Where "Search my cards" looks. "current" is the open binder or deck. */
export type CollectionSearchPlace = CollectionSearchInMode | 'current';

/** Where a page keeps the two choices of "Search my cards". */
export interface CollectionSearchSettings {
  mode$: Observable<CollectionSearchMode>;
  place$: Observable<CollectionSearchPlace>;
  setMode(mode: CollectionSearchMode): void;
  setPlace(place: CollectionSearchPlace): void;
}

/** What the search filters and "Search my cards" add to a search. */
export interface SearchScope {
  /** The user's search filters; none while they are switched off. */
  filters: SearchOptions;
  /** The condition on owned ids, while it applies. */
  owned: SearchOptions;
  /** Present while "Search my cards" is on, which then settles what is unique. */
  collection?: Pick<SearchOptions, 'unique'>;
}

/** Picks the binders and decks that count in a place, such as the open one for "current". */
export type HolderFilters = (
  place: CollectionSearchPlace,
) => Pick<CollectedIdsOptions, 'filterBinders' | 'filterDecks'>;

/**
 * Offers "Search my cards" and the unique control among the search options, for as long as the
 * page lives in whose injection context it is made. Its settings default to the catalogue's.
 */
export class CollectionSearch {
  private readonly injector = inject(Injector);
  private readonly catalogue = inject(CardsService);

  readonly mode$;

  /** @param offered$ For a page that offers it only while it is on screen. */
  constructor(
    readonly settings = catalogueSettings(),
    offered$: Observable<boolean> = of(true),
  ) {
    this.mode$ = settings.mode$.pipe(distinctUntilChanged());
    const register = () => [
      this.catalogue.registerFilterVisibility('unique', true),
      this.catalogue.registerSearchFilter({
        section: 'general',
        enabled: this.mode$.pipe(map((mode) => mode !== 'disabled')),
        reset: () =>
          transaction(() => {
            settings.setMode('disabled');
            settings.setPlace('any');
          }),
      }),
    ];
    const registered$ = new Observable((subscriber) =>
      register().forEach((one) => subscriber.add(one)),
    );
    offered$
      .pipe(
        switchMap((offered) => (offered ? registered$ : EMPTY)),
        takeUntilDestroyed(),
      )
      .subscribe();
  }

  /** Follows the toggle, the filters and, while it restricts the search, the collection. */
  scope$(filtersEnabled$: Observable<boolean>, holders?: HolderFilters): Observable<SearchScope> {
    return combineLatest([filtersEnabled$, this.mode$, this.settings.place$]).pipe(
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
              lookups.ownedIds$(mode, { search, type, ...holders?.(search) }),
            ).pipe(map((ids) => ({ filters, owned: { [key]: ids }, collection })));
          }),
        );
      }),
      distinctUntilChanged<SearchScope>(equal),
    );
  }
}

function catalogueSettings(): CollectionSearchSettings {
  const catalogue = inject(CardsService);
  const query = inject(CardsQuery);
  return {
    mode$: query.selectCollectionSearchMode$,
    place$: query.selectCollectionSearchInMode$,
    setMode: (mode) => catalogue.updateCollectionSearchMode(mode),
    setPlace: (place) =>
      catalogue.updateCollectionSearchInMode(place === 'current' ? 'any' : place),
  };
}
