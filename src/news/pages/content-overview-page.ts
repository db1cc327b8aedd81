/*
 * Shows the article list and connects the search field, the page's link, the feed and the
 * scroller. A search term comes either from a followed link or from the field, and both ways end
 * in the same private method, which scrolls up, fills the field and passes the term to the feed.
 * The rows themselves are read from the content query, not from the feed. The feed is also told
 * whether the page is in view.
 */
import { Component, effect, inject, signal, untracked, viewChild } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import type { Routes } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonTitle } from '@ionic/angular/ion-title';
import { addIcons } from 'ionicons';
import { newspaper } from 'ionicons/icons';
import { delay } from 'rxjs';
import { InfiniteScrollComponent, LinkTerm } from '#cards/components';
import { AuthService } from '#core';
import { NamedRouterLink, PortalContentComponent } from '#navigation';
import {
  type Article,
  ArticleFeed,
  articleRowHeight,
  ArticleRowComponent,
  ContentItemModule,
  ContentQuery,
} from '#news/core';
import {
  MasterDetailComponent,
  MasterDetailPage,
  NavHeaderComponent,
  NavHeaderIconComponent,
  ToolButtonsComponent,
} from '#shell/frame';
import {
  LoadingSpinnerComponent,
  NavFiltersComponent,
  RefresherHelper,
  RequestFailedComponent,
  SearchBarComponent,
  VirtualItemDirective,
  VirtualScrollComponent,
} from '#ui';

/**
 * Each list from the query reaches the page this much later; until the first one arrives,
 * `articles` is empty.
 */
const LIST_DELAY_MS = 50;
const SCROLL_TO_TOP_MS = 100;

/** The articles of all channels, with a search and endless scrolling. `?q=` presets the search. */
@Component({
  selector: 'app-content-overview',
  imports: [
    ArticleRowComponent,
    InfiniteScrollComponent,
    IonButton,
    IonTitle,
    LoadingSpinnerComponent,
    MasterDetailComponent,
    NamedRouterLink,
    NavFiltersComponent,
    NavHeaderComponent,
    NavHeaderIconComponent,
    PortalContentComponent,
    RequestFailedComponent,
    SearchBarComponent,
    ToolButtonsComponent,
    VirtualItemDirective,
    VirtualScrollComponent,
  ],
  providers: [ContentItemModule],
  templateUrl: './content-overview-page.html',
  styleUrl: './content-overview-page.css',
})
export class ContentOverviewPage extends MasterDetailPage {
  private readonly link = new LinkTerm();
  private readonly scroll = viewChild(InfiniteScrollComponent);

  protected readonly feed = new ArticleFeed();
  /** The text of the search field. The applied one is the feed's. */
  protected readonly filterTermInitial = signal('');
  protected readonly isAdmin = toSignal(inject(AuthService).is$('admin'));
  protected readonly articles = toSignal(
    inject(ContentQuery).selectVisibleArticles$.pipe(delay(LIST_DELAY_MS)),
    { initialValue: [] },
  );
  protected readonly rowHeight = articleRowHeight();
  /**
   * Rows are matched by id, so a new object for the same article doesn't count as another row.
   */
  protected readonly trackById = (_index: number, { id }: Article) => id;

  constructor() {
    super();
    addIcons({ newspaper });
    this.link.followed$.subscribe((term) => this.search(term));

    // The end of the list may be in view already, and then no scrolling would ask for more.
    effect(() => {
      // Only `canLoadMore` is tracked. Reading the scroller outside the tracking keeps its
      // appearance or replacement from running the effect again.
      if (this.feed.canLoadMore()) untracked(() => this.scroll()?.complete());
    });
  }

  override ionViewDidEnter(): void {
    super.ionViewDidEnter();
    this.feed.setInView(true);
  }

  override ionViewDidLeave(): void {
    super.ionViewDidLeave();
    this.feed.setInView(false);
  }

  updateFilterTerm(text: string): void {
    // This must come before `search`, which stores the text in the same signal and would make the
    // two equal. Text that a link has just put into the field therefore leaves the link alone when
    // the field reports it back.
    if (text !== this.filterTermInitial()) this.link.replace();
    this.search(text);
  }

  private search(text: string): void {
    // Not awaited, so the search starts without waiting for the scrolling. Before the view exists
    // there is nothing to scroll, and the call is skipped.
    void this.masterDetail()?.content()?.scrollToTop(SCROLL_TO_TOP_MS);
    this.filterTermInitial.set(text);
    this.feed.search(text);
  }

  refresh(event?: Event): Promise<void> {
    return RefresherHelper.handle(event, this.feed.refresh());
  }

  async loadMore(): Promise<void> {
    await this.feed.loadMore();
    // Comes after the wait, so the scroller is told of the end only when the feed has finished
    // loading.
    this.scroll()?.complete();
  }
}

export const ContentOverviewPageModule: Routes = [{ path: '', component: ContentOverviewPage }];
