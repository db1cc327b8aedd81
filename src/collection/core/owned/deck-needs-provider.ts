import { inject, Service } from '@angular/core';
import {
  auditTime,
  debounceTime,
  distinctUntilChanged,
  filter,
  type Observable,
  of,
  switchMap,
} from 'rxjs';
import { ALL_ZONES, DecksQuery, type Zoned, PLAYED_ZONES } from '#decks/core';
import { shareDistinct } from '#util';
import { CollectionIndexAnalyzer } from './collection-index-analyzer';
import { createIndexResult, createNeedsResult } from './collection-index-result';
import { DeckIndexAnalyzer } from './deck-index-analyzer';
import { NeedsService } from './needs-service';

/** Counting waits this long, so that it stays out of the way of a burst of edits. */
const WAIT = 2000;

/** Keeps the owned and the needed cards of the active deck current. */
@Service()
export class DeckNeedsProvider {
  private readonly needs = inject(NeedsService);
  private readonly decks = inject(DecksQuery);

  private readonly activeDeck$ = this.decks.selectActive().pipe(filter(Boolean));
  private readonly deck$ = this.activeDeck$.pipe(auditTime(WAIT));
  private readonly zones$ = this.activeDeck$.pipe(
    distinctUntilChanged((a, b) => ALL_ZONES.every((zone) => a[zone] === b[zone])),
    debounceTime(WAIT),
  );

  readonly inventory$ = inject(CollectionIndexAnalyzer)
    .getCollectionBinders$()
    .pipe(shareDistinct());
  readonly inventoryDecks$ = inject(DeckIndexAnalyzer).getCollectionDecks$().pipe(shareDistinct());
  readonly missingCardsEnabled$ = this.decks.selectDisplayMissingCards$;

  readonly missingCards$ = this.whileEnabled(
    this.needs.calculateNeededCards$(this.deck$),
    createNeedsResult<Zoned>(),
  );
  readonly missingCardsIdeas$ = this.whileEnabled(
    this.needs.calculateNeededCards$(this.deck$, { zones: [...PLAYED_ZONES, 'maybe'] }),
    createNeedsResult<Zoned>(),
  );
  // Without card records: a large collection has thousands of entries, and only a tooltip draws any.
  readonly ownedCards$ = this.whileEnabled(
    this.needs.calculateOwnedCards$(this.zones$),
    createIndexResult(),
  );
  readonly ownedCardsInDecks$ = this.whileEnabled(
    this.needs.getOwnedDeckCardsFrom$(this.deck$, { zones: PLAYED_ZONES }),
    createIndexResult(),
  );

  private whileEnabled<T>(source$: Observable<T>, empty: T): Observable<T> {
    return this.missingCardsEnabled$.pipe(
      switchMap((enabled) => (enabled ? source$ : of(empty))),
      shareDistinct(),
    );
  }
}
