/*
 * Lays out card symbols, images, rows, panels and tiles in many combinations of their inputs, on
 * one set of sample cards. The whole template waits for the first card, then picks the others by
 * position. Events flow back into two signals: `quantity` for the tile with a counter and `log`
 * for the latest click or tap. Some pieces get hand-written objects or no card at all, to show how
 * they look with little data.
 */
import { Component, signal } from '@angular/core';
import { IonItemOption } from '@ionic/angular/ion-item-option';
import {
  CardBlockComponent,
  CardBlockPricesComponent,
  CardImgComponent,
  CardIndicatorsComponent,
  CardListItemComponent,
  CardPanelComponent,
  CardPriceComponent,
  CardSymbolComponent,
  DeckSummaryComponent,
  SetImgComponent,
} from '#cards/components';
import { sampleCards } from './sample-cards';

/**
 * One string of codes separated by single spaces. A code with slashes, such as `B/G/P`, has no
 * space inside and so stays one entry when the string is split.
 */
const CODES =
  'W U B R G C S 0 7 15 20 X 100 1000000 W/U B/G R/W 2/W 2/B P W/P G/P B/G/P HALF HR HW INFINITY T Q E PW CHAOS';

/**
 * The panels come from `all.slice(4, 10)`, six cards with `$index` 0 to 5. Their percentages run
 * 0, 7, 14 up to 35 and their quantities 1 to 6, so the last panel sits exactly at `quantityMax`.
 * The second panel is the active one and the third the selected one. The ids on rows and tiles
 * single out particular elements, so keep them when you reorder the sections.
 */
@Component({
  imports: [
    CardBlockComponent,
    CardBlockPricesComponent,
    CardImgComponent,
    CardIndicatorsComponent,
    CardListItemComponent,
    CardPanelComponent,
    CardPriceComponent,
    CardSymbolComponent,
    DeckSummaryComponent,
    IonItemOption,
    SetImgComponent,
  ],
  template: `
    @let all = cards();
    @if (all[0]; as card) {
      <section>
        <p><qv-card-symbol wrap [size]="26" [colors]="codes" /></p>
        <p><qv-card-symbol wrap interpolate="{T}, Pay {2/W} or {w/p}: Add {G}{G}." /></p>
        <p>
          @for (rarity of ['c', 'u', 'r', 'm', 's', 'bonus']; track rarity) {
            <qv-set-img [code]="card.set_code" [rarity]="rarity" />
          }
          <qv-set-img url="assets/img/mtg-set-symbol.svg" />
          <qv-card-indicators
            custom="low"
            nonfoil
            etched
            foil
            showAlchemy
            [card]="{ lang: 'ja', reserved: true, promo: true, games: ['arena'] }"
          />
          <qv-card-indicators custom="set" backgroundColor="primary" color="white" />
        </p>
        <qv-deck-summary
          side="start"
          prefix="Deck"
          format="standard"
          valueLabel="Worth"
          [record]="{ wins: 3, losses: 1, draws: 0 }"
          [colors]="['U', 'B']"
          [rarities]="{ common: 20, rare: 2, mythic: 1 }"
          [value]="12.5"
          [prices]="{ tix: 3, market: 321.6 }"
        />
        <p><qv-card-img fadeIn size="panel" [card]="card" /> <qv-card-img /></p>
      </section>

      <section id="rows">
        <qv-card-list-item id="plain" button active [card]="all[1]" (tap)="log.set('row')">
          <qv-card-price slot="end" [card]="all[1]" />
        </qv-card-list-item>
        <qv-card-list-item foil showImageEnd showSymbolsEnd [card]="all[2]" />
        <qv-card-list-item id="replaced" [card]="all[3]">
          <span slot="text">Own text</span>
          <span>Own second line</span>
        </qv-card-list-item>
        <qv-card-list-item
          #sliding
          id="sliding"
          [static]="false"
          [card]="{ name: 'A-Slider', games: ['arena'] }"
        >
          <button slot="end" (click)="sliding.toggleSlider()">Options</button>
          <ion-item-option slot="options-end" color="danger" (click)="log.set('delete')"
            >Delete</ion-item-option
          >
        </qv-card-list-item>
      </section>

      <section>
        @for (entry of all.slice(4, 10); track entry.id) {
          <qv-card-panel
            hoverEffect
            showControls
            [card]="entry"
            [percent]="$index * 7"
            [quantity]="$index + 1"
            [quantityMax]="6"
            [active]="$index === 1"
            [selected]="$index === 2"
          />
        }
      </section>

      <section class="tiles">
        <qv-card-block
          id="counter"
          button
          showControls
          showQuantities
          [card]="card"
          [quantity]="quantity()"
          (quantityChanged)="quantity.set(quantity() + $event)"
          (imageClicked)="log.set('tile')"
        />
        <qv-card-block
          id="hover"
          hoverEffect
          showControls
          showControlsOnHover
          showControlsSide="bottom"
          [card]="all[1]"
        />
        <qv-card-block foil [card]="all[2]"
          ><qv-card-block-prices slot="end" [card]="all[2]"
        /></qv-card-block>
        <qv-card-block violation [card]="all[3]" />
        <qv-card-block discouraged warning [card]="all[4]" />
        <qv-card-block discouraged custom [card]="all[5]" />
        <qv-card-block />
        <qv-card-block [fallbackImage]="false" [card]="broken" />
      </section>
      <output>{{ log() }}</output>
    }
  `,
  styles: `
    :host {
      display: flex;
      flex-wrap: wrap;
      align-content: start;
      gap: 24px;
      padding: 12px;
      overflow: auto;
    }
    section {
      flex: 1 1 340px;
      min-width: 0;
    }
    .tiles {
      display: flex;
      flex-basis: 100%;
      flex-wrap: wrap;
      align-items: end;
      gap: 24px 12px;
    }
    qv-card-img {
      width: 120px;
      height: 90px;
    }
    button {
      padding: 8px;
    }
  `,
})
export default class CardPiecesPage {
  /**
   * The template reads positions 0 to 9, so at least ten cards are needed; twelve leave two to
   * spare. The guard in the template checks only the first, and a shorter list would leave rows
   * and tiles without a card.
   */
  protected readonly cards = sampleCards(12);
  /**
   * Split once here, so the template binds the same array on each change detection instead of
   * making a new one.
   */
  protected readonly codes = CODES.split(' ');
  /**
   * The counter tile emits a change, not a new total, and the template adds it to this value: from
   * 5, an event of -1 gives 4. The tile shows the new number because the signal is bound back to
   * its `quantity` input.
   */
  protected readonly quantity = signal(5);
  /**
   * Keeps only the latest of `row`, `delete` and `tile`; a repeat of the same event leaves the
   * output as it was.
   */
  protected readonly log = signal('');
  /**
   * Has no picture of its own, only one on its single face. The tile that gets this card also
   * turns `fallbackImage` off, so no substitute is asked for.
   */
  protected readonly broken = {
    id: 'lost',
    name: 'Lost Picture',
    card_faces: [{ image_uris: { large: '/lost.jpg' } }],
  };
}
