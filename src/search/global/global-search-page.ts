import { Component, computed, DestroyRef, effect, inject, viewChild } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { chevronDown, close, gridOutline, search } from 'ionicons/icons';
import { PriceContext } from '#cards/core';
import { TrackingService } from '#core';
import { type Shortcut, ShortcutsComponent } from '#platform';
import { TradeTotalsComponent } from '#search/trade';
import { TemplateDetailComponent } from '#shell/frame';
import { SwipeGestureService } from '#shell/menu';
import { KeepAwakeService } from '#shell/services';
import {
  ChoiceComponent,
  mediaSignal,
  ScopedTimer,
  SearchBarComponent,
  SegmentBarComponent,
} from '#ui';
import { CardRecords } from './card-records';
import { getSegmentName, getSegmentSearchPlaceholder } from './global-search-state';
import { QuickResults } from './quick-results';
import { SearchNavigation } from './search-navigation';
import { SearchState } from './search-state';
import { CardsSegmentComponent } from './segments/cards-segment-component';
import { DeckSearch } from './segments/deck-search';
import { DecksSegmentComponent } from './segments/decks-segment-component';
import { RecentSegmentComponent } from './segments/recent-segment-component';
import { RulesSearch } from './segments/rules-search';
import { RulesSegmentComponent } from './segments/rules-segment-component';
import { TradeSegmentComponent } from './segments/trade-segment-component';

/** The menu takes the focus for itself when it has slid in. */
const FOCUS_DELAY_MS = 500;

/** One field for cards, decks, binders and rules, and the trade tool. Each segment is a component. */
@Component({
  selector: 'app-global-search',
  imports: [
    CardsSegmentComponent,
    ChoiceComponent,
    DecksSegmentComponent,
    IonButton,
    IonIcon,
    RecentSegmentComponent,
    RulesSegmentComponent,
    SearchBarComponent,
    SegmentBarComponent,
    ShortcutsComponent,
    TemplateDetailComponent,
    TradeSegmentComponent,
    TradeTotalsComponent,
  ],
  providers: [CardRecords, DeckSearch, QuickResults, RulesSearch, SearchNavigation, SearchState],
  templateUrl: './global-search-page.html',
  styleUrl: './global-search-page.css',
  host: { '(document:pointerdown)': 'keepAwake()' },
})
export class GlobalSearchPage {
  protected readonly state = inject(SearchState);
  protected readonly navigation = inject(SearchNavigation);
  protected readonly decks = inject(DeckSearch);
  protected readonly prices = inject(PriceContext);
  private readonly results = inject(QuickResults);
  private readonly sleep = inject(KeepAwakeService);
  private readonly searchbar = viewChild(SearchBarComponent);
  private readonly frame = viewChild(TemplateDetailComponent);

  protected readonly mobile = mediaSignal('<md, <hsm');
  protected readonly title = computed(() => getSegmentName(this.state.segment()));
  protected readonly placeholder = computed(() =>
    getSegmentSearchPlaceholder(this.state.segment()),
  );
  /** A colon or a sign in the text of a rule is no query. */
  protected readonly isAdvanced = computed(
    () => this.results.isAdvanced() && this.state.segment() !== 'rules',
  );

  protected readonly shortcuts: Shortcut[] = [
    { key: 'esc', preventDefault: true, command: () => this.navigation.dismiss() },
    {
      key: ['ctrl + shift + f', 'meta + shift + f'],
      preventDefault: true,
      allowInInputs: true,
      command: () => this.setSearchFocus(),
    },
  ];

  constructor() {
    addIcons({ chevronDown, close, gridOutline, search });
    effect(() => {
      this.state.searchbar.set(this.searchbar());
      this.state.frame.set(this.frame());
    });

    const swipes = inject(SwipeGestureService);
    swipes.enable(false);
    inject(DestroyRef).onDestroy(() => {
      swipes.enable();
      void this.sleep.enable();
    });
    this.readQuery();
  }

  setSearchFocus(): void {
    void this.searchbar()?.setFocus();
  }

  /** The bar also reports a text that the page has just put into it. */
  protected typed(text: string): void {
    if (text !== this.state.fieldText()) this.state.updateFilterTerm(text);
  }

  /** Ionic's menu would close on an Escape that bubbles up to it. */
  protected leaveField(event: Event): void {
    event.stopPropagation();
    event.preventDefault();
    void this.searchbar()?.clearFocus();
  }

  protected keepAwake(): void {
    // A browser may refuse the lock, which only lets the screen dim as it always does.
    this.sleep.enable(false).catch(() => undefined);
  }

  private readQuery(): void {
    const query = inject(ActivatedRoute).snapshot.queryParamMap;
    const segment = query.get('segment')?.trim().toLowerCase();
    const label = segment || this.state.segment();
    void inject(TrackingService).track('display', { category: 'global-search', label });

    // The trade is shown on opening only when it is asked for.
    if (!this.state.setSegment(segment) && this.state.segment() === 'trade') {
      this.state.setSegment('recent');
    }
    const term = query.get('term');
    if (term) inject(RulesSearch).openTerm(term);
    if (query.get('focus')) new ScopedTimer().start(FOCUS_DELAY_MS, () => this.setSearchFocus());
  }
}
