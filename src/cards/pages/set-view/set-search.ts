/*
 * Turns a set code, a search term and a search scope into a stream of results that carry their own
 * state. The code is first resolved to a family among all sets; term and scope then form the
 * options of a card request for that family. Failures become results instead of ending the stream,
 * and each waits for a signal from the retries to start over. Cards that arrive are also handed to
 * the populater.
 */
import { inject } from '@angular/core';
import {
  catchError,
  combineLatest,
  debounceTime,
  distinctUntilChanged,
  map,
  type Observable,
  of,
  startWith,
  switchMap,
  take,
  tap,
} from 'rxjs';
import {
  type Card,
  CardPopulater,
  CardSearchClient,
  CardsService,
  type SearchOptions,
} from '#cards/core';
import { equal, shareDistinct } from '#util';
import { type SearchScope } from '#collection/components';
import { findSetFamily, type SetFamily, setSearchOptions } from './set-family';

export interface SetSearchInputs {
  code$: Observable<string>;
  term$: Observable<string>;
  scope$: Observable<SearchScope>;
  retries$: Observable<unknown>;
}

export interface SetSearchResult {
  /** "unknown" when the catalogue has no set of that code. */
  state: 'loading' | 'loaded' | 'failed' | 'unknown';
  family?: SetFamily;
  cards: readonly Card[];
  /** Whether the search shows one printing per card. */
  isUnique?: boolean;
}

/**
 * One shared array, so that successive results without cards hold the same reference and signals
 * derived from it don't change.
 */
const NO_CARDS: readonly Card[] = [];

/** Finds the set of a URL and all its cards that match. Needs an injection context. */
export function searchSet$(inputs: SetSearchInputs): Observable<SetSearchResult> {
  const { code$, term$, scope$, retries$ } = inputs;
  const client = inject(CardSearchClient);
  const populater = inject(CardPopulater);

  /** Reports a failure as a result, and begins again once the user asks for it. */
  const attempt = (work$: Observable<SetSearchResult>, family?: SetFamily) => {
    // Refers to itself: after a failure, one retry signal subscribes to the same work again,
    // beginning with "loading". With take(1), further signals during the new attempt don't restart
    // it.
    const attempt$: Observable<SetSearchResult> = work$.pipe(
      startWith<SetSearchResult>({ state: 'loading', family, cards: NO_CARDS }),
      catchError(() =>
        retries$.pipe(
          take(1),
          switchMap(() => attempt$),
          startWith<SetSearchResult>({ state: 'failed', family, cards: NO_CARDS }),
        ),
      ),
    );
    return attempt$;
  };

  const cardsOf = (family: SetFamily) =>
    combineLatest([term$, scope$]).pipe(
      debounceTime(0),
      map(([term, scope]) => setSearchOptions(family, term, scope)),
      distinctUntilChanged<SearchOptions>(equal),
      switchMap((options) => {
        const isUnique = !!options.unique;
        const loaded$ = client.requireAllCards(options).pipe(
          tap((cards) => void populater.put(cards)),
          map((cards): SetSearchResult => ({ state: 'loaded', family, cards, isUnique })),
        );
        // Caught inside the switchMap, so a failed request leaves the term and scope subscriptions
        // alive and a retry repeats just this request.
        return attempt(loaded$, family);
      }),
    );

  const result$ = combineLatest([inject(CardsService).loadCardSets(), code$]).pipe(
    map(([sets, code]) => findSetFamily(sets, code)),
    distinctUntilChanged<SetFamily | undefined>(equal),
    switchMap((family) =>
      family
        ? attempt(cardsOf(family), family)
        : of<SetSearchResult>({ state: 'unknown', cards: NO_CARDS }),
    ),
  );
  // This outer attempt covers a failure to load the sets themselves, when no family is known yet.
  return attempt(result$).pipe(shareDistinct());
}
