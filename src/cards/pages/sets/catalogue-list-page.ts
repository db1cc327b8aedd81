/*
 * Holds the state and the life cycle that catalogue lists have in common. On creation it schedules
 * a sync of the binders and lets the settings follow the sort parameter; on each entry it asks the
 * subclass to retry. Subclasses supply the data, the retry and the reset, and read the term and
 * settings as signals.
 */
import { Directive, inject, signal, viewChild } from '@angular/core';
import { addIcons } from 'ionicons';
import { library } from 'ionicons/icons';
import type { EndedSearch } from '#cards/components';
import { CollectionService } from '#collection/core';
import { MasterDetailPage } from '#shell/frame';
import { ScopedTimer, SearchBarComponent } from '#ui';
import { SetOverviewSettings } from './set-overview-state';

const SYNC_DELAY_MS = 500;
const SCROLL_MS = 100;

/** What the lists of all sets and of all precons share: their settings and the filter term. */
@Directive()
export abstract class CatalogueListPage extends MasterDetailPage implements EndedSearch {
  protected readonly searchbar = viewChild(SearchBarComponent);
  protected readonly settings = new SetOverviewSettings();
  readonly term = signal('');

  constructor() {
    super();
    addIcons({ library });
    const collection = inject(CollectionService);
    new ScopedTimer().start(SYNC_DELAY_MS, () => void collection.syncBinders());
    this.settings.followSortParameter();
  }

  /**
   * Since this runs on each entry, retry() must be cheap when nothing has failed.
   */
  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    this.retry();
  }

  updateFilterTerm(term: string): void {
    this.scrollToTop();
    this.term.set(term);
  }

  abstract resetSearch(refocus: boolean): void;

  /** Repeats the requests that have failed. */
  abstract retry(): void;

  /**
   * Does nothing while the content isn't there yet.
   */
  protected scrollToTop(): void {
    void this.masterDetail()?.content()?.scrollToTop(SCROLL_MS);
  }
}
