import { Component, computed, inject, input } from '@angular/core';
import { IonSelect } from '@ionic/angular/ion-select';
import { IonSelectOption } from '@ionic/angular/ion-select-option';
import { CardsService, type PriceMotionOptions, type PriceMotionView } from '#cards/core';
import { type Nil, Strings } from '#util';

/** Chooses one part of the price movers' view. The element is its drop-down's box: style it. */
@Component({
  selector: 'qv-price-motion-control',
  imports: [IonSelect, IonSelectOption],
  template: `
    @if (options() && property(); as field) {
      <ion-select
        [attr.aria-label]="name()"
        [interfaceOptions]="{ header: label() }"
        [placeholder]="placeholder()"
        [value]="value()"
        (ionChange)="choose(field, $event.detail.value)"
      >
        @for (choice of choices(); track choice.value) {
          <ion-select-option [value]="choice.value">{{ choice.text }}</ion-select-option>
        }
      </ion-select>
    }
  `,
  styles: `
    :host {
      display: block;
      min-width: 0;
    }
  `,
})
export class PriceMotionControlComponent {
  private readonly cards = inject(CardsService);

  readonly options = input<Partial<PriceMotionOptions> | Nil>();
  readonly property = input<keyof PriceMotionView | Nil>();
  readonly value = input<string | Nil>();
  readonly label = input<string>();
  readonly placeholder = input<string>();
  /** Follows the text of every choice. */
  readonly valueLabelSuffix = input('');

  protected readonly name = computed(() =>
    inTitleCase(this.label() || this.property() || 'Select one'),
  );
  protected readonly choices = computed(() => {
    const property = this.property();
    const values = (property && this.options()?.[property]) || [];
    return values.map((value) => ({ value, text: describe(value) + this.valueLabelSuffix() }));
  });

  protected choose(property: keyof PriceMotionView, value: string): void {
    this.cards.updateMotionView({ [property]: value });
  }
}

export const PriceMotionControlModule = [PriceMotionControlComponent] as const;

function describe(option: string): string {
  return inTitleCase(option === 'difference' ? 'price' : option.replace(/[^a-z\d',.]+/gi, ' '));
}

function inTitleCase(text: string): string {
  return Strings.capitalize(text.toLowerCase());
}
