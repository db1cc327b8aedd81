/*
 * Puts the catalogue's search page together. The controller supplies the term, the state of the
 * filters and the retries, CatalogueSearch turns them into a stream of cards, and that stream
 * feeds the template, the owned copies and the controller itself. The fields build on one another,
 * so their order matters. Apart from the search, the page loads the top movers and reacts to two
 * query parameters: advanced opens the search options, and focus puts the cursor into the search
 * field.
 */
import { Component, inject, Injector, type Signal, viewChild } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute, RouterLink } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonTitle } from '@ionic/angular/ion-title';
import { addIcons } from 'ionicons';
import { libraryOutline, listOutline, shuffleOutline, trendingUp } from 'ionicons/icons';
import { delay, distinctUntilChanged, filter, map, tap } from 'rxjs';
import {
  MasterDetailComponent,
  MasterDetailPage,
  NavHeaderComponent,
  ToolButtonsComponent,
} from '#shell/frame';
import { NavMenuItemComponent } from '#shell/menu';
import { NamedOutletService, NamedRouterLink, PortalContentComponent } from '#navigation';
import {
  CardGroupHeaderComponent,
  EndOfResultsComponent,
  InfiniteScrollComponent,
  SEARCH_OPTIONS_ROUTE,
  SearchControlsComponent,
  SearchMenuItemsComponent,
  SearchPageController,
  DisplayModeComponent,
  toResultsDisplayMode,
} from '#cards/components';
import { CardsQuery, CardsService } from '#cards/core';
import { ShortcutsComponent, signalOf, WebStorage } from '#platform';
import { DebouncedClickDirective, LoadingSpinnerComponent } from '#ui';
import { Booleans } from '#util';
import { CollectionSearch, followOwnedCopies } from '#collection/components';
import { CollectionSearchOptionsComponent } from '#collection/components/filters';
import { CardResultsComponent } from '../results/card-results-component';
import { ResultsSkeletonComponent } from '../results/results-skeleton-component';
import { CatalogueSearch } from './catalogue-search';
import { CurrencyNoticeComponent } from './currency-notice-component';
import { ExploreComponent } from './explore-component';
import { MOVERS_ROUTE, topMovers$ } from './movers';
import { MoversCarouselComponent } from './movers-carousel-component';

/**
 * Holds true in web storage when the last load of the movers came back empty.
 */
const NO_MOVERS_KEY = 'no_movers';

/** The catalogue's entry page: all cards or those of a search, with their prices. */
@Component({
  selector: 'app-cards',
  imports: [
    CardGroupHeaderComponent,
    CardResultsComponent,
    CollectionSearchOptionsComponent,
    CurrencyNoticeComponent,
    DebouncedClickDirective,
    DisplayModeComponent,
    EndOfResultsComponent,
    ExploreComponent,
    InfiniteScrollComponent,
    IonButton,
    IonIcon,
    IonTitle,
    LoadingSpinnerComponent,
    MasterDetailComponent,
    MoversCarouselComponent,
    NamedRouterLink,
    NavHeaderComponent,
    NavMenuItemComponent,
    PortalContentComponent,
    ResultsSkeletonComponent,
    RouterLink,
    SearchControlsComponent,
    SearchMenuItemsComponent,
    ShortcutsComponent,
    ToolButtonsComponent,
  ],
  templateUrl: './cards-overview-page.html',
  styleUrl: './cards-overview-page.css',
})
export class CardsOverviewPage extends MasterDetailPage {
  /**
   * Kept for viewRandomCard, which needs it at a time when inject can no longer be called.
   */
  private readonly injector = inject(Injector);
  private readonly query = inject(CardsQuery);
  /**
   * Has to be created before the search and the results, which read its mode$ and scope$ while
   * they are being built.
   */
  protected readonly collection = new CollectionSearch();
  private readonly grid: Signal<CardResultsComponent | undefined> = viewChild(CardResultsComponent);

  protected readonly catalogue = inject(CardsService);
  protected readonly outlets = inject(NamedOutletService);
  protected readonly moversRoute = MOVERS_ROUTE;

