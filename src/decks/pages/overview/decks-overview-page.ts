/*
 * Connects the deck list with search, sync, migration and the action menus. Search terms pass from
 * OverviewSearch into the list's text$, and the list works out the rows. Entering the view and
 * signing in both lead to update(), which waits for authentication, pauses, syncs, and only then
 * starts the migration. A migration that moved decks leads back to update() once more. Decks lose
 * their search excerpts before they reach a menu.
 */
import { AsyncPipe } from '@angular/common';
import { Component, computed, inject, signal, viewChild } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { RouterLink, type Routes } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { IonItem } from '@ionic/angular/ion-item';
import { IonLabel } from '@ionic/angular/ion-label';
import { IonTitle } from '@ionic/angular/ion-title';
import { addIcons } from 'ionicons';
import {
  add,
  addOutline,
  logoBuffer,
  options,
  pieChart,
  searchOutline,
  swapVertical,
  trophyOutline,
} from 'ionicons/icons';
import { firstValueFrom, of } from 'rxjs';
import {
  EndOfResultsComponent,
  oncePerPress,
  PriceComponent,
  ShareEntries,
  sortModeText,
} from '#cards/components';
import { AuthService, UserQuery } from '#core';
import { DeckActionsService } from '#decks/actions';
import {
  type Deck,
  DECK_SORT_MODES,
  DecksService,
  DeckTagsService,
  getCombinedZones,
} from '#decks/core';
import { injectDeckSearch, OverviewSearch } from '#decks/components';
import { NamedOutletService, PortalContentComponent } from '#navigation';
import { signalOf } from '#platform';
import {
  MasterDetailComponent,
  MasterDetailPage,
  NavHeaderComponent,
  NavHeaderIconComponent,
  ToolButtonsComponent,
} from '#shell/frame';
import {
  ChoiceComponent,
  DebouncedClickDirective,
  DelayPipe,
  ElapsedPipe,
  LoadingSpinnerComponent,
  mediaSignal,
  NavFiltersButtonComponent,
  NavFiltersComponent,
  rowHeightOf,
  ScopedTimer,
  SearchBarComponent,
  TourStepDirective,
  VirtualItemDirective,
  VirtualScrollComponent,
} from '#ui';
import { DomEvents } from '#util';
import { MigrationNotice } from '../migration/migration-notice';
import { DeckList, type ListedDeck } from './deck-list';
import { DeckRowComponent } from './deck-row-component';
import { OverviewNoticesComponent } from './overview-notices-component';

const REFRESH_DELAY_MILLIS = 300;
const PURGE_DELAY_MILLIS = 1000;

/** "My Decks": the user's decks, or examples for a visitor who has none. */
@Component({
  selector: 'app-decks-overview',
  imports: [
    AsyncPipe,
    ChoiceComponent,
    DebouncedClickDirective,
    DeckRowComponent,
    DelayPipe,
    EndOfResultsComponent,
    IonButton,
    IonIcon,
    IonItem,
    IonLabel,
    IonTitle,
    LoadingSpinnerComponent,
    MasterDetailComponent,
    NavFiltersButtonComponent,
    NavFiltersComponent,
    NavHeaderComponent,
    NavHeaderIconComponent,
    OverviewNoticesComponent,
    PortalContentComponent,
    PriceComponent,
    RouterLink,
    SearchBarComponent,
    ToolButtonsComponent,
    TourStepDirective,
    VirtualItemDirective,
    VirtualScrollComponent,
  ],
  providers: [DeckList, ElapsedPipe],
  templateUrl: './decks-overview-page.html',
  styleUrl: './decks-overview-page.css',
})
export class DecksOverviewPage extends MasterDetailPage {
  private readonly actions = inject(DeckActionsService);
  private readonly auth = inject(AuthService);
  private readonly elapsed = inject(ElapsedPipe);
  private readonly outlets = inject(NamedOutletService);
  private readonly searchbar = viewChild(SearchBarComponent);
  private readonly refreshTimer = new ScopedTimer();
  protected readonly decks = inject(DecksService);
  protected readonly tags = inject(DeckTagsService);
  protected readonly list = inject(DeckList);
  /**
   * Receives the signal and not its value, because the view query has no result until the template
   * has rendered.
   */
  protected readonly search = new OverviewSearch(this.searchbar);
  /**
   * Created in a field initializer because its own fields call inject(), which throws outside an
   * injection context.
   */
  protected readonly migration = new MigrationNotice();

  protected readonly shareIcon = inject(ShareEntries).icon;
  protected readonly sortModes = DECK_SORT_MODES;
  protected readonly sortText = (mode: string) => sortModeText(mode).replace('z-a', 'Z-A');
  protected readonly rowHeight = rowHeightOf(85);
  /**
   * Rows are identified by id because a search copies each deck into a new object, so object
   * identity would not survive a new result.
   */
  protected readonly trackById = (_index: number, { id }: Deck) => id;
  protected readonly isAboveSmall = mediaSignal('>sm');
  protected readonly isMedium = mediaSignal('>=md');
  protected readonly isLarge = mediaSignal('>=lg');

