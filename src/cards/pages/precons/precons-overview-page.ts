/*
 * Loads the preconstructed decks in one request and does the searching and grouping in the page.
 * Data runs through a chain of signals: the request gives the decks, the decks with the search
 * term and the chosen mode give the grouped rows, and the last finished rows are what `rows`
 * holds. A new term or mode therefore regroups without another request. The term, the settings and
 * the search bar come from the base class.
 */
import { NgTemplateOutlet } from '@angular/common';
import { Component, computed, inject, Injector, linkedSignal, resource } from '@angular/core';
import { rxResource } from '@angular/core/rxjs-interop';
import { IonTitle } from '@ionic/angular/ion-title';
import { map } from 'rxjs';
import { DeckSummaryComponent, EndOfResultsComponent } from '#cards/components';
import { type Deck, DecksService, getCombinedZones } from '#decks/core';
import { MetagameService } from '#metagame/core';
import { MasterDetailComponent, NavHeaderComponent, NavHeaderIconComponent } from '#shell/frame';
import {
  ChoiceComponent,
  LoadingSpinnerComponent,
  NavFiltersComponent,
  RequestFailedComponent,
  rowHeightOf,
  SearchBarComponent,
  VirtualItemDirective,
  VirtualScrollComponent,
} from '#ui';
import { CatalogueListPage } from '../sets/catalogue-list-page';
import { CatalogueMenuComponent } from '../sets/catalogue-menu-component';
import { GROUP_BY_MODES } from '../sets/set-overview-state';
import { filterPrecons, groupPrecons, type PreconListRow, toPreconRows } from './precon-list';
import { PreconRowComponent } from './precon-row-component';

/**
 * The limit of the single request, which starts at 0. No further pages are asked for, so a lower
 * number could cut decks off the list.
 */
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
export class PreconsOverviewPage extends CatalogueListPage {
  private readonly metagame = inject(MetagameService);
  private readonly deckService = inject(DecksService);
  /**
   * Kept for `showActionsMenu`, which needs a service after an `await`, where `inject` no longer
   * works.
   */
  private readonly menuInjector = inject(Injector);

  /** As in the styles of a row. */
  protected readonly rowHeight = rowHeightOf(60);
  protected readonly groupByModes = GROUP_BY_MODES;
  /**
   * Deck ids alone would not do, since a deck can stand in several colour groups.
   */
  protected readonly trackByKey = (_index: number, { key }: PreconListRow) => key;

  protected readonly request = rxResource({
    stream: () => this.metagame.searchPreconDecks(0, { limit: ALL_AT_ONCE }),
  });
  /**
   * Reading the value of a failed request throws, hence the check first.
   */
  protected readonly decks = computed(() =>
    this.request.hasValue() ? this.request.value() : undefined,
  );
  /**
   * While there are no decks the params are undefined and the loader doesn't run. A change of term
   * or mode during grouping starts a new run, and the result of the old one is ignored.
   */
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
    // `grouped` has no value while it loads for new params, so the previous rows are carried over.
    // An empty array is a result too and replaces them; only undefined falls back.
    computation: (rows, previous) => rows ?? previous?.value,
  });

  /**
   * The term is also reset directly, so the filter is cleared even if the search bar isn't there.
   */
  resetSearch(refocus: boolean): void {
    void this.searchbar()?.clear(null, { focus: refocus });
    this.settings.update({ displayMode: 'all' });
    this.updateFilterTerm('');
  }

  retry(): void {
    // Does nothing unless the request has failed, so repeated calls can't restart one that is
    // still running.
    if (this.request.status() === 'error') this.request.reload();
  }

  async showActionsMenu(deck: Deck, event: Event): Promise<void> {
    // Loaded when a menu is first asked for, which keeps the deck actions out of the page's own
    // code.
    const { DeckActionsService } = await import('#decks/actions');
    // Only described here, not subscribed to: the menu gets the stream and decides when to use the
    // full deck.
    const population$ = this.deckService
      .populateDeck$(deck)
      .pipe(map((populated) => getCombinedZones(populated)));
    await this.menuInjector.get(DeckActionsService).showActionsMenu(deck, { event, population$ });
  }
}
