/*
 * Shows quantity badges, controls and explanations with fixed holdings of one card. The controls
 * emit changes that the template adds to signals, and the new totals flow back in as inputs. The
 * explanation appears both inside a tooltip and in the open, with the same collected entries.
 */
import { Component, signal } from '@angular/core';
import type { CardLike } from '#cards/core';
import { ControlQuantityModule, QuantityIndicatorModule } from '#collection/components';
import { type CollectedEntry, filterIndexResult } from '#collection/core';

/**
 * `satisfies` checks the shape but keeps the exact type, so the spread in `held` still knows that
 * these fields are present.
 */
const CARD = { id: 'pact', oracle_id: 'pact', name: 'Starling Pact' } satisfies CardLike;

/**
 * Builds one entry of the card. `fields` is spread last, so it can override the default set and
 * rarity, and even the quantity.
 */
function held(quantity: number, fields: Partial<CollectedEntry>): CollectedEntry {
  return { ...CARD, quantity, set_code: 'nin', rarity: 'rare', ...fields };
}

@Component({
  imports: [ControlQuantityModule, QuantityIndicatorModule],
  template: `
    <main>
      <section id="badges">
        <qv-quantity-indicator quantity="4" collected />
        <qv-quantity-indicator quantity="2" wanted />
        <qv-quantity-indicator quantity="1" missing />
        <qv-quantity-indicator quantity="3" custom />
        <qv-quantity-indicator quantity="12" color="primary" showSign />
        <qv-quantity-indicator quantity="2 / 4" collected missing />
        <qv-quantity-indicator quantity="4" wanted missing />
        <qv-quantity-indicator quantity="4" wanted custom />
      </section>

      <section id="row" (tap)="rowTaps.set(rowTaps() + 1)">
        <qv-control-quantity
          id="limited"
          quantityMax="4"
          isCollected
          isMissing
          [quantity]="quantity()"
          [quantityTooltipTemplate]="explained"
          (quantityChanged)="quantity.set(quantity() + $event)"
        />
        <qv-control-quantity quantity="0" />
        <qv-control-quantity quantity="3" disabled />
        <qv-control-quantity
          id="percent"
          increment="5"
          quantityMin="-100"
          quantityMax="100"
          debounceQuantityChanges="500"
          showQuantitySign
          [quantity]="percent()"
          (quantityChanged)="percent.set(percent() + $event)"
        />
        <output>{{ quantity() }} {{ percent() }} {{ rowTaps() }}</output>
      </section>

      <ng-template #explained>
        <qv-quantity-explanation
          suffix="for this deck"
          [card]="card"
          [quantitiesCollected]="collected"
          [quantitiesUsed]="used"
          [quantityMissing]="1"
          [headerOverrides]="{ used: 'decks' }"
        />
      </ng-template>

      <section class="top">
        <qv-quantity-explanation
          align="left"
          [card]="card"
          [quantitiesCollected]="collected"
          (entryClicked)="rowTaps.set(0)"
        />
        <qv-quantity-explanation [card]="card" [quantityNeeded]="2" />
      </section>
    </main>
  `,
  styles: `
    :host {
      flex: 1;
      overflow: auto;
    }
    main {
      display: grid;
      gap: 24px;
      padding: 24px 12px;
    }
    section {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      gap: 12px;
    }
    .top {
      align-items: start;
      gap: 32px;
    }
  `,
})
export default class QuantitiesPage {
  protected readonly card = CARD;
  /**
   * Starts one below the control's maximum of 4, so a single step up reaches the limit.
   */
  protected readonly quantity = signal(3);
  /**
   * The control steps by 5 between -100 and 100, so one step up from 10 gives 15. Its changes are
   * debounced by 500.
   */
  protected readonly percent = signal(10);
  /**
   * Counts the taps that reach the row section, including those that come up from its controls. A
   * click on an entry of the first open explanation sets it back to 0.
   */
  protected readonly rowTaps = signal(0);

  /**
   * The two binders hold 2 + 1 = 3 copies, and the wish list adds one wanted copy apart from them.
   */
  protected readonly collected = filterIndexResult({
    haves: [
      held(2, { binderName: 'Rares' }),
      held(1, { binderName: 'The shoebox under the stairs', details: { finish: 'foil' } }),
    ],
    wants: [held(1, { binderName: 'Wish list' })],
  });
  /**
   * The deck uses 4 copies against 3 held, which fits the `quantityMissing` of 1 that the template
   * states by hand. Change these numbers together.
   */
  protected readonly used = filterIndexResult({
    haves: [held(4, { deckName: 'Nine Small Fires', deckZone: 'main' })],
  });
}
