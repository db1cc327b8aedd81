/*
 * Searches cards by name and changes how many of them the deck's active zone holds. The typed text
 * goes into a store, the quick search reads it from there, and its throttled hits are joined with
 * their full cards to become `results`. For each card the held quantity and the format's limit can
 * be looked up, and a tap weighs the two before it adds a copy. The change itself is left to
 * stepQuantity.
 */
import { AsyncPipe } from '@angular/common';
import { Component, computed, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import type { Routes } from '@angular/router';
import { asyncScheduler, map, of, startWith, switchMap, throttleTime } from 'rxjs';
import { CardListItemComponent, CardPriceComponent, CardViewerService } from '#cards/components';
import { type Card, CardPopulater, CardsService, type QuickSearchResult } from '#cards/core';
import { ControlQuantityComponent, QuantityExplanationComponent } from '#collection/components';
import { DeckNeedsProvider, NeededCardsPipe, OwnedCardsPipe } from '#collection/core';
import { DynamicStore } from '#core';
import { TagComponent } from '#decks/components';
import { ActiveDeckService, DecksService, getMaxQuantity, getZoneMap, zoneOf } from '#decks/core';
import { signalOf } from '#platform';
import { TemplateDetailComponent } from '#shell/frame';
import { NavFiltersComponent, SearchBarComponent, StopClickDirective } from '#ui';
import { stepQuantity } from './step-quantity';

const MAX_RESULTS = 25;
const RESULTS_THROTTLE_MILLIS = 500;

/** Adds cards by name to the active zone of the deck that is open in the editor. */
@Component({
  selector: 'app-decklist-add-cards',
  imports: [
    AsyncPipe,
    CardListItemComponent,
    CardPriceComponent,
    ControlQuantityComponent,
    NavFiltersComponent,
    NeededCardsPipe,
    OwnedCardsPipe,
    QuantityExplanationComponent,
    SearchBarComponent,
    StopClickDirective,
    TagComponent,
    TemplateDetailComponent,
  ],
  templateUrl: './decklist-add-cards-detail-page.html',
  styles: `
    qv-tag,
    qv-search-bar {
      margin-inline: var(--q-2);
    }
  `,
})
export class DecklistAddCardsDetailPage {
  private readonly decks = inject(DecksService);
  private readonly populater = inject(CardPopulater);
  protected readonly needs = inject(DeckNeedsProvider);
  protected readonly viewer = inject(CardViewerService);
  private readonly store = DynamicStore.createStore({
    name: 'decklist-add-cards',
    reentrant: true,
    initialState: { filterTerm: null as string | null, title: 'Add cards' },
  });

  /**
   * A snapshot from construction, which later typing doesn't alter.
   */
  protected readonly initial = this.store.getValue();
  protected readonly deck = signalOf(this.decks.query.selectActive());
  private readonly zone = signalOf(inject(ActiveDeckService).activeZoneKey$);
  /**
   * Looked up by oracle_id, so a hit finds its card whichever printing the zone holds.
   */
  private readonly held = computed(() => getZoneMap(zoneOf(this.deck(), this.zone())));
  protected readonly needed = toSignal(this.needs.missingCards$);
  protected readonly canEdit = computed(() => {
    const deck = this.deck();
    return !!deck && this.decks.query.mayEdit(deck);
  });

  /**
   * The first hits show at once, and later ones at most every 500 ms. With hits at 0, 100 and 300
   * ms, the first pass directly, the second are dropped and the third follow at 500 ms; without
   * `trailing` those last ones would be lost. switchMap gives up loading the cards of older hits.
   */
  protected readonly results = toSignal(
    inject(CardsService)
      .getQuickSearchWorker(this.store.query.select('filterTerm'), of({ limit: MAX_RESULTS }))
      .pipe(
        throttleTime(RESULTS_THROTTLE_MILLIS, asyncScheduler, { leading: true, trailing: true }),
        switchMap((hits) => this.withCards(hits)),
      ),
    { initialValue: [] },
  );

  protected filterTermChanged(text: string): void {
    this.store.update({ filterTerm: text.trim().toLowerCase() });
  }

  protected quantityOf({ oracle_id = '' }: { oracle_id?: string }): number {
    return this.held()[oracle_id]?.quantity ?? 0;
  }

  /**
   * Until there is a deck with a format, the limit is that of the format "unknown".
   */
  protected limitOf(card: Card | undefined): number {
    return getMaxQuantity({ format: this.deck()?.format || 'unknown' }, card);
  }

  protected handleCardTapped(card: Card | undefined): void {
    if (!card?.games?.length) return;
    const [quantity, limit] = [this.quantityOf(card), this.limitOf(card)];
    // A negative limit means no limit. With a limit of 4, a tap adds a copy at 3 and does nothing
    // at 4. A card not yet held is added whatever the limit.
    if (!quantity || limit < 0 || quantity < limit) this.step(card, 1);
  }

  /**
   * Does nothing until both the deck and the full card are there. A negative step removes copies.
   */
  protected step(card: Card | undefined, step: number): void {
    const deckId = this.deck()?.id;
    if (deckId && card) stepQuantity(this.decks, { deckId, zone: this.zone(), card }, step);
  }

  /**
   * startWith lets the hits appear before their cards have loaded, with `card` undefined at first;
   * that is why the methods above accept undefined. Mapping over the hits keeps the search's
   * order, and a hit whose card isn't found stays in the list.
   */
  private withCards(hits: readonly QuickSearchResult[]) {
    const ids = hits.map(({ oracle_id }) => oracle_id);
    return this.populater.populate(ids, { property: 'oracle_id' }).pipe(
      startWith([]),
      map((cards) => new Map<string | undefined, Card>(cards.map((one) => [one.oracle_id, one]))),
      map((cards) => hits.map((hit) => ({ hit, card: cards.get(hit.oracle_id) }))),
    );
  }
}

/**
 * The page takes its deck from selectActive() and doesn't read deckId from the route itself.
 */
export const DecklistAddCardsDetailPageModule: Routes = [
  { path: ':deckId', component: DecklistAddCardsDetailPage },
];
