import { booleanAttribute, Component, computed, input } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import type { Nil } from '#util';

export interface CardGroupHeading {
  name?: string | Nil;
  description?: string | Nil;
  quantity?: number | Nil;
  /** The mana value shown beside the name. */
  cmc?: number | string | Nil;
  cmcPrefix?: string | Nil;
}

/** Grouped like this, a group's mana value is its name already, or says nothing. */
const MODES_WITHOUT_MANA_VALUE = ['cost', 'mana value', 'date'];

/** The line above a group of cards. Pages listen to clicks on the element itself. */
@Component({
  selector: 'qv-card-group-header',
  imports: [IonIcon],
  templateUrl: './card-group-header-component.html',
  styleUrl: './card-group-header-component.css',
  host: { '[class.separated]': 'separator()' },
})
export class CardGroupHeaderComponent {
  readonly group = input<CardGroupHeading | Nil>();
  /** A label to show in place of the group's name and quantity. */
  readonly label = input<string | Nil>();
  readonly quantity = input<number | string | Nil>();
  /** The description to show for a group that has none of its own. */
  readonly description = input<string | Nil>();
  /** A word after the quantity, inside its badge. */
  readonly prefix = input<string | Nil>();
  readonly suffix = input<string | Nil>();
  readonly showQuantity = input<boolean | Nil>();
  /** What the list is grouped by. */
  readonly mode = input<string | Nil>();
  /** The side on which the badge stands. */
  readonly side = input<'start' | 'end'>('start');
  readonly separator = input(false, { transform: booleanAttribute });
  readonly button = input(false, { transform: booleanAttribute });
  /** Whether the group is open, where the button folds it. */
  readonly expanded = input<boolean>();
  /** The page registers the icon that it names. */
  readonly buttonIcon = input<string | Nil>();
  readonly buttonIconColor = input<string | Nil>();

  protected readonly badge = computed(() => {
    const quantity = this.quantity() ?? this.group()?.quantity;
    if (this.showQuantity() === false || quantity == null) return '';
    return `${quantity} ${this.prefix() ?? ''}`.trim();
  });

  protected readonly manaValue = computed(() => {
    const { name, cmc, cmcPrefix } = this.group() ?? {};
    const mode = this.mode();
    const fits =
      mode && !MODES_WITHOUT_MANA_VALUE.includes(mode) && name?.toLowerCase() !== 'lands';
    return fits && cmc != null ? `${cmcPrefix || 'MV:'} ${cmc}` : '';
  });
}
