import {
  booleanAttribute,
  Component,
  computed,
  EventEmitter,
  input,
  Output,
  output,
} from '@angular/core';
import {
  CARD_ASSETS,
  CardNameComponent,
  type CardNameMode,
  CardSymbolComponent,
  claimEvent,
  SetImgComponent,
  stepLabel,
  wholeNumber,
} from '#cards/components';
import { type CardLike, isArenaOnly } from '#cards/core';
import { QuantityIndicatorComponent } from '#collection/components';
import { DomEvents, type Nil } from '#util';

/**
 * A card as one low row: its quantity between a minus and a plus, its name and its cost. The host
 * listens to clicks on the element, and fills the slots "quantity", "suffix" and "end".
 */
@Component({
  selector: 'qv-card-compact',
  imports: [CardNameComponent, CardSymbolComponent, QuantityIndicatorComponent, SetImgComponent],
  templateUrl: './card-compact-component.html',
  styleUrl: './card-compact-component.css',
  host: { '[class.selected]': 'selected()', '[class.hoverable]': 'hoverEffect()' },
})
export class CardCompactComponent {
  readonly card = input<CardLike | Nil>();
  /** Shown instead of the name. */
  readonly text = input<string | Nil>();
  readonly name = input<CardNameMode | Nil>();
  readonly quantity = input<number | null, unknown>(null, { transform: wholeNumber });
  /** 0 and -1 mean no limit. */
  readonly quantityMin = input(0);
  /** -1 means no limit; 0 allows no adding. */
  readonly quantityMax = input(-1);
  readonly showAdd = input(true, { transform: booleanAttribute });
  readonly showRemove = input(true, { transform: booleanAttribute });
  readonly showControls = input(false, { transform: booleanAttribute });
  readonly showQuantity = input(true, { transform: booleanAttribute });
  readonly selected = input(false, { transform: booleanAttribute });
  readonly hoverEffect = input(false, { transform: booleanAttribute });

  readonly quantityChanged = output<1 | -1>();
  // An emitter, since it tells whether anybody listens.
  @Output() readonly quantityClicked = new EventEmitter<number>();

  protected readonly arenaLogo = CARD_ASSETS.arenaLogo;
  protected readonly stepLabel = stepLabel;
  protected readonly isDigital = computed(() => isArenaOnly(this.card() ?? {}));
  private readonly copies = computed(() => this.quantity() ?? 0);
  protected readonly canRemove = computed(
    () => this.showRemove() && (this.quantityMin() <= 0 || this.copies() > this.quantityMin()),
  );
  protected readonly canAdd = computed(
    () => this.quantityMax() < 0 || this.copies() < this.quantityMax(),
  );

  protected consumeEvent(event: Event): void {
    DomEvents.stopPropagation(event);
  }

  protected handleQuantityChanged(step: 1 | -1): void {
    if (step > 0 ? this.canAdd() : this.canRemove()) this.quantityChanged.emit(step);
  }

  protected handleQuantityClicked(event: Event): void {
    if (this.showControls()) claimEvent(event, this.quantityClicked, this.copies());
  }
}
