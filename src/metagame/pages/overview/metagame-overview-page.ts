/*
 * Shows the archetypes of a format as tiles and lets the user choose format, order and search
 * term. Format and order go to the preferences of MetagameService, and the term goes straight into
 * a signal of ArchetypeList, which holds what the page shows. The format can come from the URL or
 * from the menu, and both ways write the same preference. On entering, the page also opens a
 * detail route that another page may have left in the service.
 */
import { AsyncPipe } from '@angular/common';
import { Component, computed, effect, inject, viewChild } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ActivatedRoute, type Routes } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonTitle } from '@ionic/angular/ion-title';
import { NavController } from '@ionic/angular/nav-controller';
import { addIcons } from 'ionicons';
import { gameController, podium, refresh, swapVertical } from 'ionicons/icons';
import { firstValueFrom } from 'rxjs';
import { sortModeText } from '#cards/components';
import { TrackingService } from '#core';
import { DeckActionsService } from '#decks/actions';
import { RESULTS_LIST_ROUTE, SampleNoticeComponent, TOP_CARDS_ROUTE } from '#metagame/components';
import { MetagameService } from '#metagame/core';
import {
  NamedOutletService,
  NamedRouterLink,
  NamedRouterLinkActive,
  PortalContentComponent,
} from '#navigation';
import {
  MasterDetailComponent,
  MasterDetailPage,
  NavHeaderComponent,
  NavHeaderIconComponent,
  ToolButtonsComponent,
} from '#shell/frame';
import {
  ChoiceComponent,
  DelayPipe,
  HintsService,
  LoadingSpinnerComponent,
  mediaSignal,
  NavFiltersComponent,
  NotificationBlockComponent,
  RefresherHelper,
  RequestFailedComponent,
  ScopedTimer,
  SearchBarComponent,
  TooltipDirective,
} from '#ui';
import { Arrays, type Nil, Strings } from '#util';
import { MetagameMenuItemsComponent } from '../shared/metagame-menu-items-component';
import { formatTitle, normalizeFormat } from '../shared/shown-format';
import { ArchetypeList } from './archetype-list';
import { SORT_MODES } from './archetype-rows';
import { ArchetypeTileComponent } from './archetype-tile-component';

const PURGE_DELAY_MS = 1000;
const HINT_DELAY_MS = 2500;
/**
 * Showing and dismissing must use the same key, or the hint that was dismissed would not be the
 * one that is shown.
 */
const SORT_HINT = 'metagame_archetype_sort_mode_0';

/** The archetypes of one format, each with its share of the field and its price. */
@Component({
  selector: 'app-metagame-overview',
  imports: [
    ArchetypeTileComponent,
    AsyncPipe,
    ChoiceComponent,
    DelayPipe,
    IonButton,
    IonIcon,
    IonTitle,
    LoadingSpinnerComponent,
    MasterDetailComponent,
    MetagameMenuItemsComponent,
    NamedRouterLink,
    NamedRouterLinkActive,
    NavFiltersComponent,
    NavHeaderComponent,
    NavHeaderIconComponent,
    NotificationBlockComponent,
    PortalContentComponent,
    RequestFailedComponent,
    SampleNoticeComponent,
    SearchBarComponent,
    ToolButtonsComponent,
    TooltipDirective,
  ],
  providers: [ArchetypeList],
  templateUrl: './metagame-overview-page.html',
  styleUrls: ['../shared/notices.css', './metagame-overview-page.css'],
})
export class MetagameOverviewPage extends MasterDetailPage {
  private readonly actions = inject(DeckActionsService);
  private readonly hints = inject(HintsService);
  private readonly metagame = inject(MetagameService);
  private readonly navigation = inject(NavController);
  private readonly outlets = inject(NamedOutletService);
  private readonly tracking = inject(TrackingService);
  /**
   * Undefined until the view holds a tooltip directive, which is why the constructor waits for it
   * in an effect.
   */
  private readonly sortHint = viewChild(TooltipDirective);

  protected readonly list = inject(ArchetypeList);
  protected readonly sortModes = SORT_MODES;
  protected readonly sortText = sortModeText;
  protected readonly formatTitle = formatTitle;
  protected readonly resultsRoute = RESULTS_LIST_ROUTE;
  protected readonly topCardsRoute = TOP_CARDS_ROUTE;
  protected readonly isLarge = mediaSignal('>lg');
  protected readonly isExtraLarge = mediaSignal('>xl');

