/*
 * Runs the shared card services against live search results. Each page of results is appended to
 * the `cards` signal, which feeds both the upper part and the endless list. The upper part stays
 * out of the template until a first card exists, because its buttons, synergy row and menus work
 * on `cards()[0]`. Fetching happens in `loadMore` alone, so even the first page waits for the
 * scroller's `scrolled` event. The buttons hand the card, or an enriched copy of it, to the
 * injected services.
 */
import { Component, inject, signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonContent } from '@ionic/angular/ion-content';
import { map, of } from 'rxjs';
import {
  CardActionsService,
  CardGroupHeaderComponent,
  CardListItemComponent,
  CardListItemPricesComponent,
  CardSynergyListItemComponent,
  CardTypesChartSource,
  CardViewerService,
  InfiniteScrollComponent,
  PriceMotionControlComponent,
  SetActionsService,
} from '#cards/components';
import { type Card, CardSearchClient, CardsQuery } from '#cards/core';
import { ChartComponent, mediaSignal } from '#ui';

/**
 * Sent as `limit` with each request; 12 cards make one full page.
 */
const PAGE_SIZE = 12;

/** The viewer, the menus and the pieces of card lists, over the cards that the URL's query finds. */
@Component({
  imports: [
    CardGroupHeaderComponent,
    CardListItemComponent,
    CardListItemPricesComponent,
    CardSynergyListItemComponent,
    ChartComponent,
    InfiniteScrollComponent,
    IonButton,
    IonContent,
    PriceMotionControlComponent,
  ],
  template: `
    <ion-content>
      @if (cards()[0]; as card) {
        <nav>
          <ion-button (click)="viewer.viewFullImage({ id: card.id }, { event: $event })"
            >View</ion-button
          >
          <ion-button (click)="viewer.viewFullImage(card, { backdropDismiss: false })"
            >View and stay</ion-button
          >
          <ion-button (click)="actions.showCardMenu(forSale(card), $event)">Card menu</ion-button>
          <ion-button (click)="sell(card)">Sell</ion-button>
          <ion-button
            (click)="
              sets.showActionsMenu({ code: card.set_code!, name: card.set_name!, card_count: 300 })
            "
            >Set menu</ion-button
          >
        </nav>
        <section>
          <div>
            <qv-price-motion-control
              property="metric"
              label="Metric"
              valueLabelSuffix=" +/-"
              [options]="{ metric: ['percent', 'difference'] }"
              [value]="view()?.metric"
            />
            <qv-card-synergy-list-item
              lines="own"
              [synergy]="{ oracle_ids: [], score: 2, cards: cards().slice(0, 3) }"
              [source]="card"
              (cardClicked)="viewer.viewFullImage($event)"
              (scoreClicked)="note.set('score')"
            />
            <qv-card-group-header
              separator
              button
              suffix=" (main)"
              mode="type"
              [group]="{ name: 'Creatures', quantity: 22, cmc: 2.4 }"
              (click)="note.set('header')"
            />
            <output>{{ note() }}</output>
          </div>
          <qv-chart [chart]="types" />
        </section>
      }
      <qv-card-group-header
        label="All cards"
        description="As far as they are loaded"
        prefix="cards"
        [quantity]="cards().length"
      />
      <qv-infinite-scroll threshold="100px" (scrolled)="loadMore($event.target)">
        @for (card of cards(); track card.id) {
          <qv-card-list-item [card]="card">
            <qv-card-list-item-prices slot="end" [card]="card" [narrow]="narrow()" />
          </qv-card-list-item>
        }
        <p slot="loading">Loading</p>
      </qv-infinite-scroll>
    </ion-content>
  `,
  styles: `
    :host {
      flex: 1;
    }
    section {
      display: grid;
      grid-template-columns: repeat(auto-fit, minmax(320px, 1fr));
    }
    qv-price-motion-control,
    nav {
      margin: 8px 16px;
    }
    qv-chart {
      max-width: 480px;
    }
  `,
})
export default class CardMenusPage {
  private readonly client = inject(CardSearchClient);
  /**
   * A snapshot is taken once, at construction, so each page of results belongs to the same query
   * even if the URL's parameters change later.
   */
  private readonly query = inject(ActivatedRoute).snapshot.queryParams;
  /**
   * The last page asked for, with 0 meaning none yet. It moves when a request leaves, not when the
   * answer comes.
   */
  private page = 0;

  protected readonly viewer = inject(CardViewerService);
  protected readonly actions = inject(CardActionsService);
  protected readonly sets = inject(SetActionsService);
  protected readonly cards = signal<Card[]>([]);
  /**
   * Holds the latest event from the pieces, `score` or `header`, for the output element.
   */
  protected readonly note = signal('');
  protected readonly narrow = mediaSignal('<md');
  /**
   * Undefined until the store emits, since `toSignal` gets no initial value; hence the `?.` in the
   * template.
   */
  protected readonly view = toSignal(
    inject(CardsQuery)
      .select()
      .pipe(map(({ motion }) => motion.view)),
  );
  /**
   * Fixed counts that add up to 60 and don't depend on the cards loaded. `of` emits them once and
   * completes.
   */
  protected readonly types = new CardTypesChartSource(
    of({ Land: 24, Creature: 22, Instant: 9, Sorcery: 5 }),
  );

  /**
   * Fetches the next page and reports back to the scroller that asked. With full pages the list
   * grows from 0 to 12 to 24 cards.
   */
  protected loadMore(scroll: InfiniteScrollComponent): void {
    // The increment comes first, so the first request is for page 1. `limit` stands after the
    // spread and wins over one in the URL: `?limit=50` still asks for 12.
    this.client.getCardsPost(++this.page, { ...this.query, limit: PAGE_SIZE }).subscribe((page) => {
      // A new array is needed here: pushing into the old one would keep the same reference, and
      // the signal would not notify its readers.
      this.cards.update((cards) => [...cards, ...page.docs]);
      // The last page passes false here, so the scroller learns that nothing follows before it is
      // told that this load is complete.
      scroll.enable(page.hasNextPage);
      scroll.complete();
    });
  }

  /** The sample catalogue knows no vendor's products. */
  protected forSale(card: Card): Card {
    const url = 'https://shop.test/';
    const purchase_uris = { cardhoarder: url, cardkingdom: url, cardmarket: url, tcgplayer: url };
    // Works on a copy, so the card inside the `cards` signal keeps its own data. The links come
    // after the spread and replace those the card may have.
    return { ...card, purchase_uris, cardkingdom_id: 7 };
  }

  /**
   * Opens the bulk menu with two entries made from one card: two nonfoil copies that went through
   * `forSale`, and one foil copy that did not. The second one's name is markup, which shows how
   * the menu prints such text.
   */
  protected sell(card: Card): Promise<void> {
    const unknown = {
      ...card,
      name: '<img src=x onerror=alert(1)>',
      quantity: 1,
      details: { finish: 'foil' as const },
    };
    const known = { ...this.forSale(card), quantity: 2, details: { finish: 'nonfoil' as const } };
    return this.actions.showBulkPurchaseMenu([known, unknown], { showSellOptions: true });
  }
}
