/*
 * Drives the page of one set, from its route parameters to the groups of cards on screen. The
 * search yields a result with its state, family and cards; the cards are grouped, then narrowed by
 * the quantity filter, and the remaining groups are revealed step by step. The same groups,
 * flattened, form the card list of the search controller, so its indexes and the groups must keep
 * the same order. Folding is stored apart from the cards, and the header's figures are drawn from
 * the groups before the quantity filter.
 */
import {
  Component,
  computed,
  DestroyRef,
  inject,
  LOCALE_ID,
  type Signal,
  viewChildren,
} from '@angular/core';
import { takeUntilDestroyed, toObservable, toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute, RouterLink } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import {
  addOutline,
  chevronDown,
  chevronUp,
  ellipsisHorizontal,
  ellipsisVertical,
  libraryOutline,
  pieChart,
  share,
  shareSocial,
} from 'ionicons/icons';
import { distinctUntilChanged, map, startWith, switchMap, take, timer } from 'rxjs';
import { MasterDetailComponent, MasterDetailPage } from '#shell/frame';
import { NavMenuItemComponent } from '#shell/menu';
import { NamedOutletService, PortalContentComponent } from '#navigation';
import {
  CardGroupHeaderComponent,
  EndOfResultsComponent,
  oncePerPress,
  SearchControlsComponent,
  SearchMenuItemsComponent,
  SearchPageController,
  SetActionsService,
  DisplayModeComponent,
  toResultsDisplayMode,
} from '#cards/components';
import { type CardSet, CardsQuery, CardsService, PriceService } from '#cards/core';
import { CollectionQuery, CollectionService } from '#collection/core';
import { DynamicStore } from '#core';
import { ShortcutsComponent, signalOf } from '#platform';
import {
  ChoiceComponent,
  LoadingSpinnerComponent,
  mediaSignal,
  NavFiltersButtonComponent,
  NotificationBlockComponent,
} from '#ui';
import { DomEvents, equal } from '#util';
import { CollectionSearch, followOwnedCopies } from '#collection/components';
import {
  CollectionSearchOptionsComponent,
  QuantityFilterOptionsComponent,
} from '#collection/components/filters';
import { CardResultsComponent } from '../results/card-results-component';
import { PagePreset } from './page-preset';
import { releaseOf } from './set-family';
import {
  countedCards,
  filterGroupsByQuantity,
  groupSetCards,
  type GroupStates,
  SET_GROUP_MODES,
  type SetGroup,
} from './set-groups';
import { SetHeaderComponent } from './set-header-component';
import { searchSet$ } from './set-search';

/**
 * The pause before the second group and between later ones. With four groups, the revealed number
 * is 1 at once, then 2, 3 and 4 after 100, 200 and 300 ms. A new list of groups starts again at 1.
 */
const REVEAL_STEP_MS = 100;

/** All cards of a set and its child sets, in groups and counted against the user's collection. */
@Component({
  selector: 'app-spoilers',
  imports: [
    CardGroupHeaderComponent,
    CardResultsComponent,
    ChoiceComponent,
    CollectionSearchOptionsComponent,
    DisplayModeComponent,
    EndOfResultsComponent,
    IonButton,
    IonIcon,
    LoadingSpinnerComponent,
    MasterDetailComponent,
    NavFiltersButtonComponent,
    NavMenuItemComponent,
    NotificationBlockComponent,
    PortalContentComponent,
    QuantityFilterOptionsComponent,
    RouterLink,
    SearchControlsComponent,
    SearchMenuItemsComponent,
    SetHeaderComponent,
    ShortcutsComponent,
  ],
  templateUrl: './set-view-page.html',
  styleUrl: './set-view-page.css',
})
export class SetViewPage extends MasterDetailPage {
  private readonly locale = inject(LOCALE_ID);
  private readonly route = inject(ActivatedRoute);
  private readonly catalogue = inject(CardsService);
  private readonly query = inject(CardsQuery);
  private readonly quantityFilter$ = inject(CollectionQuery).selectQuantityFilterState$;
  protected readonly collection = new CollectionSearch();
  private readonly grids: Signal<readonly CardResultsComponent[]> =
    viewChildren(CardResultsComponent);
  /**
   * States are keyed by group name alone and not by set, so folding a group also folds the group
   * of that name in other sets.
   */
  private readonly store = DynamicStore.createStore<{ groupStates: GroupStates }>({
    name: 'set-view-ui',
    persistent: true,
    initialState: { groupStates: {} },
  });

