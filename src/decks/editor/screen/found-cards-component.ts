/*
 * Feeds one card grid from either of two sources, the paged search results or the recommendations,
 * whichever the search names as its visible list. State and total are brought into one shape so
 * that the template needn't tell the sources apart. Further pages are loaded from the search
 * results only, when the scroll component asks for them.
 */
import { Component, computed, inject, input } from '@angular/core';
import {
  CardGridComponent,
  CardGroupHeaderComponent,
  DefaultTemplateDirective,
  InfiniteScrollComponent,
} from '#cards/components';
import { DecksQuery } from '#decks/core';
import { signalOf } from '#platform';
import type { MasterDetailComponent } from '#shell/frame';
import { LoadingSpinnerComponent, NotificationBlockComponent, RequestFailedComponent } from '#ui';
import type { RowCard } from '../controller/zone-card';
import { DeckView } from '../page/deck-view';
import type { DeckSearch } from '../search/deck-search';
import { DeckActiveZoneCardComponent } from '../zones/deck-active-zone-card-component';

/** With fewer cards in main there is too little to base recommendations on. */
const FEW_CARDS = 5;

/** The search results or the recommendations, as rows that add to the active zone. */
@Component({
  selector: 'qv-found-cards',
  imports: [
    CardGridComponent,
    CardGroupHeaderComponent,
    DeckActiveZoneCardComponent,
    DefaultTemplateDirective,
    InfiniteScrollComponent,
    LoadingSpinnerComponent,
    NotificationBlockComponent,
    RequestFailedComponent,
  ],
  templateUrl: './found-cards-component.html',
  styles: `
    :host {
      display: block;
    }
    qv-notification-block {
      text-align: center;
    }
    .next-page {
      display: grid;
      align-content: center;
      height: 160px;
    }
  `,
})
export class FoundCardsComponent {
  readonly search = input.required<DeckSearch>();
  readonly frame = input.required<MasterDetailComponent>();

  private readonly searchDisplayMode = signalOf(inject(DecksQuery).selectSearchDisplayMode$);

  protected readonly view = inject(DeckView);
  protected readonly gridOptions = { heightAdjust: { visual: 42 } };
  /**
   * Ties a row to its card's `refId` instead of its position, so rows that stay in the list keep
   * their elements when others come or go.
   */
  protected readonly trackByRefId = (_index: number, { refId }: RowCard) => refId;
  protected readonly isRecs = computed(() => this.search().visibleList() === 'recs');
  /**
   * The recommendations arrive as one object, while the results keep separate signals. Reading
   * those in here makes the source follow each of them.
   */
  protected readonly source = computed(() => {
    const { results, recommended } = this.search();
    return this.isRecs() ? recommended() : { state: results.state(), total: results.total() };
  });
  /**
   * Counts that aren't there yet are taken as 0, so this is true at first. Four cards in main
   * still count as few, five don't.
   */
  protected readonly isJustStarted = computed(() => (this.view.counts()?.main ?? 0) < FEW_CARDS);
  /**
   * "default" means the deck's own mode. The check for stacks comes after that step, so it catches
   * stacks from either origin and shows them as "visual".
   */
  protected readonly displayMode = computed(() => {
    const chosen = this.searchDisplayMode();
    const mode = chosen === 'default' ? this.view.displayMode() : chosen;
    return mode === 'stacks' ? 'visual' : mode;
  });

  /**
   * Also called when there is nothing more to load. `complete()` therefore stands outside the
   * condition: without it the scroll component would not learn that its request is over. It waits
   * for the page, if one is loaded.
   */
  protected async loadMore(scroll: InfiniteScrollComponent): Promise<void> {
    if (this.search().results.state() === 'more') await this.search().results.loadNextPage();
    scroll.complete();
  }
}
