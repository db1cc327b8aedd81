/*
 * Shows what the two sides of the active trade are worth, with a clear button between them. Three
 * streams of ActiveTradeService become signals, which totals lines up by participant: position 0
 * feeds the Giving output and position 1 the Receiving one. The button calls TradeActions, and the
 * streams then bring the new values. Nothing is drawn, the button included, until both the values
 * and a trade are there.
 */
import { Component, computed, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { trashOutline } from 'ionicons/icons';
import { PriceComponent } from '#cards/components';
import { ActiveTradeService } from './active-trade-service';
import { TradeActions } from './trade-actions';

/** The value of each side of the active trade, with the button that clears it between them. */
@Component({
  selector: 'qv-trade-totals',
  imports: [IonButton, IonIcon, PriceComponent],
  template: `
    @if (totals(); as totals) {
      <output aria-label="Giving total">
        <small aria-hidden="true">Giving</small>
        <qv-price default="N/A" [price]="totals[0]?.value" />
        @if (totals[0]?.unpriced; as count) {
          <small>{{ count }} without a price</small>
        }
      </output>
      <ion-button
        fill="clear"
        color="danger"
        aria-label="Clear trade"
        (click)="actions.clearTrade()"
      >
        <ion-icon slot="icon-only" name="trash-outline" aria-hidden="true" />
      </ion-button>
      <output aria-label="Receiving total">
        <small aria-hidden="true">Receiving</small>
        <qv-price default="N/A" [price]="totals[1]?.value" />
        @if (totals[1]?.unpriced; as count) {
          <small>{{ count }} without a price</small>
        }
      </output>
    }
  `,
  styles: `
    :host {
      display: grid;
      grid-template-columns: 1fr auto 1fr;
      align-items: center;
      min-height: 68px;
      padding: var(--q-2) var(--q-4) calc(var(--q-2) + var(--ion-safe-area-bottom, 0px));
    }
    output {
      font-size: var(--q-type-figure);
      font-weight: var(--q-weight-strong);
      line-height: 1.1;
    }
    output:last-child {
      text-align: end;
    }
    small {
      display: block;
      color: var(--q-text-2);
      font-size: var(--q-type-small);
      font-weight: var(--q-weight-text);
    }
  `,
})
export class TradeTotalsComponent {
  private readonly active = inject(ActiveTradeService);
  protected readonly actions = inject(TradeActions);
  private readonly trade = toSignal(this.active.trade$);
  private readonly values = toSignal(this.active.totalValuesById$);
  private readonly unpriced = toSignal(this.active.unpricedById$);

  /**
   * Turns two maps keyed by binder id into one list in participant order. If the binders at
   * positions 0 and 1 are worth 30 and 12, the list holds 30 and then 12, each with its unpriced
   * count.
   */
  protected readonly totals = computed(() => {
    const [values, unpriced] = [this.values(), this.unpriced()];
    return (
      values &&
      this.trade()?.participants.map(({ targetId }) => ({
        value: values[targetId],
        unpriced: unpriced?.[targetId],
      }))
    );
  });

  constructor() {
    // Registers the icon under the name trash-outline, by which the template asks for it.
    addIcons({ trashOutline });
  }
}