  protected readonly search = new SearchPageController({
    page: this,
    listId: 'cards-overview',
    term: {
      value$: this.query.selectFilterTerm$,
      // The page keeps no copy of the term: it is written through the service and read from the
      // query.
      set: (term) => this.catalogue.updateFilterTerm(term),
    },
    customFilters: [this.collection.mode$],
    // The grid does not exist yet when the controller is built, and is undefined whenever it is
    // not rendered, so it is looked up at each call.
    offsetOf: (index) => this.grid()?.offsetOf(index),
  });

  protected readonly results = new CatalogueSearch({
    term$: this.search.term$,
    scope$: this.collection.scope$(this.search.filtersEnabled$),
    retries$: this.search.retries$,
  });

  protected readonly cards = signalOf(this.results.cards$);
  protected readonly owned = followOwnedCopies(
    this.results.cards$.pipe(map((cards) => ({ cards, exact: true }))),
  );
  private readonly remembered = inject(WebStorage);
  /** The band holds its place while they load, unless the last visit found none. */
  protected readonly expectsMovers = !this.remembered.get(NO_MOVERS_KEY);
  /**
   * What is stored here counts from the next time the page is created, because expectsMovers has
   * already been read. An empty list stores true, any other false.
   */
  protected readonly movers = toSignal(
    topMovers$().pipe(tap(({ length }) => this.remembered.set(NO_MOVERS_KEY, !length))),
  );
  protected readonly displayMode = signalOf(
    this.query.selectDisplayMode$.pipe(map(toResultsDisplayMode)),
  );

  private readonly route = inject(ActivatedRoute);
  /**
   * Taken from the snapshot once, so only the link that creates the page can ask for the focus.
   */
  private wantsFocus = this.route.snapshot.queryParamMap.has('focus');

  constructor() {
    super();
    addIcons({ libraryOutline, listOutline, shuffleOutline, trendingUp });
    // Called without an argument, takeUntilDestroyed needs an injection context, which is why both
    // subscriptions are made in the constructor.
    this.results.cards$.pipe(takeUntilDestroyed()).subscribe((cards) => {
      this.search.showCards(cards);
      // Every search begins with an empty list.
      if (!cards.length) this.search.scrollToTop();
    });

    // Followed, since the page is already there for a link that is used on it.
    this.route.queryParamMap
      .pipe(
        map((query) => Booleans.isTrueProperty(query.get('advanced'))),
        distinctUntilChanged(),
        filter(Boolean),
        // Lets the navigation that brought the parameter end.
        delay(0),
        takeUntilDestroyed(),
      )
      .subscribe(() => void this.openOptions());
  }

  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    this.search.enter();
  }

  /** The "Card search" shortcut of the installed application puts the cursor into the field. */
  override ionViewDidEnter(): void {
    super.ionViewDidEnter();
    if (this.wantsFocus) void this.search.searchbar()?.setFocus();
    // Cleared after the first entry, so that coming back to the page later does not move the
    // cursor into the field again.
    this.wantsFocus = false;
  }

  protected async loadMore(scroll: InfiniteScrollComponent): Promise<void> {
    await this.results.loadNextPage();
    // Comes after the await, so that the scroll component is not told of the end while the next
    // page is still loading.
    scroll.complete();
  }

  protected async viewRandomCard(): Promise<void> {
    // Imported on the first use, which keeps the code out of the page's initial load. The injector
    // is handed over because the injection context is gone after an await.
    const { viewRandomCard } = await import('./view-random-card');
    await viewRandomCard(this.injector);
  }

  /** Waits for the navigation that brought the page, whose URL the options are added to. */
  private async openOptions(): Promise<void> {
    await this.ready();
    // The null takes advanced out of the URL, while merge keeps the other parameters, such as q.
    // Replacing the URL leaves no history entry that would open the options again on the way back.
    // With the parameter gone, distinctUntilChanged also lets the next such link through.
    await this.outlets.navigate(SEARCH_OPTIONS_ROUTE, {
      replaceUrl: true,
      queryParams: { advanced: null },
      queryParamsHandling: 'merge',
    });
  }
}
