/*
 * Ties one deck's services, list cursor and search to a template and to the life of a routed page.
 * The groups of the active deck pass through the search filter into one list of shown groups, from
 * which both the cursor and the check for visible cards read. The cursor's controller is not among
 * the page's own providers, so the page lends it a hooks object on entering and withdraws it on
 * leaving. A deletion of the shown deck leads back to the deck list.
 */
import { Component, computed, DestroyRef, effect, inject } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { NavController } from '@ionic/angular/nav-controller';
import { filter, map, of, scan, switchMap, timer } from 'rxjs';
import { AuthService, SyncState } from '#core';
import { DeckActionsService } from '#decks/actions';
import { ActiveDeckService, type DeckCardGroup } from '#decks/core';
import { NamedOutletService, PortalContentComponent } from '#navigation';
import { ShortcutsComponent } from '#platform';
import { MasterDetailComponent, MasterDetailPage } from '#shell/frame';
import { SignInExpiredComponent, SyncSignComponent } from '#shell/services';
import {
  EmptyStateComponent,
  hostElement,
  LoadingSpinnerComponent,
  mediaSignal,
  RequestFailedComponent,
} from '#ui';
import type { DeckPageHooks } from './controller/deck-list-cursor';
import { DecklistViewController } from './controller/decklist-view-controller';
import { OpenEntryComponent } from './details/open-entry-component';
import { convertSideboards } from './page/convert-sideboards';
import { DeckCommands } from './page/deck-commands';
import { deckShortcuts } from './page/deck-shortcuts';
import { DeckValidation } from './page/deck-validation';
import { DeckView } from './page/deck-view';
import { OpenDeck } from './page/open-deck';
import { DeckCardsComponent } from './screen/deck-cards-component';
import { DeckConflictComponent } from './screen/deck-conflict-component';
import { DeckHeaderComponent } from './screen/deck-header-component';
import { DeckMenuItemsComponent } from './screen/deck-menu-items-component';
import { DeckMobileHeaderComponent } from './screen/deck-mobile-header-component';
import { DeckSearchOptionsComponent } from './screen/deck-search-options-component';
import { DeckSearchRowComponent } from './screen/deck-search-row-component';
import { FoundCardsComponent } from './screen/found-cards-component';
import { ProblemsPanelComponent } from './screen/problems-panel-component';
import { SearchEndComponent } from './screen/search-end-component';
import { ZoneToolbarComponent } from './screen/zone-toolbar-component';
import { DeckSearch } from './search/deck-search';
import { DeckOwnership } from './zones/deck-ownership';
import { keepUnchanged } from './zones/keep-unchanged';

/** A conflict that the running sync settles by itself is not to flash up. */
const CONFLICT_DELAY_MS = 800;

/** The page of one deck, on which it is read and edited. Its parts share the services it provides. */
@Component({
  selector: 'app-decklist-view',
  imports: [
    DeckCardsComponent,
    DeckConflictComponent,
    DeckHeaderComponent,
    DeckMenuItemsComponent,
    DeckMobileHeaderComponent,
    DeckSearchOptionsComponent,
    DeckSearchRowComponent,
    EmptyStateComponent,
    FoundCardsComponent,
    LoadingSpinnerComponent,
    MasterDetailComponent,
    OpenEntryComponent,
    PortalContentComponent,
    ProblemsPanelComponent,
    RequestFailedComponent,
    SearchEndComponent,
    ShortcutsComponent,
    SignInExpiredComponent,
    SyncSignComponent,
    ZoneToolbarComponent,
  ],
  providers: [DeckCommands, DeckOwnership, DeckValidation, DeckView, OpenDeck],
  templateUrl: './decklist-view-page.html',
  styles: `
    .content {
      padding-bottom: var(--q-12);
    }
  `,
})
export class DecklistViewPage extends MasterDetailPage {
  protected readonly hasExpired = inject(AuthService).hasExpired;
  protected readonly open = inject(OpenDeck);
  protected readonly view = inject(DeckView);
  protected readonly validation = inject(DeckValidation);
  protected readonly outlets = inject(NamedOutletService);
  private readonly actions = inject(DeckActionsService);
  private readonly active = inject(ActiveDeckService);
  private readonly controller = inject(DecklistViewController);
  private readonly host = hostElement();

  protected readonly largerDevice = mediaSignal('>=sm');
  /**
   * The page is handed over half built: the fields above are set, while those below, such as the
   * groups, are still undefined. DeckSearch can therefore read the latter only after construction.
   */
  protected readonly search: DeckSearch = new DeckSearch(this);
  protected readonly shortcuts = deckShortcuts((zone) => {
    this.search.scrollToTop();
    this.view.setZone(zone);
  });

