/*
 * Lists how many cards of a main deck share each keyword, tag or type, with the average mana value
 * where it is not 0. Rows and deck size are both computed from the `cards` input, so they change
 * together. Each row hands its own cards to a tooltip template, which shows the opening odds for
 * exactly the cards that the row counted.
 */
import { Component, computed, input } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { informationCircleOutline } from 'ionicons/icons';
import type { CardLike } from '#cards/core';
import { countZone } from '#decks/core';
import { TitleCasePipe, TooltipDirective } from '#ui';
import { type DistributionKind, distributionOf } from '../figures/distribution';
import { OpeningOddsComponent } from './opening-odds-component';

/** The keywords, tags or types of a main deck. Each row opens its odds in the opening hand. */
@Component({
  selector: 'qv-deck-distribution',
  imports: [IonIcon, OpeningOddsComponent, TitleCasePipe, TooltipDirective],
  template: `
    <h3>Card {{ kind() | titlecase }}:</h3>
    <div class="ruled">
      @for (row of rows(); track row.key) {
        <button
          type="button"
          tooltip
          tooltipEvent="click"
          tooltipPosition="left"
          tooltipInteractive
          [tooltipDuration]="15000"
          [tooltipTemplate]="odds"
        >
          <b>{{ row.count }}</b>
          <span class="key q-cut">{{ row.key }}</span>
          @if (row.average) {
            <span class="average">AMV: {{ row.average }}</span>
          }
          <ion-icon name="information-circle-outline" aria-hidden="true" />
        </button>
        <ng-template #odds
          ><qv-opening-odds [cards]="row.cards" [deckSize]="deckSize()"
        /></ng-template>
      } @empty {
        <p class="quiet">No card {{ kind() }} detected.</p>
      }
    </div>
  `,
  styleUrl: './stats.css',
  styles: `
    button {
      display: flex;
      align-items: center;
      gap: var(--q-3);
      width: 100%;
      min-height: var(--q-control-touch);
      padding: 0 var(--q-4);
      font-size: var(--q-type-control);
      text-align: start;
      outline-offset: -2px;
    }
    button:hover {
      background: var(--q-raised);
    }
    b {
      min-width: 2ch;
      text-align: end;
    }
    .key {
      flex: 1;
    }
    .average {
      color: var(--q-text-2);
      font-size: var(--q-type-small);
    }
    ion-icon {
      color: var(--q-text-3);
      font-size: 18px;
    }
  `,
})
export class DeckDistributionComponent {
  /**
   * Selects what is grouped, and its name also appears in the heading and in the message for an
   * empty list.
   */
  readonly kind = input.required<DistributionKind>();
  /** The main deck, without tokens. */
  readonly cards = input.required<readonly CardLike[]>();

  /**
   * The template tracks rows by their key, so two rows must not share one.
   */
  protected readonly rows = computed(() => distributionOf(this.cards(), this.kind()));
  /**
   * The odds are worked out against the number of copies, not of entries. An input that included
   * tokens would make the deck too large and the chances too low.
   */
  protected readonly deckSize = computed(() => countZone(this.cards()));

  constructor() {
    // The template refers to the icon by name, which works only once it is registered.
    addIcons({ informationCircleOutline });
  }
}
