import { Component, computed, inject, input } from '@angular/core';
import { PriceContext, readTypedPrice } from '#cards/core';
import { ControlQuantityComponent } from '#collection/components';
import { mediaSignal, SelectOnFocusDirective } from '#ui';
import type { EntryEdit } from './entry-edit';

/** The custom price and the percentage of a trade entry, shown inside the card picker. */
@Component({
  selector: 'qv-entry-price-controls',
  imports: [ControlQuantityComponent, SelectOnFocusDirective],
  template: `
    <label>
      {{ mobile() ? 'Cust.' : 'Custom' }} Price:
      <input
        #field
        type="text"
        inputmode="decimal"
        autocomplete="off"
        aria-label="Custom price"
        selectOnFocus
        [placeholder]="prices.currency()"
        [value]="price()"
        (input)="type(field.value)"
      />
    </label>
    <div role="group" aria-label="Adjust by percent">
      {{ mobile() ? 'Adj.' : 'Adjust by' }} %:
      <qv-control-quantity
        increment="5"
        quantityMin="-100"
        quantityMax="100"
        [quantity]="edit().percent()"
        (quantityChanged)="edit().adjustPercent($event)"
      />
    </div>
  `,
  styles: `
    :host {
      display: grid;
      grid-template-columns: 1fr 1fr;
      gap: var(--q-5);
      color: var(--q-text-2);
    }
    label,
    div {
      display: flex;
      align-items: center;
      justify-content: space-between;
      gap: var(--q-2);
      min-width: 0;
      white-space: nowrap;
    }
    input {
      width: 100%;
      min-width: 0;
      max-width: 110px;
      height: var(--q-control);
      padding-inline: var(--q-2);
      border: 0;
      border-radius: var(--q-round-m);
      background: var(--q-raised);
      box-shadow: inset 0 0 0 1px var(--q-line);
      color: var(--q-text);
      font: inherit;
      font-size: var(--q-type-touch);
      text-align: end;
    }
  `,
})
export class EntryPriceControlsComponent {
  readonly edit = input.required<EntryEdit>();

  protected readonly prices = inject(PriceContext);
  protected readonly mobile = mediaSignal('<md, <hsm');

  /** From the entry as it was opened, so that what is being typed is never rewritten. */
  protected readonly price = computed(() => {
    const amount = this.prices.convert(this.edit().opened.details?.customPrice ?? 0);
    return Number(amount.toFixed(2));
  });

  /** An empty field and a text that is no price count as no custom price, which 0 stands for. */
  protected type(text: string): void {
    this.edit().typePrice(readTypedPrice(text) ?? 0);
  }
}
