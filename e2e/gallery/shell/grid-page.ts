/*
 * Lays out up to any requested number of cards in a grid inside the page frame, with one template
 * for each display mode. A small sample from the back end is repeated to reach the count, so long
 * lists need one request. The frame tells the grid its scroll element and whether a side panel
 * narrows it, while the size buttons write to the shared column store. Visual blocks derive their
 * quantity from the index: 8 gives 1, while 9 and 14 give 0.
 */
import { Component, computed, inject, signal } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import {
  COLUMN_SIZES,
  ColumnSizeService,
  MasterDetailComponent,
  MasterDetailPage,
} from '#shell/frame';
import { NamedRouterLink } from '#navigation';
import {
  CardBlockComponent,
  CardBlockPricesComponent,
  CardGridModule,
  CardListItemComponent,
  CardPanelComponent,
  CardPriceComponent,
} from '#cards/components';
import type { CardLike } from '#cards/core';
import { sampleCards } from '../sample-cards';

/** Cards in the real page frame. The query parameters `count` and `mode` set it up. */
@Component({
  selector: 'app-grid',
  imports: [
    CardBlockComponent,
    CardBlockPricesComponent,
    CardGridModule,
    CardListItemComponent,
    CardPanelComponent,
    CardPriceComponent,
    MasterDetailComponent,
    NamedRouterLink,
  ],
  template: `
    <qv-master-detail #frame name="Cards" [globalFooter]="false">
      <div slot="master">
        <nav>
          @for (size of sizes; track size) {
            <button (click)="columns.store$.update({ columnSize: size })">{{ size }}</button>
          }
          <output>{{ grid.dimensions().columns }}</output>
        </nav>
        <qv-card-grid
          #grid
          [cards]="cards()"
          [displayMode]="params['mode'] ?? 'visual'"
          [narrow]="frame.isPanelVisible()"
          [scrollContainer]="frame.scrollElement()"
          [options]="{ heightAdjust: { visual: 32 } }"
          [trackByFn]="byId"
        >
          <ng-template let-card let-index="index" [visualTemplate]="cards()">
            <qv-card-block
              button
              hoverEffect
              imageFadeIn
              shadowEffect
              showQuantities
              [size]="frame.isMobile() ? 'small' : 'medium'"
              [card]="card"
              [active]="open() === card.id"
              [foil]="!card.finishes?.includes('nonfoil')"
              [quantity]="index % 3 ? index % 7 : 0"
              [showHeader]="false"
              [namedRouterLink]="['cards', index]"
              (click)="open.set(card.id)"
            >
              <qv-card-block-prices slot="end" [card]="card" />
            </qv-card-block>
          </ng-template>
          <ng-template let-card [arenaTemplate]="cards()">
            <qv-card-panel [card]="card" [quantity]="1" />
          </ng-template>
          <ng-template let-card [listTemplate]="cards()">
            <qv-card-list-item
              button
              [card]="card"
              [active]="open() === card.id"
              (click)="open.set(card.id)"
            >
              <span slot="details">{{ card.card_faces?.[0]?.type_line }}</span>
              <qv-card-price slot="end" [card]="card" />
            </qv-card-list-item>
          </ng-template>
        </qv-card-grid>
      </div>
    </qv-master-detail>
  `,
  styles: `
    nav > * {
      margin: 8px;
      padding: 8px;
    }
  `,
})
export default class GridPage extends MasterDetailPage {
  /**
   * A snapshot is read once, when the page is built. A later change of count or mode has no effect
   * on an instance that the router keeps.
   */
  protected readonly params = inject(ActivatedRoute).snapshot.queryParams;
  protected readonly columns = inject(ColumnSizeService);
  protected readonly sizes = COLUMN_SIZES;
  /**
   * The id of the card clicked last. The visual and the list template compare it with their own
   * card to mark the active one, so the mark survives a change between those two modes.
   */
  protected readonly open = signal<string | undefined>(undefined);
  /**
   * Tracks by id because the computed below makes new card objects on each run, which would all
   * look new if compared by reference.
   */
  protected readonly byId = (_index: number, card: CardLike) => card.id;

  /**
   * Has to be called in a field initializer, since it injects the client. The 100 is an upper
   * limit, and the code below works with whatever number arrives.
   */
  private readonly samples = sampleCards(100);
  /**
   * Repeats the samples up to the wanted count and overwrites each id to keep the ids unique. With
   * 100 samples and no count there are 200 cards, and card-130 is a copy of sample 30.
   */
  protected readonly cards = computed(() => {
    const samples = this.samples();
    // Gives 0 while the samples are still empty. Otherwise the modulo below would divide by zero
    // and the spread would yield cards with nothing but an id.
    const length = samples.length && Number(this.params['count'] ?? 200);
    return Array.from({ length }, (_, i) => ({ ...samples[i % samples.length]!, id: `card-${i}` }));
  });
}