  protected readonly actions = inject(SetActionsService);
  protected readonly outlets = inject(NamedOutletService);
  protected readonly hasRoomForCharts = mediaSignal('>=sm');
  protected readonly groupByModes = SET_GROUP_MODES;

  protected readonly search = new SearchPageController({
    page: this,
    listId: 'set-view',
    emptyTermDisablesFilters: true,
    customFilters: [this.collection.mode$, this.quantityFilter$],
    // Wrapped in an arrow function because the grids and groups it reads are looked up at the time
    // of the call; the groups signal doesn't exist yet when this field is initialised.
    offsetOf: (index) => this.offsetOf(index),
  });

  /**
   * Has to stand below the collection and search fields, whose streams it reads, and has to run
   * while the page is constructed, because searchSet$ injects its services.
   */
  private readonly result$ = searchSet$({
    code$: this.parameter$('setCode'),
    term$: this.search.term$,
    scope$: this.collection.scope$(this.search.filtersEnabled$),
    retries$: this.search.retries$,
  });

  protected readonly result = signalOf(this.result$);
  protected readonly family = computed(() => this.result().family);
  protected readonly cards = computed(() => this.result().cards);
  protected readonly release = computed(() => releaseOf(this.family()?.set, this.locale));
  /**
   * A single card that exists on paper or in mtgo is enough. Cards without a list of games don't
   * count.
   */
  protected readonly showPrices = computed(() =>
    this.cards().some(({ games }) => games?.includes('paper') || games?.includes('mtgo')),
  );
  protected readonly owned = followOwnedCopies(
    // Where one printing stands for a card, the copies of all its printings are of interest.
    this.result$.pipe(map(({ cards, isUnique }) => ({ cards, exact: !isUnique }))),
  );

  /**
   * Read at once by the two presets below, which works because parameter$ starts with the snapshot
   * of the route. They take the value once; the grouping further down follows later changes of the
   * mode.
   */
  private readonly isSpoiler = signalOf(
    this.parameter$('mode').pipe(map((mode) => mode === 'spoiler')),
  );
  protected readonly displayMode = new PagePreset(
    this.query.selectDisplayMode$.pipe(map(toResultsDisplayMode)),
    (mode) => this.catalogue.updateDisplayMode(mode),
    this.isSpoiler() ? 'visual' : undefined,
  );
  protected readonly groupBy = new PagePreset(
    this.query.selectGroupByMode$,
    (mode) => this.catalogue.updateGroupByMode(mode),
    this.isSpoiler() ? 'date' : undefined,
  );

  private readonly sortBy = signalOf(this.query.selectSortByMode$);
  private readonly getPriceFn = toSignal(inject(PriceService).getPriceFn$);
  private readonly quantityFilter = toSignal(this.quantityFilter$);
  protected readonly groupStates = this.store.query.signal('groupStates');

  /**
   * Every group of the result, before the quantity filter. Empty while no family is known. The
   * price function may still be undefined here; when it arrives, the groups are formed again.
   */
  private readonly allGroups = computed(() => {
    const set = this.family()?.set;
    if (!set) return [];
    return groupSetCards(this.cards(), {
      set,
      groupBy: this.groupBy.value(),
      sortBy: this.sortBy(),
      isSpoiler: this.isSpoiler(),
      locale: this.locale,
      prices: { getPriceFn: this.getPriceFn() },
    });
  });

  /**
   * The quantity filter applies when it is active and the search has its filters enabled;
   * otherwise the groups pass unchanged. The custom equality keeps the former array when a new
   * computation gives an equal one, so that groups$ stays silent and the reveal doesn't start
   * over.
   */
  protected readonly groups = computed(
    () => {
      const filter = this.quantityFilter();
      if (!filter?.active || !this.search.filtersEnabled()) return this.allGroups();
      return filterGroupsByQuantity(this.allGroups(), this.owned(), filter);
    },
    { equal },
  );

