/*
 * Lists tournament results and loads more as the user scrolls. The chosen formats are a preference
 * in MetagameService; the page subscribes to them and loads the first page anew when they change.
 * ResultPaging runs the requests and keeps only their state, while the rows themselves are read
 * from the service's query. Selecting an event marks it as active in that same store.
 */
import { Component, computed, inject, viewChild } from '@angular/core';
import { rxResource, takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import type { Routes } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { podium, ribbon, search, star, trophy } from 'ionicons/icons';
import { InfiniteScrollComponent } from '#cards/components';
import { AuthService } from '#core';
import { injectDeckSearch } from '#decks/components';
import { resultRoute, SampleNoticeComponent } from '#metagame/components';
import { MetagameService, type TournamentResult } from '#metagame/core';
import { NamedRouterLinkWithHref, PortalContentComponent } from '#navigation';
import { signalOf } from '#platform';
import { TemplateDetailComponent } from '#shell/frame';
import { LoginButtonComponent } from '#shell/services';
import {
  DebouncedClickDirective,
  ElapsedPipe,
  EmptyStateComponent,
  loaded,
  LoadingSpinnerComponent,
  MultiChoiceComponent,
  NotificationBlockComponent,
  RefresherHelper,
  RequestFailedComponent,
  rowHeightOf,
  VirtualItemDirective,
  VirtualScrollComponent,
} from '#ui';
import { formatTitle } from '../shared/shown-format';
import { ResultPaging } from './result-paging';
import { attendanceOf, getSizeIcon } from './result-rules';

/** Recent tournament results, page by page, of all formats or of those chosen. */
@Component({
  selector: 'app-metagame-results-list',
  imports: [
    DebouncedClickDirective,
    ElapsedPipe,
    EmptyStateComponent,
    InfiniteScrollComponent,
    IonButton,
    IonIcon,
    LoadingSpinnerComponent,
    LoginButtonComponent,
    MultiChoiceComponent,
    NamedRouterLinkWithHref,
    NotificationBlockComponent,
    PortalContentComponent,
    RequestFailedComponent,
    SampleNoticeComponent,
    TemplateDetailComponent,
    VirtualItemDirective,
    VirtualScrollComponent,
  ],
  providers: [ResultPaging],
  templateUrl: './metagame-results-list-page.html',
  styleUrls: ['../shared/notices.css', './result-row.css', './metagame-results-list-page.css'],
})
export class MetagameResultsListPage {
  private readonly metagame = inject(MetagameService);
  private readonly query = this.metagame.query;
  /**
   * Undefined while the view holds no scroller, so the calls on it are optional.
   */
  private readonly scroll = viewChild(InfiniteScrollComponent);

  /**
   * Provided by this component, so the paging state starts afresh with each instance of the page.
   */
  protected readonly paging = inject(ResultPaging);
  protected readonly user = toSignal(inject(AuthService).authenticatedUser$);
  protected readonly events = signalOf(this.query.selectVisibleTournamentResults$);
  protected readonly selected = signalOf(this.query.selectActive$);
  protected readonly formats = signalOf(this.query.selectFormats$);
  protected readonly allowed = loaded(
    rxResource({ stream: () => this.metagame.loadAllowedValues() }),
  );
  protected readonly isSample = computed(() => this.events().some(({ sample }) => sample));

  protected readonly rowHeight = rowHeightOf(60);
  protected readonly attendanceOf = attendanceOf;
  protected readonly formatTitle = formatTitle;
  protected readonly getResultRouterLink = resultRoute;
  protected readonly getSizeIcon = getSizeIcon;
  protected readonly goToGlobalDeckSearch = injectDeckSearch();
  /**
   * Rows are matched by id, so a reload that brings new objects for the same events need not
   * rebuild them.
   */
  protected readonly trackById = (_index: number, { id }: TournamentResult) => id;

  constructor() {
    addIcons({ podium, ribbon, search, star, trophy });
    // This covers the first load as well as each change of formats. It has to come after the
    // fields, because refresh reads the paging and the formats at once.
    this.query.selectFormats$.pipe(takeUntilDestroyed()).subscribe(() => void this.refresh());
  }

  async refresh(event?: Event): Promise<void> {
    // Not awaited, so the choice of formats does not hold up the results.
    this.allowed.retry();
    // The formats given here are kept by ResultPaging for the pages that follow, so that all pages
    // belong to one filter.
    await RefresherHelper.handle(event, this.paging.loadFirst(this.formats()));
    this.scroll()?.complete();
  }

  async loadNextPage(): Promise<void> {
    await this.paging.loadNext();
    // Reached in each case: loadNext also resolves when the request fails, and when it sends none
    // because a load is running or the list is complete. Otherwise the scroller would go on
    // waiting.
    this.scroll()?.complete();
  }

  updateFilterFormat(filterFormats: readonly string[]): void {
    // Only the preference is written. The subscription in the constructor does the loading, so a
    // call of refresh here would load twice.
    this.metagame.updatePrefs({ filterFormats });
  }

  selectEvent(result: TournamentResult): void {
    this.metagame.setActive(result);
  }
}

export const MetagameResultsListPageModule: Routes = [
  { path: '', component: MetagameResultsListPage },
  { path: ':id', component: MetagameResultsListPage },
];
