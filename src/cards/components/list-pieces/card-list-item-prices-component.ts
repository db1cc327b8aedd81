/*
 * Prices a card by finish. With enough room it draws one price for each finish the card has,
 * marked with a letter for foil or etched. When narrow it draws a single price for the main
 * finish, without a mark. Without a card it draws nothing.
 */
import { booleanAttribute, Component, computed, input } from '@angular/core';
import { type CardLike, FINISHES } from '#cards/core';
import type { Nil } from '#util';
import { CardIndicatorsComponent } from '../indicators';
import { CardPriceComponent } from '../prices';

/** The prices at the end of a card's row: one for each finish, or a single one where room is short. */
@Component({
  selector: 'qv-card-list-item-prices',
  imports: [CardIndicatorsComponent, CardPriceComponent],
  template: `
    @if (card(); as card) {
      @if (narrow()) {
        <qv-card-price class="single" [card]="card" [variation]="mainFinish()" />
      } @else {
        <div class="row">
          @for (finish of finishes(); track finish) {
            <qv-card-price [card]="card" [variation]="finish">
              <qv-card-indicators
                slot="start"
                [card]="card"
                [foil]="finish === 'foil'"
                [etched]="finish === 'etched'"
                [showLang]="false"
                [showPromo]="false"
                [showReserved]="false"
              />
            </qv-card-price>
          }
        </div>
      }
    }
  `,
  styles: `
    :host,
    .row {
      display: flex;
      flex-wrap: wrap-reverse;
      align-items: center;
      justify-content: flex-end;
    }
    .single {
      min-width: 55px;
    }
    .row {
      column-gap: 5px;
      min-width: 150px;
    }
    .row qv-card-price {
      min-width: 65px;
    }
    qv-card-indicators {
      opacity: 0.6;
    }
  `,
})
export class CardListItemPricesComponent {
  readonly card = input<CardLike | Nil>();
  readonly narrow = input(false, { transform: booleanAttribute });

  /**
   * Filtering `FINISHES` fixes the order whatever order the card lists them in, and leaves out
   * names it doesn't know. A card without finishes gets an empty row.
   */
  protected readonly finishes = computed(() =>
    FINISHES.filter((finish) => this.card()?.finishes?.includes(finish)),
  );
  /**
   * Prefers nonfoil, then the first finish in the card's own order. `['etched']` gives etched, and
   * an empty list gives foil, so the narrow cell still has a variation to ask for.
   */
  protected readonly mainFinish = computed(() => {
    const finishes = this.card()?.finishes ?? [];
    return finishes.includes('nonfoil') ? 'nonfoil' : (finishes[0] ?? 'foil');
  });
}

export const CardListItemPricesModule = [CardListItemPricesComponent] as const;
