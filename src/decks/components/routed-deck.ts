import { computed, inject, signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute } from '@angular/router';
import {
  BehaviorSubject,
  catchError,
  combineLatest,
  distinctUntilChanged,
  map,
  type Observable,
  of,
  startWith,
  switchMap,
  take,
  tap,
} from 'rxjs';
import { CardPopulater } from '#cards/core';
import { DecksService, type PopulatedDeck } from '#decks/core';
import { shareDistinct } from '#util';

/** The route's resolver, or the deck page beside this one, has usually just fetched the deck. */
const FETCH_DEBOUNCE_MILLIS = 2000;

/** The deck that a page's route names, as the store has it. Needs an injection context. */
export class RoutedDeck {
  private readonly cards = inject(CardPopulater);
  private readonly decks = inject(DecksService);
  private readonly retries = new BehaviorSubject(null);
  private readonly isLoading = signal(false);

  readonly id$ = inject(ActivatedRoute).paramMap.pipe(
    map((params) => params.get('id') || undefined),
    distinctUntilChanged(),
  );
  readonly deck$ = combineLatest([this.id$, this.retries]).pipe(
    switchMap(([id]) => this.load(id)),
    shareDistinct(),
  );

  readonly id = toSignal(this.id$);
  readonly deck = toSignal(this.deck$);
  /** The URL has no id, or neither the store nor the back end gave a deck for it. */
  readonly hasFailed = computed(() => !this.deck() && !this.isLoading());
  readonly canEdit = computed(() => {
    const deck = this.deck();
    return !!deck && this.decks.query.mayEdit(deck);
  });
  /** Whether the deck has edits that are not committed. */
  readonly isDirty = toSignal(this.id$.pipe(switchMap((id) => this.decks.isDirty$(id))), {
    initialValue: false,
  });

  /** The deck with the cards that can be had, again after each change and each `retry`. */
  populated$(deck$ = this.deck$): Observable<PopulatedDeck | undefined> {
    return combineLatest([deck$, this.cards.retries$.pipe(startWith(null))]).pipe(
      switchMap(([deck]) => this.decks.populateDeck$(deck, { allowPartial: true })),
    );
  }

  retry(): void {
    this.retries.next(null);
    this.cards.retry();
  }

  private load(id: string | undefined) {
    // `loadDeck` answers late for a deck outside the sync, and skips copies that are deeply equal.
    const stored$ = this.decks.query.selectEntity(id);
    this.isLoading.set(!!id);
    return this.decks.loadDeck(id, { debounce: FETCH_DEBOUNCE_MILLIS }).pipe(
      take(1),
      catchError(() => of(undefined)),
      tap(() => this.isLoading.set(false)),
      startWith(undefined),
      switchMap(() => stored$),
    );
  }
}
