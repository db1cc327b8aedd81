import { inject, Service } from '@angular/core';
import {
  combineLatest,
  defer,
  distinctUntilChanged,
  filter,
  map,
  type Observable,
  of,
  startWith,
} from 'rxjs';
import { CardsService, type CollectionSearchInMode, type CollectionSearchMode } from '#cards/core';
import { type Deck, DecksQuery, getCombinedZones, PLAYED_ZONES } from '#decks/core';
import { equal, NIL_UUID, shareDistinct } from '#util';
import type { Binder } from '../records';
import { getAllIds, getAllOracleIds } from '../rules';
import { CollectionQuery } from '../store';
import { mergeIndexResult } from './collection-index-result';
import { NeedsService } from './needs-service';
import { bucketOfEntry, isInventoryDeck } from './owned-index';
import { getSetProgress, indexSetCodes, type SetCollectionProgress } from './set-progress';

export interface CollectedIdsOptions {
  /** Where to search. With "current", the two filters name the binder or deck. */
  search?: CollectionSearchInMode | 'current';
  /** Which kind of ids to return. Defaults to printing ids. */
  type?: 'id' | 'oracle_id';
  filterBinders?: (binder: Binder) => unknown;
  filterDecks?: (deck: Deck) => unknown;
}

type BySet<T> = Record<string, T>;

/** The user's progress in each set, and the ids that limit a card search to the collection. */
@Service()
export class OwnedCardsService {
  private readonly catalogue = inject(CardsService);
  private readonly needs = inject(NeedsService);
  private readonly binders$ = inject(CollectionQuery).selectActiveBinders$;
  private readonly decks$ = inject(DecksQuery).selectActiveDecks$;

  private readonly sets$ = defer(() => this.catalogue.loadCardSets());
  private readonly progress$ = combineLatest([
    this.sets$,
    defer(() => this.catalogue.loadCardSetDictionary()).pipe(map(indexSetCodes)),
    this.needs.getOwnedCards('all'),
    this.needs.getOwnedDeckCards('all'),
  ]).pipe(
    map(([sets, codes, ...owned]) => getSetProgress(sets, codes, mergeIndexResult(...owned))),
    shareDistinct(),
  );

  /** Empty until the sets are known. */
  readonly collectedBySet$ = this.sets$.pipe(
    map((sets) => Object.fromEntries(sets.map(({ code }) => [code, this.progressOf(code)]))),
    startWith<BySet<Observable<SetCollectionProgress>>>({}),
    shareDistinct(),
  );

  readonly collected$ = this.progress$.pipe(
    startWith<BySet<SetCollectionProgress>>({}),
    shareDistinct(),
  );

  /** The list ends with the nil UUID, so that a search among no cards still has a condition. */
  getCollectedIds$(
    mode: CollectionSearchMode,
    { search = 'any', type, filterBinders, filterDecks }: CollectedIdsOptions = {},
  ): Observable<string[]> {
    // "none" asks for what is not owned, and so needs to know everything that is.
    const counts = (bucket: string | undefined) =>
      mode === 'any' || mode === 'none' || mode === bucket;

    const ofBinders = (binders: Binder[]) =>
      (type === 'oracle_id' ? getAllOracleIds : getAllIds)(
        binders.filter(
          (one) =>
            one.inventoryEnabled && counts(one.type) && (!filterBinders || filterBinders(one)),
        ),
      );
    const ofDecks = (decks: Deck[]) =>
      decks
        .filter((deck) => isInventoryDeck(deck) && (!filterDecks || filterDecks(deck)))
        .flatMap((deck) => getCombinedZones(deck, { zones: PLAYED_ZONES }))
        .filter((entry) => counts(bucketOfEntry(entry)))
        .map((entry) => (type === 'oracle_id' ? entry.oracle_id : entry.id));

    return combineLatest([
      search === 'decks' ? of([]) : this.binders$.pipe(map(ofBinders)),
      search === 'binders' ? of([]) : this.decks$.pipe(map(ofDecks)),
    ]).pipe(
      map((lists) => [...new Set(lists.flat()), NIL_UUID]),
      shareDistinct(equal),
    );
  }

  private progressOf(code: string): Observable<SetCollectionProgress> {
    return this.progress$.pipe(
      map((progress) => progress[code]),
      filter(Boolean),
      distinctUntilChanged<SetCollectionProgress>(equal),
    );
  }
}
