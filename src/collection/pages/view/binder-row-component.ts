/*
 * Shows a binder entry as a list row and adds to the state of `BinderItem` where else its card is
 * owned. The lookups are provided by `BinderCardsComponent`, so the rows below it share one
 * instance instead of each making its own. What a click or press on the image does depends on
 * editing and on the selection.
 */
import { Component, computed, inject, input } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { checkmarkCircleOutline } from 'ionicons/icons';
import {
  CardIndicatorsComponent,
  CardListItemComponent,
  CardPriceComponent,
  CardSymbolComponent,
  SetImgComponent,
} from '#cards/components';
import { ControlQuantityComponent, QuantityExplanationComponent } from '#collection/components';
import { filterResultToCard } from '#collection/core';
import { BinderItem } from './binder-item';
import { OwnedLookups } from './owned-lookups';

@Component({
  selector: 'app-binder-row',
  imports: [
    CardIndicatorsComponent,
    CardListItemComponent,
    CardPriceComponent,
    CardSymbolComponent,
    ControlQuantityComponent,
    IonIcon,
    QuantityExplanationComponent,
    SetImgComponent,
  ],
  templateUrl: './binder-row-component.html',
  styleUrl: './binder-row-component.css',
})
export class BinderRowComponent extends BinderItem {
  readonly last = input(false);

  private readonly owned = inject(OwnedLookups);

  protected readonly inBinders = computed(() =>
    filterResultToCard(this.owned.ownedCards(), this.row(), { exact: this.owned.exact() }),
  );
  protected readonly inDecks = computed(() =>
    filterResultToCard(this.owned.ownedDeckCards(), this.row(), { exact: this.owned.exact() }),
  );
  protected readonly elsewhere = computed(() =>
    filterResultToCard(this.owned.ownedCardsOther(), this.row()),
  );

  constructor() {
    super();
    addIcons({ checkmarkCircleOutline });
  }

  protected imageClicked(): void {
    // Once a selection has begun in a locked binder of one's own, clicks go on toggling rows.
    // Otherwise they open the card.
    if (this.canSelect() && this.hasSelection()) this.entries().toggleSelected(this.row());
    else this.entries().openDetails(this.entry());
  }

  protected imagePressed(): void {
    // While editing, a press offers other printings. While locked it complements the click: the
    // first press starts a selection, and as clicks then toggle, a press becomes the way to open
    // the details.
    if (this.editing()) this.entries().showCardVersionSelect(this.row());
    else if (this.hasSelection()) this.entries().openDetails(this.entry());
    else this.entries().toggleSelected(this.row());
  }
}
