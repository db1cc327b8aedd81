import { inject, Service } from '@angular/core';
import { combineLatest, defer, finalize, map, type Observable, switchMap, take } from 'rxjs';
import {
  type Card,
  type CardIndex,
  type CardLike,
  type CardListCard,
  CardPopulater,
  indexify,
  listify,
  populateCards,
} from '#cards/core';
import { forDisplay } from '#decks/core';
import { type Nil, Time } from '#util';
import type { Binder, BinderEntry, PopulatedBinder, PopulatedBinderEntry } from '../records';
import { mergeSearchResults, type SearchMergeOptions } from './merge-search-results';

export interface BinderPopulateOptions {
  /** `false` never asks the back end. */
  loadMissing?: boolean;
  maxAgeMillis?: number;
}

/** A binder may hold many thousands of cards, so they are renewed less often than those of a deck. */
export const MAX_CARD_AGE = 3 * Time.DAY;

/** Joins entries with their card records. An entry whose card is not found is left out. */
@Service()
export class BinderPopulater {
  private readonly cards = inject(CardPopulater);

  readonly populateSearchResults = mergeSearchResults;

  populateBinder$(binder: Binder, options?: BinderPopulateOptions): Observable<PopulatedBinder> {
    return combineLatest([
      this.populateBinderCards$(binder.cards, options),
      this.populateList$(binder.featuredCard ? [binder.featuredCard] : [], options),
    ]).pipe(
      take(1),
      map(([entries, [featuredCard]]) => ({
        ...binder,
        cards: forDisplay(indexify(entries), binder.cards ?? {}),
        featuredCard,
      })),
    );
  }

  populateBinderCards$(
    cards: CardIndex<BinderEntry> | Nil,
    options?: BinderPopulateOptions,
  ): Observable<PopulatedBinderEntry[]> {
    return this.populateList$(listify(cards), options);
  }

  /** Gives a second list when some cards were too old and have been fetched again. */
  populateList$<Entry extends { id: string }>(
    entries: readonly Entry[] | Nil,
    { loadMissing, maxAgeMillis }: BinderPopulateOptions = {},
  ): Observable<(Entry & Card)[]> {
    return this.cards
      .populate(
        entries?.map(({ id }) => id),
        { maxAgeMillis, localOnly: loadMissing === false },
      )
      .pipe(map((population) => this.populateListStatic(entries, population)));
  }

  populateListStatic<Entry extends { id: string }>(
    entries: readonly Entry[] | Nil,
    population: readonly Card[] | Nil,
  ): (Entry & Card)[] {
    return populateCards('id', entries, {
      population,
      retainRefKeys: ['oracle_id', 'details', 'refId', 'quantity'],
    });
  }

  /** A new population cancels the merge of the one before. */
  populateSearchResults$(
    entries: readonly (CardLike | Nil)[] | Nil,
    options: Omit<SearchMergeOptions, 'population'> & {
      population$: Observable<readonly CardListCard[] | Nil>;
    },
  ): Observable<PopulatedBinderEntry[]> {
    return options.population$.pipe(
      switchMap((population) => {
        let isCancelled = false;
        return defer(() =>
          mergeSearchResults(entries, { ...options, population }, () => isCancelled),
        ).pipe(finalize(() => (isCancelled = true)));
      }),
    );
  }
}
