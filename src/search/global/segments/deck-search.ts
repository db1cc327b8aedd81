/*
 * Keeps the selected cards and the format in the persisted store and turns their changes into
 * requests for decks. The methods that change them only write to the store; the stream set up in
 * the constructor reads them back, calls `find` and stores the decks. `status` follows that cycle
 * and is not persisted. `retry` feeds the same stream, so a failed request can be repeated with an
 * unchanged selection.
 */
import { computed, inject, Injectable, signal } from '@angular/core';
import { rxResource, takeUntilDestroyed } from '@angular/core/rxjs-interop';
import {
  catchError,
  combineLatest,
  debounce,
  map,
  type Observable,
  of,
  startWith,
  Subject,
  switchMap,
  tap,
  timer,
} from 'rxjs';
import { MetagameClient, MetagameService } from '#metagame/core';
import { transaction } from '#platform';
import { Strings } from '#util';
import type { CardEntry, DeckSearchState, ItemEntry, SelectedCard } from '../global-search-state';
import { deckEntry } from '../item-entries';
import { SearchState } from '../search-state';

export const MAX_COPIES = 4;
const ANY_FORMAT = 'any';
const PAGE_SIZE = 15;
const SELECTION_PAUSE_MS = 400;

/** Finds the decks of the metagame that hold the selected cards. */
@Injectable()
export class DeckSearch {
  private readonly state = inject(SearchState);
  private readonly client = inject(MetagameClient);
  private readonly metagame = inject(MetagameService);
  private readonly query = this.state.store.query;
  private readonly retries = new Subject<void>();

  readonly selectedCards = this.query.signal(({ decks }) => decks.selectedCards);
  readonly format = this.query.signal(({ decks }) => decks.format);
  readonly matchingDecks = this.query.signal(({ decks }) => decks.matchingDecks);
  readonly status = signal<'loading' | 'ready' | 'failed'>('ready');

  /**
   * Undefined params leave a resource idle, so the formats are requested only while the decks
   * segment is the current one.
   */
  private readonly allowed = rxResource({
    params: () => (this.state.segment() === 'decks' ? true : undefined),
    stream: () => this.metagame.loadAllowedValues(),
  });
  /** The chosen format stays on offer while the others are unknown. */
  readonly formats = computed(() => {
    const values = this.allowed.hasValue() ? this.allowed.value() : undefined;
    const names = [...(values?.formats_decks ?? values?.formats ?? []), this.format()];
    const options = this.metagame.formatsToSelectOptions(names).map(({ value }) => value);
    // A Set keeps the first of equal values, so `any` stays on top and appears once even when it
    // is also the chosen format.
    return [...new Set([ANY_FORMAT, ...options])];
  });

  constructor() {
    // The status turns to loading at once, before the pause is over. Three quick taps on a card
    // therefore cost one request, 400 ms after the last tap. An empty selection skips the pause,
    // as it needs no request.
    const selection$ = this.query
      .select(({ decks }) => decks.selectedCards)
      .pipe(
        tap(() => this.status.set('loading')),
        debounce((cards) => (cards.length ? timer(SELECTION_PAUSE_MS) : of(0))),
      );
    const format$ = this.query.select(({ decks }) => decks.format);
    // `startWith` lets the first search run without a retry. `switchMap` drops the request under
    // way when a newer input arrives, so a late reply can't replace the decks of a later
    // selection.
    combineLatest([selection$, format$, this.retries.pipe(startWith(null))])
      .pipe(
        switchMap(([cards, format]) => this.find(cards, format)),
        takeUntilDestroyed(),
      )
      .subscribe((decks) => {
        // Null stands for a failure and an empty array for a search without hits. Both empty the
        // stored list, so decks of an earlier selection don't remain beside the error.
        this.status.set(decks ? 'ready' : 'failed');
        this.update({ matchingDecks: decks ?? [] });
      });
  }

  readonly formatName = (format: string): string =>
    format === ANY_FORMAT ? 'Any Format' : Strings.capitalize(format);

  isCardSelected(card: CardEntry): boolean {
    return this.selectedCards().some(({ oracle_id }) => oracle_id === card.oracle_id);
  }

  /** One copy more or less. A fifth is refused, and with the last one the card goes. */
  cardResultQuantityChanged({ id, oracle_id, name }: CardEntry, change: number): void {
    const cards = this.selectedCards();
    // Cards are compared by `oracle_id`, so two printings of one card share an entry and its
    // count.
    const entry = cards.find((card) => card.oracle_id === oracle_id);
    // Only the sign of `change` counts. A card that is not selected starts at 0: plus one adds it
    // with 1, while minus one gives -1, which the filter at the end removes again.
    const quantity = (entry?.quantity ?? 0) + (change > 0 ? 1 : -1);
    if (quantity > MAX_COPIES) return;
    const changed = entry
      ? cards.map((card) => (card === entry ? { ...card, quantity } : card))
      : [...cards, { id, oracle_id, name, quantity }];
    this.update({ selectedCards: changed.filter((card) => card.quantity > 0) });
  }

  clearSelected(): void {
    transaction(() => {
      this.update({ selectedCards: [] });
      this.state.updateFilterTerm('');
    });
  }

  updateDeckFormat(format: string): void {
    this.update({ format });
  }

  retry(): void {
    // The formats are loaded again only if they failed themselves; the deck search is triggered in
    // either case.
    if (this.allowed.status() === 'error') this.allowed.reload();
    this.retries.next();
  }

  /** Gives null when the request fails. */
  private find(cards: readonly SelectedCard[], format: string): Observable<ItemEntry[] | null> {
    if (!cards.length) return of([]);
    // A new format or a retry doesn't pass the `tap` on the selection, so the status has to be set
    // here as well.
    this.status.set('loading');
    // Asks for the first page only. Three copies of a card become `>=3` after its id, a minimum
    // and not an exact count. The format goes out both as stored and capitalised, and `any` as an
    // empty list.
    return this.client
      .searchMetaDecks(0, {
        limit: PAGE_SIZE,
        format: format === ANY_FORMAT ? [] : [format, Strings.capitalizeFirst(format)],
        oracleIds: cards.map(({ oracle_id, quantity }) => `${oracle_id}>=${quantity}`),
        populate: true,
      })
      .pipe(
        map((reply) =>
          (reply?.docs ?? []).map((deck) => ({ ...deckEntry(deck), date: deck.created })),
        ),
        catchError(() => of(null)),
      );
  }

  private update(fields: Partial<DeckSearchState>): void {
    // The whole `decks` object is written, so the current fields are spread in first; otherwise
    // setting the format would lose the selected cards.
    this.state.store.update({ decks: { ...this.query.getValue().decks, ...fields } });
  }
}