  /**
   * Turns true once and stays so. Until then, a missing user may only mean that authentication is
   * not settled.
   */
  protected readonly isAuthKnown = signal(false);
  protected readonly cached = signalOf(inject(UserQuery).selectImageCacheEnabled('decks'));
  protected readonly sortMode = signalOf(this.decks.query.selectDeckSortMode$);
  protected readonly totalCards = signalOf(this.decks.query.selectTotalCardCount$);
  protected readonly tagPrefs = signalOf(this.tags.getAll$());
  protected readonly areFiltersActive = signalOf(this.tags.getFiltersActive$());
  protected readonly filtersDescription = toSignal(this.tags.getFilterDescription$());
  private readonly storedDecks = signalOf(this.decks.query.selectActiveDecks$);
  protected readonly lastSync = this.decks.lastSync;
  /**
   * Loading lasts until authentication is known. After that it depends on the sync for a signed-in
   * user only: a visitor is not loading even while lastSync is "running".
   */
  protected readonly isLoading = computed(
    () => !this.isAuthKnown() || (!!this.auth.user() && this.lastSync() === 'running'),
  );
  /**
   * Looks at the stored decks and not at the rows, so a search or tag filter that hides every row
   * does not make the overview count as empty.
   */
  protected readonly isEmpty = computed(() => !this.storedDecks().length);
  protected readonly goToGlobalDeckSearch = injectDeckSearch();

  constructor() {
    super();
    addIcons({ add, addOutline, logoBuffer, options, pieChart });
    addIcons({ searchOutline, swapVertical, trophyOutline });
    // Runs once for each page instance, a second after construction, on a timer separate from the
    // one update() uses.
    new ScopedTimer().start(PURGE_DELAY_MILLIS, () => void this.decks.purgeLRU());
    void this.auth.ready().then(() => this.isAuthKnown.set(true));
    // A sign-in on an open page does not trigger ionViewWillEnter, so it needs its own
    // subscription. It passes 0 in place of the usual 300 milliseconds.
    this.auth.authenticated$.pipe(takeUntilDestroyed()).subscribe(() => void this.update(0));
    this.search.term$.subscribe((term) => this.list.text$.next(term));
  }

  override ionViewWillEnter(): void {
    // The base class has its own work in this hook, so the override has to call it.
    super.ionViewWillEnter();
    void this.update();
  }

  /** Syncs the decks of a signed-in user, and then looks for old decks to migrate. */
  async update(delay = REFRESH_DELAY_MILLIS): Promise<void> {
    // Asking isAuthenticated() any earlier could take a user whose session is still being restored
    // for a visitor.
    await this.auth.ready();
    if (!this.auth.isAuthenticated()) return;
    // The promise resolves only through the timer's callback, so the sync and the migration wait
    // until the timer has fired.
    await new Promise<void>((resolve) => this.refreshTimer.start(delay, resolve));
    await this.decks.syncDecks();
    // Not awaited: update() resolves once the sync is done, while a migration may still be under
    // way.
    void this.migrate();
  }

  async migrate(): Promise<void> {
    // The second update() syncs after the move and calls migrate() again. That call finds no old
    // decks and gets false, which ends the cycle. A failed attempt also gives false, so it is not
    // repeated from here.
    if (await this.migration.migrate()) await this.update();
  }

  filterTermChanged(text: string): void {
    this.search.updateText(text);
  }

  addDeck(): void {
    void this.outlets.navigate(['decks', 'decklist-add']);
  }

  showDecksSettings(): void {
    void this.outlets.navigate(['decks', 'manage-tags']);
  }

  showActionsMenu(event: Event): void {
    DomEvents.stopPropagation(event);
    // The menu gets the rows as searched and filtered, not the whole store. Before the rows are
    // known it gets an empty list.
    void this.actions.showAggregateActionsMenu((this.list.decks() ?? []).map(withoutMatches));
  }

  protected readonly showDeckMenu = oncePerPress((listed: ListedDeck, event: Event) => {
    // The menu's actions work on the plain deck, since the excerpts must never be stored with it.
    const deck = withoutMatches(listed);
    const showStats = () =>
      this.outlets.navigate(['decks', 'decklist-stats', deck.id], { queryParams: { sn: true } });
    // Spreading a falsy value adds nothing, so a deck without a modification time gets no
    // subheader at all.
    return this.actions.showActionsMenu(deck, {
      event,
      user: this.auth.getUser(),
      ...(deck.updated && {
        subHeader: `Last modified: About ${this.elapsed.transform(deck.updated)}`,
      }),
      buttons: [
        { text: 'Share', icon: this.shareIcon, handler: () => this.share(deck) },
        { text: 'View Stats', icon: 'pie-chart', handler: showStats },
      ],
    });
  });

  private async share(deck: Deck): Promise<void> {
    // Takes the first populated result and stops listening, so the share menu works from a
    // snapshot. With allowPartial, that result may be incomplete.
    const populated = await firstValueFrom(this.decks.populateDeck$(deck, { allowPartial: true }));
    // The menu gets the deck as it was listed. The populated copy serves only for the combined
    // zones, wrapped with of() because the option takes an observable.
    await this.actions.showShareMenu(deck, {
      user: this.auth.getUser(),
      population$: of(getCombinedZones(populated)),
    });
  }
}

export const DecksOverviewPageModule: Routes = [{ path: '', component: DecksOverviewPage }];

/**
 * Builds a shallow copy without the excerpts: { id: "x", matches: [...] } becomes { id: "x" }. The
 * listed deck keeps its matches, but nested values such as the tags array are shared by both.
 */
function withoutMatches({ matches: _matches, ...deck }: ListedDeck): Deck {
  return deck;
}
