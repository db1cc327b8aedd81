/*
 * Draws one button for each set code, in the order in which the codes are passed in. The figures
 * are looked up by that code in `bySet`, so filtering and sorting are left to whoever supplies the
 * codes, and a press does no more than emit its code. Figures missing for a set fall back to
 * placeholders, such as '?' for the number of cards in it.
 */
import { Component, computed, inject, input, output } from '@angular/core';
import { PriceComponent, SetImgComponent } from '#cards/components';
import type { SetStats } from '#cards/core';
import { QuantityIndicatorComponent } from '#collection/components';
import { ACCESS_ACTIONS, AccessService } from '#core';

/** A binder's cards by set: how much of each it holds, and what that is worth and has cost. */
@Component({
  selector: 'app-set-breakdown',
  imports: [PriceComponent, QuantityIndicatorComponent, SetImgComponent],
  template: `
    @let sets = bySet();
    <h3>
      Set Breakdown <span>{{ isOwned() ? 'Have' : 'Need' }}</span>
    </h3>
    @for (code of codes(); track code) {
      @let value = sets.stats[code]?.prices?.['market'];
      <button
        type="button"
        [style.--progress.%]="sets.progress[code]?.percent"
        (click)="picked.emit(code)"
      >
        <span class="texts">
          <b class="q-cut">{{ sets.names[code] || 'Code: ' + code.toUpperCase() }}</b>
          <span>Total cards: {{ sets.stats[code]?.total }}</span>
          <span>Value: <qv-price default="N/A" [price]="value" /></span>
          @if (canViewCostBasis()) {
            <span
              >Cost Basis:
              <qv-price
                default="N/A"
                [price]="sets.basis[code] === (value ?? 0) ? null : sets.basis[code]"
            /></span>
          }
        </span>
        <span class="progress">
          <qv-set-img rarity="uncommon" [code]="code" [size]="28" />
          <qv-quantity-indicator
            [quantity]="sets.progress[code]?.count + ' / ' + (sets.sets[code]?.card_count ?? '?')"
          />
        </span>
      </button>
    }
  `,
  styleUrl: '../side-page.css',
  styles: `
    h3 {
      display: flex;
      justify-content: space-between;
      margin-bottom: var(--q-2);
    }
    button {
      display: flex;
      align-items: center;
      gap: var(--q-3);
      width: 100%;
      padding: var(--q-2) var(--q-4);
      outline-offset: -2px;
      background: linear-gradient(to right, var(--q-lifted) var(--progress, 0%), transparent 0);
      color: var(--q-text-2);
      font: inherit;
      font-size: var(--q-type-small);
      text-align: start;
      cursor: pointer;
      content-visibility: auto;
      contain-intrinsic-height: auto 72px;
    }
    button + button {
      box-shadow: inset 0 1px 0 var(--q-line);
    }
    b {
      color: var(--q-text);
      font-size: var(--q-type-control);
      font-weight: var(--q-weight-strong);
    }
    .texts {
      display: grid;
      flex: 1;
      min-width: 0;
    }
    .progress {
      display: grid;
      justify-items: center;
      gap: var(--q-1);
      min-width: 64px;
    }
  `,
})
export class SetBreakdownComponent {
  /**
   * A cost basis equal to the market value is handed to the price as null, since it says nothing
   * of its own. With a value of 12, a basis of 12 becomes null and a basis of 9 stays 9. A missing
   * value counts as 0 in this comparison.
   */
  readonly bySet = input.required<SetStats>();
  /**
   * Each code should occur once, because the template tracks its rows by it. A code without a name
   * is shown in capitals, so 'abc' reads 'Code: ABC'.
   */
  readonly codes = input.required<readonly string[]>();
  /** The binder holds cards that the user has, not cards that they want. */
  readonly isOwned = input(false);
  /**
   * Carries the set's code, not the name on the button.
   */
  readonly picked = output<string>();

  private readonly access = inject(AccessService);

  /**
   * The cost basis is tied to the right to edit a card's details; without that right the whole
   * line is left out, not merely its price.
   */
  protected readonly canViewCostBasis = computed(() =>
    this.access.can(ACCESS_ACTIONS.cards.GENERAL.EDIT_DETAILS),
  );
}