  protected readonly toolsRoute = computed(() => this.actions.getToolsRoute(this.open.shownId()));
  protected readonly canEditDetails = toSignal(this.active.canEditDetails$);
  /**
   * Each new state drops the timer of the one before. If the state is obsolete at 0 ms and changes
   * at 300 ms, the timer never fires and the value does not become true.
   */
  protected readonly hasConflict = toSignal(
    this.active.syncState$.pipe(
      switchMap((state) =>
        state === SyncState.Obsolete ? timer(CONFLICT_DELAY_MS).pipe(map(() => true)) : of(false),
      ),
    ),
  );

  /**
   * Each result of keepUnchanged is the base for the next emission, beginning with an empty list.
   * The order matters: scan passes the earlier groups first and the new ones second.
   */
  protected readonly groups = toSignal(
    this.active.populatedGroups$.pipe(scan<DeckCardGroup[], DeckCardGroup[]>(keepUnchanged, [])),
    { initialValue: [] },
  );
  /** The groups on screen, of all zones and without what a search hides. */
  private readonly shownGroups = computed(() => {
    // Rows that are not the deck's own list form a single group with the zone "none", which counts
    // as visible whatever zone is active.
    if (this.search.visibleList() !== 'deck') return [{ zone: 'none', cards: this.search.rows() }];
    const { oracleIds } = this.search.matches();
    // The groups are those of the active deck, which may still be another one. Until the loaded
    // deck has the shown id, the list stays empty.
    const groups = this.view.isLoaded() ? this.groups() : [];
    if (!oracleIds) return groups;
    return groups.map(({ name, zone, cards }) => ({
      name,
      zone,
      cards: cards.filter(({ oracle_id }) => oracleIds.has(oracle_id)),
    }));
  });
  /**
   * The filter leaves emptied groups in the list, hence the test of their length. With main
   * active, a sideboard group of three cards does not count, but a "none" group of one card does.
   */
  protected readonly visibleCardsDisplayed = computed(() =>
    this.shownGroups().some(
      ({ zone, cards }) => cards.length && ['none', this.view.zone()].includes(zone ?? ''),
    ),
  );

  /**
   * One object for the page's whole life, since attaching, detaching and the check for attachment
   * must all name the same one. It has to stand below the shown groups, because that field is read
   * at once, whereas the arrow functions read theirs when called.
   */
  private readonly hooks: DeckPageHooks = {
    groups: this.shownGroups,
    population: this.view.population,
    scrollToTop: () => this.search.scrollToTop(),
    // Several rows can carry the selected class, some of them hidden, so the first visible one is
    // scrolled to. Where the browser lacks checkVisibility, the first match is taken. A row
    // already in full view does not move.
    revealSelected: () =>
      [...this.host.querySelectorAll('.card--selected')]
        .find((row) => row.checkVisibility?.() ?? true)
        ?.scrollIntoView({ block: 'nearest' }),
  };

  constructor() {
    super();
    convertSideboards(this.open);
    const ownership = inject(DeckOwnership);
    effect(() => ownership.foundCards.set(this.search.foundCards()));
    // Covers a page that is destroyed without a leave event. After an ordinary leave, detach runs
    // a second time with the same hooks.
    inject(DestroyRef).onDestroy(() => this.controller.detach(this.hooks));

    this.open.shownId$
      .pipe(takeUntilDestroyed())
      .subscribe((id) => this.controller.clearSelectedCard(id));

    const navigation = inject(NavController);
    // The id is compared when the deletion is reported, so deleting some other deck does not
    // navigate away from this page.
    this.open
      .whileCurrent(this.actions.onPostDelete())
      .pipe(
        filter(({ id }) => id === this.open.shownId()),
        takeUntilDestroyed(),
      )
      .subscribe(() => void navigation.navigateBack('/decks'));
  }

  /**
   * The deck is made current before the hooks are attached, and leaving undoes the two steps in
   * reverse. The controller thus holds this page's hooks only while its deck is current.
   */
  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    this.open.setCurrent(true);
    this.controller.attach(this.hooks);
  }

  override ionViewWillLeave(): void {
    this.controller.detach(this.hooks);
    this.open.setCurrent(false);
    super.ionViewWillLeave();
  }

  protected handleDetailClosed(): void {
    // A frame that is left lets go of its detail too, and the cursor is then another page's.
    if (this.controller.isAttached(this.hooks))
      this.controller.clearSelectedCard(this.open.shownId());
  }
}
