/*
 * Turns a card's colours into the tints of a bar, and routes taps on the bar and its badges. The
 * colour key is computed from the chosen field, and the two tints follow from the key. A tap on a
 * badge becomes a quantity change if somebody listens for one, and otherwise goes the way of a tap
 * on the card. The limit signals decide whether a change is let through.
 */
import { booleanAttribute, Component, computed, EventEmitter, input, Output } from '@angular/core';
import { IonRippleEffect } from '@ionic/angular/ion-ripple-effect';
import type { CardLike } from '#cards/core';
import { DomEvents, type Nil } from '#util';
import { CardNameComponent, type CardNameMode } from '../name';
import { stepLabel } from '../quantity';
import { SetImgComponent } from '../set-img';
import { CARD_ASSETS, claimEvent, wholeNumber } from '../shared';
import { CardSymbolComponent } from '../symbol';

/** A card as a slim bar in its colours, with a share, a count and an add button beside it. */
@Component({
  selector: 'qv-card-panel',
  imports: [CardNameComponent, CardSymbolComponent, IonRippleEffect, SetImgComponent],
  templateUrl: './card-panel-component.html',
  styleUrl: './card-panel-component.css',
})
export class CardPanelComponent<C extends CardLike = CardLike> {
  readonly card = input<C | Nil>();
  readonly name = input<CardNameMode | Nil>();
  /** Shown instead of the name. */
  readonly text = input<string | Nil>();
  /** "colors" or "color_identity". */
  readonly colorField = input<string | Nil>('colors');
  readonly active = input(false, { transform: booleanAttribute });
  readonly selected = input(false, { transform: booleanAttribute });
  readonly hoverEffect = input(false, { transform: booleanAttribute });
  /**
   * Null stays null, so that no share can be told from a share of 0.
   */
  readonly percent = input(null, {
    transform: (value: unknown) => (value == null ? null : wholeNumber(value)),
  });
  readonly percentText = input<string | Nil>();
  /**
   * The transform does not run on the default, so the count is null until something is bound.
   */
  readonly quantity = input<number | null, unknown>(null, { transform: wholeNumber });
  readonly quantityText = input<string | Nil>();
  /** 0 and -1 mean no limit. */
  readonly quantityMin = input<number | Nil>();
  /** -1 means no limit. 0 dims the add button, which works all the same. */
  readonly quantityMax = input<number | Nil>();
  readonly showControls = input(false, { transform: booleanAttribute });
  /** Lets the count be tapped although there is no add button. */
  readonly quantityControlEnabled = input(false, { transform: booleanAttribute });
  readonly quantityControlInverted = input(false, { transform: booleanAttribute });

  // Emitters, since they tell whether anybody listens.
  @Output() readonly cardClicked = new EventEmitter<C>();
  @Output() readonly quantityChanged = new EventEmitter<number>();

  /** "w", "ur", "gold" for three colours or more, and "c" for none. */
  readonly colorKey = computed(() => {
    // Any value but "color_identity", null included, reads the colours.
    const field = this.colorField() === 'color_identity' ? 'color_identity' : 'colors';
    const colors = this.card()?.[field] ?? [];
    // The letters keep the order they have on the card: W and U give "wu", three letters give
    // "gold", and an empty list falls through to "c".
    return colors.length > 2 ? 'gold' : colors.join('').toLowerCase() || 'c';
  });
  protected readonly tints = computed(() => {
    // A bar has two ends: "wu" gives w and u, while a key of one letter such as "g" gives that
    // letter twice.
    const key = this.colorKey() === 'gold' ? 'm' : this.colorKey();
    return [key.at(0), key.at(-1)].map((color) => `var(--q-mana-${color}, transparent)`);
  });

  protected readonly arenaLogo = CARD_ASSETS.arenaLogo;
  protected readonly stepLabel = stepLabel;
  /**
   * True only if arena is the single game in the list, as a second one would change the joined
   * text.
   */
  protected readonly isDigital = computed(() => this.card()?.games?.join() === 'arena');
  protected readonly isAdjustable = computed(
    () => this.showControls() || this.quantityControlEnabled(),
  );
  /**
   * An unknown count is taken as 0, so a minimum of 1 is already reached then.
   */
  protected readonly isAtMinimum = computed(() => {
    const min = this.quantityMin();
    return !!min && min !== -1 && (this.quantity() ?? 0) <= min;
  });
  protected readonly isAtMaximum = computed(() => {
    const max = this.quantityMax();
    return !!max && max !== -1 && (this.quantity() ?? 0) >= max;
  });

  handleCardClicked(event: Event): void {
    // Without a card there is nothing to emit, and the event is left alone.
    const card = this.card();
    if (card) claimEvent(event, this.cardClicked, card);
  }

  handleQuantityChanged(event: Event, change: 1 | -1): void {
    if (!this.quantityChanged.observed) return this.handleCardClicked(event);
    // From here on the tap belongs to the badge, even if a limit then swallows it. Otherwise a tap
    // at the limit would reach the elements around it.
    DomEvents.stopPropagation(event);
    if (!this.isAdjustable() || (change < 0 ? this.isAtMinimum() : this.isAtMaximum())) return;
    this.quantityChanged.emit(this.quantityControlInverted() ? -change : change);
  }

  /**
   * Longer numbers get smaller text: 10 is normal, 11 to 100 are medium, and 101 is small.
   */
  protected textSize(value: number | null): string {
    if (value === null || value <= 10) return 'normal';
    return value > 100 ? 'small' : 'medium';
  }
}

export const CardPanelModule = [CardPanelComponent] as const;
