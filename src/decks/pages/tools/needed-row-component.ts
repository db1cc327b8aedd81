/*
 * Shows one card that a deck still needs, as a row that can be selected, given another printing or
 * set to another quantity. The row stores no choice itself: it finds its entry in the selection of
 * DeckToolsState and sends every change back through select. The state then holds a new selection,
 * from which the row and its highlight are derived again. While nothing is selected, the template
 * falls back to the needed card.
 */
import { AsyncPipe } from '@angular/common';
import { Component, computed, inject, input } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { close } from 'ionicons/icons';
import { CardIndicatorsComponent, CardListItemComponent, SetImgComponent } from '#cards/components';
import { ControlQuantityComponent, QuantityExplanationComponent } from '#collection/components';
import {
  type CollectionIndexResult,
  IndexCountPipe,
  IndexFilterPipe,
  OwnedCardsPipe,
} from '#collection/core';
import { CardPickerService } from '#search/picker';
import { StopClickDirective } from '#ui';
import { DeckToolsState } from './deck-tools-state';
import { type NeededCard, type NeedList, toNeededCard, withSelected } from './needed-cards';

/** One needed card. Selected, it shows the printing and the number of copies that were chosen. */
@Component({
  selector: 'app-needed-row',
  imports: [
    AsyncPipe,
    CardIndicatorsComponent,
    CardListItemComponent,
    ControlQuantityComponent,
    IndexCountPipe,
    IndexFilterPipe,
    IonButton,
    IonIcon,
    OwnedCardsPipe,
    QuantityExplanationComponent,
    SetImgComponent,
    StopClickDirective,
  ],
  template: `
    @let card = selected() ?? needed();
    @let finish = card.details.finish;
    @let isShort = !selected() || needed().quantity > card.quantity;
    @let used = needed() | indexCount: deckInventory();
    <qv-card-list-item
      button
      imageFadeIn
      lines="none"
      [card]="card"
      [active]="!!selected()"
      [cached]="cached()"
      [foil]="finish !== 'nonfoil'"
      [showSymbols]="false"
      (click)="select(card)"
      (imageClicked)="updateMissingWantedVersion(card)"
    >
      <qv-set-img slot="details" size="14" [code]="card.set_code" [rarity]="card.rarity" />
      <qv-card-indicators
        slot="details"
        [custom]="card.set_code?.toUpperCase() + ' #' + card.collector_number"
        [foil]="finish === 'foil'"
        [etched]="finish === 'etched'"
      />
    </qv-card-list-item>
    <qv-control-quantity
      stopClick
      quantityMin="1"
      quantityTooltipTitle="Your collection"
      quantityTooltipPosition="left"
      quantityTooltipHoverDelay="500"
      [card]="card"
      [quantity]="card.quantity"
      [showAdd]="!!selected()"
      [showReduce]="!!selected()"
      [isMissing]="list() === 'missing' && isShort"
      [isWanted]="list() === 'wanted' && isShort"
      [isCustom]="used > 0"
      [quantityTooltipTemplate]="explanation"
      (quantityChanged)="updateMissingWantedQuantity($event)"
    />
    @if (selected()) {
      <ion-button
        fill="clear"
        color="danger"
        [attr.aria-label]="'Remove ' + card.name + ' from the selection'"
        (click)="select(null)"
      >
        <ion-icon slot="icon-only" name="close" aria-hidden="true" />
      </ion-button>
    }

    <ng-template #explanation>
      <qv-quantity-explanation
        [card]="needed()"
        [suffix]="'to build this deck' + (used ? ' without swapping cards' : '')"
        [quantitiesCollected]="needed() | ownedCards: state.ownedCards$ | async"
        [quantitiesUsed]="needed() | indexFilter: deckInventory()"
        [quantityMissing]="copiesIn('missing')"
        [quantityNeeded]="copiesIn('wanted')"
        [quantityUsed]="used"
      />
    </ng-template>
  `,
  styles: `
    :host {
      display: flex;
      align-items: center;
      margin-inline: var(--q-1);
      padding-inline-end: var(--q-2);
      border-radius: var(--q-round-m);
    }
    :host(.selected) {
      background: var(--q-lifted);
    }
    qv-card-list-item {
      flex: 1;
      min-width: 0;
    }
    ion-button {
      margin-inline: 0 calc(-1 * var(--q-2));
    }
  `,
  host: { '[class.selected]': '!!selected()' },
})
export class NeededRowComponent {
  readonly needed = input.required<NeededCard>();
  readonly list = input.required<NeedList>();
  /**
   * Undefined until the parent's inventory has arrived.
   */
  readonly deckInventory = input<CollectionIndexResult>();
  readonly cached = input(false);

  private readonly cardPicker = inject(CardPickerService);
  protected readonly state = inject(DeckToolsState);
  /**
   * Undefined means not selected, which also hides the buttons for quantity and removal.
   */
  protected readonly selected = computed(() => this.findIn(this.state.selection()[this.list()]));

  constructor() {
    addIcons({ close });
  }

  /**
   * A card replaces this row's earlier entry in the same list, and null removes it. The other list
   * is left alone, so a card that is both missing and wanted can be selected in each separately.
   * The key is the needed card's oracle_id, which stays the same when another printing is chosen.
   */
  protected select(card: NeededCard | null): void {
    const { state } = this;
    state.setMissingWantedSelected(
      withSelected(state.selection(), this.list(), this.needed().oracle_id, card),
    );
  }

  /**
   * Takes a difference, not a new total: a quantity of 3 and a step of -1 give 2. The result stops
   * at 0 and has no upper limit here, so more copies than needed can be selected. An entry with 0
   * copies stays in the selection, but bulkCardsOf leaves it out. Without a selected card the step
   * is ignored.
   */
  protected updateMissingWantedQuantity(step: number): void {
    const card = this.selected();
    if (card) this.select({ ...card, quantity: Math.max(card.quantity + step, 0) });
  }

  /**
   * Also works on a row that is not selected yet: choosing a printing selects it with the needed
   * quantity.
   */
  protected async updateMissingWantedVersion(card: NeededCard): Promise<void> {
    const { finish } = card.details;
    const result = await this.cardPicker.chooseCardVersion(card.oracle_id, {
      showFinishSelect: true,
      showIndicators: true,
      showPrices: true,
      initialSelection: card,
      initialFinish: finish,
    });
    // Leaving the dialog without a choice keeps the selection as it was.
    if (!result?.selected) return;
    // Rebuilding the card drops the deck entry's refId, zone and other details. The quantity is
    // the one from before the dialog opened, and the old finish stays if the dialog returns none.
    this.select(toNeededCard(result.selected, card.quantity, result.finish ?? finish));
  }

  /**
   * Reads what the deck needs, not what was selected, so the explanation does not change with the
   * selection. Gives 0 while the lists are still undefined or when the card is not in that list.
   */
  protected copiesIn(list: NeedList): number {
    return this.findIn(this.state.needed()?.[list])?.quantity ?? 0;
  }

  /**
   * Compares oracle_id because a selected printing can have another id than the needed one. One
   * match is enough, as withSelected keeps each card once in a list.
   */
  private findIn(cards: readonly NeededCard[] | undefined): NeededCard | undefined {
    return cards?.find(({ oracle_id }) => oracle_id === this.needed().oracle_id);
  }
}
