/*
 * Pairs the quick search results with the two sides of the active trade. The chevron buttons name
 * their side outright, 0 to give and 1 to receive, while a tap elsewhere on a row gets its side
 * from where it lands. Both ways end in add(), which hands the card's record to TradeActions. The
 * trade sides are drawn by their own component, which gets no more from here than a hint for when
 * it is empty.
 */
import { Component, computed, inject, input } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { chevronBack, chevronForward } from 'ionicons/icons';
import { CardGroupHeaderComponent } from '#cards/components';
import { TradeActions, TradeService, type TradeSide, TradeSidesComponent } from '#search/trade';
import { CardRecords } from '../card-records';
import type { CardEntry } from '../global-search-state';
import { QuickResults } from '../quick-results';
import { CardRowComponent } from '../rows/card-row-component';
import { NoCardsComponent } from '../rows/no-cards-component';
import { SearchState } from '../search-state';

/** The trade tool: a tap on the left of a result gives the card, one on the right receives it. */
@Component({
  selector: 'app-trade-segment',
  imports: [
    CardGroupHeaderComponent,
    CardRowComponent,
    IonButton,
    IonIcon,
    NoCardsComponent,
    TradeSidesComponent,
  ],
  template: `
    <div class="columns" [class.wide]="wide()">
      <section aria-label="Cards">
        <qv-card-group-header separator label="Cards" [quantity]="count()" />
        @if (state.isTermEmpty()) {
          <p class="note">Search to add cards to trade.</p>
        } @else {
          @for (card of results().cards; track card.name) {
            <div #row class="result" (tap)="add(card, sideOf(row, $event), $event)">
              <ion-button
                fill="clear"
                [attr.aria-label]="'Give ' + card.name"
                (click)="add(card, 0, $event)"
              >
                <ion-icon slot="icon-only" name="chevron-back" aria-hidden="true" />
              </ion-button>
              <app-card-row [entry]="card" [controls]="true" [last]="$last" />
              <ion-button
                fill="clear"
                [attr.aria-label]="'Receive ' + card.name"
                (click)="add(card, 1, $event)"
              >
                <ion-icon slot="icon-only" name="chevron-forward" aria-hidden="true" />
              </ion-button>
            </div>
          }
          <app-no-cards />
        }
      </section>
      <qv-trade-sides [emptyHint]="emptyHint()" />
    </div>
  `,
  styleUrl: './segment.css',
  styles: `
    .columns.wide {
      grid-template-columns: minmax(240px, 4fr) minmax(0, 7fr);
      column-gap: min(100% / 12, 4vw);
    }
    .result {
      display: grid;
      grid-template-columns: auto minmax(0, 1fr) auto;
      align-items: center;
      border-radius: var(--q-round-m);
      cursor: pointer;
    }
    @media (hover: hover) {
      .result:hover {
        background: var(--q-raised);
      }
    }
    .result ::ng-deep ion-item {
      --padding-start: 0;
      --inner-padding-end: 0;
    }
    ion-button {
      margin: 0;
    }
  `,
})
export class TradeSegmentComponent {
  /**
   * When true, the results stand beside the trade at a ratio of 4 to 7, with at least 240px for
   * the results.
   */
  readonly wide = input(false);

  protected readonly state = inject(SearchState);
  protected readonly results = inject(QuickResults).current;
  private readonly records = inject(CardRecords);
  private readonly actions = inject(TradeActions);

  /**
   * Null, not zero, while the term is empty or the results do not carry a term yet, so the header
   * is not given a count before there is one.
   */
  protected readonly count = computed(() =>
    !this.state.isTermEmpty() && this.results().term ? this.results().matchCount : null,
  );
  /**
   * The arrows are mentioned only when there are result rows that have them.
   */
  protected readonly emptyHint = computed(() => {
    if (this.state.isTermEmpty()) return 'Trade is empty.';
    return this.results().cards.length
      ? 'Tap right & left arrows to add trades.'
      : 'Try adjusting your search terms.';
  });

  constructor() {
    // The template refers to the icons by name, so they have to be registered before it is drawn.
    addIcons({ chevronBack, chevronForward });
    void inject(TradeService).ensureActiveTradeExists();
  }

  /**
   * The box is measured at the moment of the tap, in the same viewport coordinates as clientX, so
   * scrolling does not shift the sides.
   */
  protected sideOf(row: HTMLElement, { clientX }: MouseEvent): TradeSide {
    return this.actions.sideOfTap(row.getBoundingClientRect(), clientX);
  }

  /**
   * The buttons lie inside a row that adds cards as well, so the event must not travel further up
   * from here.
   */
  protected add(card: CardEntry, side: TradeSide, event: MouseEvent): void {
    event.stopPropagation();
    this.state.restoreFocus(event);
    void this.actions.addToTrade(this.records.recordOf(card), side);
  }
}