  /**
   * One sample among the archetypes is enough. Undefined, and so falsy, while there are no
   * archetypes yet.
   */
  protected readonly isSample = computed(() =>
    this.list.archetypes()?.some(({ sample }) => sample),
  );
  /**
   * Archetypes without an example deck are left out, so three archetypes of which one has none
   * give two decks. Empty until the archetypes are there.
   */
  protected readonly examples = computed(
    () => this.list.archetypes()?.flatMap(({ example }) => example ?? []) ?? [],
  );

  constructor() {
    super();
    addIcons({ gameController, podium, refresh, swapVertical });

    // The route is checked when the timer fires, not when it starts, so a results list that was
    // opened within that second still prevents the purge.
    new ScopedTimer().start(PURGE_DELAY_MS, () => {
      // Paging would never bring back the rows that an open list loses.
      if (!this.outlets.isRouteActive(RESULTS_LIST_ROUTE)) void this.metagame.purgeLRU();
    });
    inject(ActivatedRoute)
      .paramMap.pipe(takeUntilDestroyed())
      .subscribe((params) => {
        const selectedFormat = params.get('format');
        // Under the path without a format the preference stays as it was, so the earlier choice
        // holds.
        if (selectedFormat) this.metagame.updatePrefs({ selectedFormat });
      });

    const hintTimer = new ScopedTimer();
    // The first run may find no directive, as the view is not rendered yet. Reading the signal
    // makes the effect run again once it appears, and the delay counts from then.
    effect(() => {
      const hint = this.sortHint();
      if (hint) hintTimer.start(HINT_DELAY_MS, () => void this.hints.showTooltip(SORT_HINT, hint));
    });
  }

  /**
   * MetagameResultsDetailPage.setReturnRoute leaves the route of an event here, so that coming
   * back from a deck opens that event again.
   */
  override ionViewDidEnter(): void {
    super.ionViewDidEnter();
    const route = this.metagame.defaultDetailRoute$.value;
    if (!route) return;
    // Cleared before navigating, so that the route is used once and a later visit does not reopen
    // the event.
    this.metagame.defaultDetailRoute$.next(null);
    void this.outlets.navigate(route);
  }

  selectFormat(format: string | Nil): void {
    const selectedFormat = normalizeFormat(format);
    // Compared after normalizing, so choosing the format that is already shown causes neither a
    // write nor a navigation.
    if (selectedFormat === this.list.format.value()) return;
    // The URL may name this format already, while another was chosen among the top cards.
    this.metagame.updatePrefs({ selectedFormat });
    void this.navigation.navigateRoot(['/', 'metagame', selectedFormat]);
  }

  /**
   * Should be one of SORT_MODES: visibleRows compares the text itself and leaves the rows in their
   * incoming order for a mode it does not know.
   */
  setSortMode(sortByMode: string): void {
    this.metagame.updatePrefs({ sortByMode });
  }

  updateFilterTerm(text: string | Nil): void {
    // A missing or blank text becomes an empty term, which visibleRows takes as no filter at all.
    this.list.term.set(Strings.sanitizeQuotes(text?.trim() ?? ''));
  }

  async playtestRandomDeck(): Promise<void> {
    const [deck] = Arrays.random(this.examples(), 1);
    // There is nothing to draw from while no archetype has an example deck.
    if (!deck) return;
    // Not awaited, so that tracking does not hold up the start of the game.
    void this.tracking.track('simulate-random', {
      category: 'deck-actions',
      label: 'metagame-overview',
    });
    await this.actions.simulateDeck(deck, { backURL: '/metagame' });
  }

  /** Renews an expired cache entry. The list that is shown stays, also when that fails. */
  async refresh(event: Event): Promise<void> {
    const format = this.list.format.value();
    // After a failure, or without a format, there is no list to renew, so the list's own retry is
    // used instead. Otherwise the first value of a new load ends the work.
    const work =
      format && !this.list.hasFailed() ? firstValueFrom(this.list.load(format)) : this.list.retry();
    // The rejection ends here, as a failed renewal must not disturb the list on screen or surface
    // as an unhandled error.
    await RefresherHelper.handle<unknown>(event, work).catch(() => undefined);
  }

  protected dismissHint(): void {
    void this.hints.dismiss(SORT_HINT);
  }
}

export const MetagameOverviewPageModule: Routes = [
  { path: '', component: MetagameOverviewPage },
  { path: ':format', component: MetagameOverviewPage },
];