  /**
   * Starts from allGroups and not from groups, so that narrowing the view by owned quantity
   * doesn't change the figures of the set.
   */
  protected readonly counted = computed(() =>
    countedCards(this.allGroups(), this.groupStates(), this.groupBy.value()),
  );

  private readonly groups$ = toObservable(this.groups);
  /** Groups are drawn one after another, so that the first is there at once. */
  protected readonly revealed = toSignal(
    this.groups$.pipe(
      switchMap(({ length }) =>
        timer(REVEAL_STEP_MS, REVEAL_STEP_MS).pipe(
          take(Math.max(length - 1, 0)),
          map((step) => step + 2),
          startWith(1),
        ),
      ),
    ),
    { initialValue: 1 },
  );

  private readonly openGroupMenu = oncePerPress((set: CardSet, group: SetGroup) =>
    this.actions.showGroupActionsMenu(set, group),
  );

  constructor() {
    super();
    addIcons({ addOutline, chevronDown, chevronUp, ellipsisHorizontal, ellipsisVertical });
    addIcons({ libraryOutline, pieChart, share, shareSocial });
    // The controller gets one flat list in the order of the groups. offsetOf translates its
    // indexes back, so both must go through the same groups signal.
    this.groups$
      .pipe(takeUntilDestroyed())
      .subscribe((groups) => this.search.showCards(groups.flatMap(({ cards }) => cards)));

    const binders = inject(CollectionService);
    // Makes the quantity filter known to the catalogue's search filters, which can then see
    // whether it is active and reset it to "any".
    const registration = this.catalogue.registerSearchFilter({
      section: 'general',
      enabled: this.quantityFilter$.pipe(map(({ active }) => active)),
      reset: () => binders.updateBinderQuantityFilter('any'),
    });
    // The catalogue service holds the registration, so the page has to withdraw it when it is
    // destroyed.
    inject(DestroyRef).onDestroy(() => registration.unsubscribe());
  }

  /**
   * Ionic calls this each time the page is entered, also on returning to a page kept in the
   * outlet, where the constructor doesn't run again.
   */
  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    this.search.enter();
  }

  /**
   * A group without a stored state counts as open, so its first toggle folds it. The states are
   * copied, which keeps the other groups and any other fields of this one, and gives the store a
   * new object.
   */
  protected toggleGroup({ name }: SetGroup, event: Event): void {
    DomEvents.stopPropagation(event);
    const states = this.groupStates();
    const state = { ...states[name], collapsed: !states[name]?.collapsed };
    this.store.update({ groupStates: { ...states, [name]: state } });
  }

  protected showGroupMenu(group: SetGroup, event: Event): void {
    DomEvents.stopPropagation(event);
    const set = this.family()?.set;
    if (set) this.openGroupMenu(set, group);
  }

  /** The list runs through all groups. A card of a folded group has no place to scroll to. */
  private offsetOf(index: number): number | undefined {
    // With groups of 10 and 5 cards, index 12 passes the first group, becomes 2, and is looked up
    // as the third card of the second group.
    for (const { cards } of this.groups()) {
      if (index < cards.length) {
        // The grid is found by the identity of its card array, not by position, since not every
        // group need have a grid. A copied array would find none and give undefined.
        return this.grids()
          .find((grid) => grid.cards() === cards)
          ?.offsetOf(index);
      }
      index -= cards.length;
    }
    return undefined;
  }

  /**
   * Gives the parameter trimmed and in lower case, and an empty string when the route lacks it, so
   * "ABC" and "abc" are the same set and cause one search.
   */
  private parameter$(name: string) {
    return this.route.paramMap.pipe(
      // Ionic's outlet holds the parameters back until the page has been made.
      startWith(this.route.snapshot.paramMap),
      map((parameters) => (parameters.get(name) ?? '').trim().toLowerCase()),
      distinctUntilChanged(),
    );
  }
}
