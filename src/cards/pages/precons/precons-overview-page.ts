import { NgTemplateOutlet } from '@angular/common';
import {
  Component,
  computed,
  inject,
  Injector,
  linkedSignal,
  resource,
  signal,
  viewChild,
} from '@angular/core';
import { rxResource } from '@angular/core/rxjs-interop';
import { IonTitle } from '@ionic/angular/ion-title';
import { addIcons } from 'ionicons';
import { library } from 'ionicons/icons';
import { map } from 'rxjs';
import { DeckSummaryComponent, type EndedSearch, EndOfResultsComponent } from '#cards/components';
import { CollectionService } from '#collection/core';
import { type Deck, DecksService, getCombinedZones } from '#decks/core';
import { MetagameService } from '#metagame/core';
import {
  MasterDetailComponent,
  MasterDetailPage,
  NavHeaderComponent,
  NavHeaderIconComponent,
} from '#shell/frame';
import {
  ChoiceComponent,
  LoadingSpinnerComponent,
  NavFiltersComponent,
  RequestFailedComponent,
  ScopedTimer,
  SearchBarComponent,
  VirtualItemDirective,
  VirtualScrollComponent,
} from '#ui';
import { CatalogueMenuComponent } from '../sets/catalogue-menu-component';
import { GROUP_BY_MODES, SetOverviewSettings } from '../sets/set-overview-state';
import { filterPrecons, groupPrecons, type PreconListRow, toPreconRows } from './precon-list';
import { PreconRowComponent } from './precon-row-component';

const SYNC_DELAY_MS = 500;
const SCROLL_MS = 100;
const ALL_AT_ONCE = 999_999;

/** All preconstructed decks, grouped by product, by day, by product tag or by colours. */
@Component({
  selector: 'app-precons',
  imports: [
    CatalogueMenuComponent,
    ChoiceComponent,
    DeckSummaryComponent,
    EndOfResultsComponent,
    IonTitle,
    LoadingSpinnerComponent,
    MasterDetailComponent,
    NavFiltersComponent,
    NavHeaderComponent,
    NavHeaderIconComponent,
    NgTemplateOutlet,
    PreconRowComponent,
    RequestFailedComponent,
    SearchBarComponent,
    VirtualItemDirective,
    VirtualScrollComponent,
  ],
  templateUrl: './precons-overview-page.html',
  styleUrl: './precons-overview-page.css',
})
export class PreconsOverviewPage extends MasterDetailPage implements EndedSearch {
  private readonly metagame = inject(MetagameService);
  private readonly deckService = inject(DecksService);
  private readonly menuInjector = inject(Injector);
  private readonly searchbar = viewChild(SearchBarComponent);

  protected readonly groupByModes = GROUP_BY_MODES;
  protected readonly settings = new SetOverviewSettings();
  protected readonly term = signal('');
  protected readonly trackByKey = (_index: number, { key }: PreconListRow) => key;

  protected readonly request = rxResource({
    stream: () => this.metagame.searchPreconDecks(0, { limit: ALL_AT_ONCE }),
  });
  protected readonly decks = computed(() =>
    this.request.hasValue() ? this.request.value() : undefined,
  );
  private readonly grouped = resource({
    params: () => {
      const decks = this.decks();
      return (
        decks && { decks: filterPrecons(decks, this.term()), mode: this.settings.groupByMode() }
      );
    },
    loader: async ({ params }) => toPreconRows(await groupPrecons(params.decks, params.mode)),
  });
  /** The rows stay while the next ones are being grouped. */
  protected readonly rows = linkedSignal<PreconListRow[] | undefined, PreconListRow[] | undefined>({
    source: this.grouped.value,
    computation: (rows, previous) => rows ?? previous?.value,
  });

  constructor() {
    super();
    addIcons({ library });
    const collection = inject(CollectionService);
    new ScopedTimer().start(SYNC_DELAY_MS, () => void collection.syncBinders());
    this.settings.followSortParameter();
  }

  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    this.retry();
  }

  updateFilterTerm(term: string): void {
    void this.masterDetail()?.content()?.scrollToTop(SCROLL_MS);
    this.term.set(term);
  }

  resetSearch(refocus: boolean): void {
    void this.searchbar()?.clear(null, { focus: refocus });
    this.settings.update({ displayMode: 'all' });
    this.updateFilterTerm('');
  }

  retry(): void {
    if (this.request.status() === 'error') this.request.reload();
  }

  async showActionsMenu(deck: Deck, event: Event): Promise<void> {
    const { DeckActionsService } = await import('#decks/actions');
    const population$ = this.deckService
      .populateDeck$(deck)
      .pipe(map((populated) => getCombinedZones(populated)));
    await this.menuInjector.get(DeckActionsService).showActionsMenu(deck, { event, population$ });
  }
}
