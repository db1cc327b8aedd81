/*
 * Offers the choices for one property of the price movers' view and sends the chosen one to the
 * cards service. Nothing is drawn until both the options and the property are bound. The texts are
 * derived from the raw values for display, while the update carries the value itself.
 */
import { Component, computed, inject, input } from '@angular/core';
import { CardsService, type PriceMotionOptions, type PriceMotionView } from '#cards/core';
import { ChoiceComponent } from '#ui';
import { type Nil, Strings } from '#util';

/** Chooses one part of the price movers' view. The element is its drop-down's box: style it. */
@Component({
  selector: 'qv-price-motion-control',
  imports: [ChoiceComponent],
  template: `
    @if (options() && property(); as field) {
      <qv-choice
        [label]="name()"
        [placeholder]="placeholder()"
        [options]="options()?.[field] ?? []"
        [textOf]="textOf()"
        [value]="value()"
        (chosen)="choose(field, $event)"
      />
    }
  `,
  styles: `
    :host {
      display: flex;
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
  readonly placeholder = input('Select one');
  /** Follows the text of every choice. */
  readonly valueLabelSuffix = input('');

  /**
   * An empty label falls back to the property's own name, and that to the general prompt.
   */
  protected readonly name = computed(() =>
    inTitleCase(this.label() || this.property() || 'Select one'),
  );
  /**
   * A new suffix yields a new function, which is how the drop-down learns that its texts have
   * changed.
   */
  protected readonly textOf = computed(() => {
    const suffix = this.valueLabelSuffix();
    return (value: string) => describe(value) + suffix;
  });

  protected choose(property: keyof PriceMotionView, value: string): void {
    // The update names just the one property that was chosen.
    this.cards.updateMotionView({ [property]: value });
  }
}

export const PriceMotionControlModule = [PriceMotionControlComponent] as const;

function describe(option: string): string {
  // A run of other characters becomes one space, so "top_1,000" is read as "top 1,000" before it
  // is capitalized.
  return inTitleCase(option === 'difference' ? 'price' : option.replace(/[^a-z\d',.]+/gi, ' '));
}

function inTitleCase(text: string): string {
  return Strings.capitalize(text.toLowerCase());
}
