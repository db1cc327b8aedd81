/*
 * Fills a card grid with 20,000 tiles made from a single search for at most 100 cards. The samples
 * are repeated under new ids, and the grid gets them as one array, inside the frame whose scroll
 * element it uses. Quantities come from the index alone, so they are the same on each run: tile 3
 * gets 0, tile 4 gets 4 and tile 8 gets 1.
 */
import { Component, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { map } from 'rxjs';
import { CardBlockComponent, CardBlockPricesComponent, CardGridModule } from '#cards/components';
import { type Card, type CardLike, CardSearchClient } from '#cards/core';
import { NamedRouterLink } from '#navigation';
import { MasterDetailComponent } from '#shell/frame';

/**
 * The samples recur in turn: with 100 of them, tiles 0 and 100 show the same card but are "card-0"
 * and "card-100". Tiles are tracked by id, so the copies must not share one.
 */
const repeat = (samples: readonly Card[]) =>
  Array.from({ length: 20_000 }, (_, i) => ({ ...samples[i % samples.length]!, id: `card-${i}` }));

/** 20,000 priced tiles for a benchmark. A real screen would load its cards while it is scrolled. */
@Component({
  imports: [
    CardBlockComponent,
    CardBlockPricesComponent,
    CardGridModule,
    MasterDetailComponent,
    NamedRouterLink,
  ],
  template: `
    <qv-master-detail #frame enabled name="Cards" [globalFooter]="false">
      <div slot="master">
        <qv-card-grid
          displayMode="visual"
          [cards]="cards()"
          [narrow]="false"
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
              size="medium"
              [card]="card"
              [foil]="!card.finishes?.includes('nonfoil')"
              [quantity]="index % 3 ? index % 7 : 0"
              [showHeader]="false"
              [namedRouterLink]="['cards', index]"
            >
              <qv-card-block-prices slot="end" [card]="card" />
            </qv-card-block>
          </ng-template>
        </qv-card-grid>
      </div>
    </qv-master-detail>
  `,
  host: { class: 'ion-page' },
})
export default class CardGridPage {
  protected readonly byId = (_index: number, card: CardLike) => card.id;
  /**
   * The grid has an empty list until the search replies, then receives all tiles at once.
   */
  protected readonly cards = toSignal(
    inject(CardSearchClient)
      .getCardsPost(1, { limit: 100 })
      .pipe(map(({ docs }) => repeat(docs))),
    { initialValue: [] },
  );
}
