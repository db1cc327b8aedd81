import { inject } from '@angular/core';
import {
  combineLatest,
  debounce,
  distinctUntilChanged,
  map,
  type Observable,
  tap,
  timer,
} from 'rxjs';
import { type CardSearch, PagedSearch } from '#cards/components';
import {
  CardPopulater,
  CardSearchClient,
  CardsQuery,
  getSortConfiguration,
  PriceService,
  type SearchOptions,
} from '#cards/core';
import type { SearchScope } from '#collection/components';
import { PreferencesService } from '#core';
import { equal } from '#util';

const SETTLING_MS = 50;

export interface CatalogueSearchInputs {
  term$: Observable<string>;
  scope$: Observable<SearchScope>;
  retries$: Observable<unknown>;
}

/** The options of a search of the whole catalogue. A typed term wins over any of them. */
export function catalogueSearchOptions(
  { filters, owned, collection }: SearchScope,
  preferred: SearchOptions,
  sort: readonly string[],
): SearchOptions {
  return {
    ...owned,
    select: CardPopulater.SELECTED_FIELDS,
    unique: false,
    ...(filters.unique && !collection ? preferred : {}),
    ...filters,
    ...collection,
    sort,
  };
}

/** Keeps a page-by-page search of the catalogue in step with its inputs, while its page lives. */
export class CatalogueSearch extends PagedSearch {
  constructor(inputs: CatalogueSearchInputs) {
    super(searchesOf(inputs), inputs.retries$);
  }
}

function searchesOf({ term$, scope$ }: CatalogueSearchInputs): Observable<CardSearch> {
  const client = inject(CardSearchClient);
  const preferred$ = inject(PreferencesService)
    .getPreferences()
    .pipe(map((preferences) => client.parsePreferences(preferences)));
  const sort$ = combineLatest([
    inject(CardsQuery).selectSortByMode$,
    inject(PriceService).getPriceSortPropertiesFn$,
  ]).pipe(
    map(([mode, getPriceSortPropertiesFn]) =>
      getSortConfiguration(mode, { prices: { getPriceSortPropertiesFn } }),
    ),
  );
  let isFirst = true;
  return combineLatest([term$, scope$, preferred$, sort$]).pipe(
    // Only what the user does takes its time. At the start all inputs are there at once, and the
    // cards may still be in the page's first frame.
    debounce(() => (isFirst ? Promise.resolve() : timer(SETTLING_MS))),
    tap(() => (isFirst = false)),
    map(([term, ...rest]) => ({ term, options: catalogueSearchOptions(...rest) })),
    distinctUntilChanged<CardSearch>(equal),
  );
}
