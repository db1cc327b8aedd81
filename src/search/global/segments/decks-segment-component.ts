/*
 * Brings two searches together: `QuickResults` finds cards for the term, and `DeckSearch` holds
 * the selected cards with the decks found for them. Adding a card writes to `DeckSearch`, whose
 * signals then take it out of the offered cards and later bring new decks. What is offered,
 * counted and hinted depends on whether the term is blank.
 */
import { Component, computed, inject, input } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { CardGroupHeaderComponent } from '#cards/components';
import { ControlQuantityComponent } from '#collection/components';
import { LoadingSpinnerComponent, RequestFailedComponent } from '#ui';
import type { CardEntry } from '../global-search-state';
import { QuickResults } from '../quick-results';
import { CardRowComponent } from '../rows/card-row-component';
import { ItemRowsComponent } from '../rows/item-rows-component';
import { NoCardsComponent } from '../rows/no-cards-component';
import { SearchState } from '../search-state';
import { DeckSearch, MAX_COPIES } from './deck-search';

/** The cards that the user selects, and the decks that hold them. */
@Component({
  selector: 'app-decks-segment',
  imports: [
    CardGroupHeaderComponent,
    CardRowComponent,
    ControlQuantityComponent,
    IonButton,
    ItemRowsComponent,
    LoadingSpinnerComponent,
    NoCardsComponent,
    RequestFailedComponent,
  ],
  templateUrl: './decks-segment-component.html',
  styleUrl: './segment.css',
  styles: `
    .columns.wide {
      grid-template-columns: minmax(0, 6fr) minmax(0, 5fr);
    }
    .wide .decks {
      order: 1;
    }
  `,
})
export class DecksSegmentComponent {
  readonly wide = input(false);

  protected readonly state = inject(SearchState);
  protected readonly search = inject(DeckSearch);
  protected readonly results = inject(QuickResults).current;
  protected readonly maxCopies = MAX_COPIES;

  /**
   * Shortens the list for display only: of 15 stored decks, 10 are shown when wide and 5
   * otherwise.
   */
  protected readonly decks = computed(() =>
    this.search.matchingDecks().slice(0, this.wide() ? 10 : 5),
  );
  /**
   * The blank term needs its own case because the current result can still hold the cards of an
   * earlier search. Of five cards found with two already selected, three are offered.
   */
  protected readonly offered = computed(() =>
    this.state.isTermEmpty()
      ? []
      : this.results().cards.filter((card) => !this.search.isCardSelected(card)),
  );
  /**
   * An empty selection gives null instead of 0, while a term that matches nothing still gives 0.
   */
  protected readonly count = computed(() =>
    this.state.isTermEmpty()
      ? this.search.selectedCards().length || null
      : this.results().matchCount,
  );
  /**
   * Tests the cards found and not `offered`, so the advice to change the term doesn't appear when
   * the hits are merely selected already.
   */
  protected readonly hint = computed(() => {
    if (this.state.isTermEmpty())
      return 'Use the search bar to find decks matching specific cards.';
    return this.results().cards.length
      ? 'Select cards to begin search.'
      : 'Try adjusting your search terms.';
  });

  protected add(card: CardEntry, event: MouseEvent): void {
    this.search.cardResultQuantityChanged(card, 1);
    this.state.restoreFocus(event);
  }
}
