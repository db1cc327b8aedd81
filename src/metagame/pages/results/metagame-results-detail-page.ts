/*
 * Shows one tournament result, picked by the id in the route. The id drives the first request; the
 * finishers of its result give the colour statistics, the choice of columns and the ids of the
 * featured cards, which in turn drive a second request for the card records. Links to decks keep
 * the event open beside the deck where there is room, and setReturnRoute lets the overview page
 * reopen it otherwise.
 */
import { Component, computed, inject } from '@angular/core';
import { rxResource } from '@angular/core/rxjs-interop';
import { RouterLink, RouterLinkActive, type Routes } from '@angular/router';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { ribbon } from 'ionicons/icons';
import { filter, map, of } from 'rxjs';
import { CardImgComponent, CardSymbolComponent } from '#cards/components';
import { type CardLike, CardSearchClient } from '#cards/core';
import { getDeckNameURL } from '#decks/core';
import { resultRoute, RESULTS_LIST_ROUTE, SampleNoticeComponent } from '#metagame/components';
import { MetagameService, type ResultFinisher, type TournamentResult } from '#metagame/core';
import { TemplateDetailComponent } from '#shell/frame';
import {
  loaded,
  LoadingSpinnerComponent,
  mediaSignal,
  NotificationBlockComponent,
  RequestFailedComponent,
  rowHeightOf,
  VirtualItemDirective,
  VirtualScrollComponent,
} from '#ui';
import { routeId } from '../shared/route-id';
import { colorStats, getRankLevel, usePlaces, withPlaces } from './result-rules';

/** One event: how its colours fared, and its finishers, each of which leads to a deck. */
@Component({
  selector: 'app-metagame-results-detail',
  imports: [
    CardImgComponent,
    CardSymbolComponent,
    IonIcon,
    LoadingSpinnerComponent,
    NotificationBlockComponent,
    RequestFailedComponent,
    RouterLink,
    RouterLinkActive,
    SampleNoticeComponent,
    TemplateDetailComponent,
    VirtualItemDirective,
    VirtualScrollComponent,
  ],
  templateUrl: './metagame-results-detail-page.html',
  styleUrls: [
    '../shared/notices.css',
    './result-row.css',
    './result-table.css',
    './metagame-results-detail-page.css',
  ],
})
export class MetagameResultsDetailPage {
  private readonly client = inject(CardSearchClient);
  private readonly metagame = inject(MetagameService);
  private readonly hasRoomForPanel = mediaSignal('>=md');
  private readonly id = routeId();

  protected readonly result = loaded(
    rxResource({
      // A resource stays idle while its params are undefined, so null has to be turned into that
      // or a request would go out without an id.
      params: () => this.id() ?? undefined,
      stream: ({ params: id }) =>
        this.metagame.loadResult(id).pipe(
          // A result that is open stays, also when a refresh or a purge drops it from the store.
          filter((result, at) => !!result || at === 0),
          map((result) => {
            // Only the first emission can be empty here, since later empty ones are filtered out.
            // Throwing turns it into an error of the resource instead of a result without content.
            if (!result) throw new Error('The result could not be loaded.');
            return result;
          }),
        ),
    }),
  );
  /**
   * Without an id nothing is requested, so nothing counts as loading.
   */
  protected readonly isLoading = computed(() => !!this.id() && !this.result.value());
  /**
   * An empty list while there is no result, and each finisher has a place, so the code that builds
   * on this needs no checks of its own.
   */
  protected readonly finishers = computed(() => withPlaces(this.result.value()?.finishers));
  /**
   * A deck counts under each of its colours, so the shares can add up to more than 100: with one
   * deck of W and U and another of W, W has 100% and U 50%.
   */
  protected readonly stats = computed(() => colorStats(this.finishers()));
  /**
   * The first finisher decides for the whole table. Five wins and no losses count as a record,
   * while no wins, or an empty list, mean places.
   */
  protected readonly hasRecords = computed(() => !usePlaces(this.finishers()[0] ?? {}));

  private readonly featuredCards = loaded(
    rxResource({
      // Finishers without a featured card add nothing and repeated ids are merged, so 4, 9, 4 asks
      // for two cards.
      params: () => [...new Set(this.finishers().flatMap((one) => one.featuredCard?.id ?? []))],
      // The limit equals the number of ids, leaving room for a record of each. Without ids no
      // request is made, but the empty list still marks the loading as done for featuredCardOf.
      stream: ({ params: ids }) =>
        ids.length
          ? this.client.getAllCards({ quivane_id: ids.join(','), limit: ids.length })
          : of([]),
    }),
  );

  protected readonly backHref = ['/', { outlets: { detail: RESULTS_LIST_ROUTE } }];
  protected readonly rowHeight = rowHeightOf(73);
  protected readonly getRankLevel = getRankLevel;
  protected readonly usePlaces = usePlaces;

  constructor() {
    addIcons({ ribbon });
  }

  /**
   * Null for a finisher without a deck id, as there is no deck page to lead to.
   */
  getDeckRouterLink(result: TournamentResult, { deckId, deckName }: ResultFinisher) {
    const primary = ['decks', getDeckNameURL({ name: deckName }), deckId];
    // Null closes the detail outlet, which on a narrow screen would lie over the deck.
    const detail = this.hasRoomForPanel() ? resultRoute(result) : null;
    return deckId ? ['/', { outlets: { primary, detail } }] : null;
  }

  /**
   * The overview page reads this once when it is next entered, and then resets it to null.
   */
  setReturnRoute(result: TournamentResult): void {
    this.metagame.defaultDetailRoute$.next(resultRoute(result));
  }

  /** Absent while the records load; the bare reference if its record didn't come. */
  protected featuredCardOf({ featuredCard }: ResultFinisher): CardLike | undefined {
    const cards = this.featuredCards.value();
    // Both ids are compared as text, so that 7 and "7" match.
    return (
      cards &&
      (cards.find((card) => `${card.quivane_id}` === `${featuredCard?.id}`) ?? featuredCard)
    );
  }
}

/**
 * The full match matters: an empty path would otherwise match as a prefix, and the list's routes,
 * which have an ":id" of their own, would take the address of an event before the detail page
 * could.
 */
export const MetagameResultsDetailPageModule: Routes = [
  {
    path: '',
    pathMatch: 'full',
    loadChildren: () =>
      import('./metagame-results-list-page').then((m) => m.MetagameResultsListPageModule),
  },
  { path: ':id', component: MetagameResultsDetailPage },
];
