/*
 * Keeps the printings of the current card as a list that grows page by page. Card, filter text and
 * games mode form a query, which an effect hands to the paginator while the versions segment is
 * open. The pages and failures come back through the paginator's events, and those handlers write
 * them to the one signal that readers see.
 */
import { computed, DestroyRef, effect, inject, Injectable, signal, untracked } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import {
  type Card,
  CardPopulater,
  CardSearchClient,
  CardsQuery,
  type SearchOptions,
} from '#cards/core';
import { signalOf } from '#platform';
import { equal } from '#util';
import { CardDetail } from '../card-detail';
import { CardSegments } from '../card-segments';
import { versionsQuery } from './versions-query';

export interface CardDetailVersions {
  /** The printings loaded so far. */
  visible: readonly Card[];
  hasNextPage: boolean;
  /** "loading" is only the wait for the first page; a failure may be that of any page. */
  status: 'loading' | 'ready' | 'failed';
}

/**
 * hasNextPage has to start as true, or loadNextPage would return before asking for the first page.
 */
const NONE_YET: CardDetailVersions = { visible: [], hasNextPage: true, status: 'loading' };

/** The printings of the card shown. They are asked for only while their segment is open. */
@Injectable()
export class CardVersions {
  private readonly detail = inject(CardDetail);
  private readonly segments = inject(CardSegments);
  private readonly populater = inject(CardPopulater);
  private readonly paginator = inject(CardSearchClient).getPaginator();
  private readonly loaded = signal(NONE_YET);

  readonly filter = signal('');
  readonly gamesMode = signalOf(inject(CardsQuery).selectGamesMode$);
  readonly list = this.loaded.asReadonly();

  private readonly query = computed(
    () => {
      const id = this.detail.current()?.oracle_id;
      return id ? versionsQuery(id, this.filter(), this.gamesMode()) : null;
    },
    { equal },
  );

  constructor() {
    const { events } = this.paginator;
    events
      .onPageLoaded()
      .pipe(takeUntilDestroyed())
      .subscribe(({ docs, hasNextPage, failed }) => {
        // The printings already loaded stay as they are; the failed status is set by the onError
        // handler.
        if (failed) return;
        void this.populater.put(docs);
        // Copied, so that the signal receives a new array for each page.
        const visible = [...this.paginator.getLoadedResults()];
        this.loaded.set({ visible, hasNextPage, status: 'ready' });
      });
    events
      .onError()
      .pipe(takeUntilDestroyed())
      .subscribe(() => this.setStatus('failed'));
    inject(DestroyRef).onDestroy(() => this.paginator.destroy());

    effect(() => {
      const query = this.query();
      const isOpen = this.segments.segment() === 'versions';
      // search reads the list and also sets it. If that read were tracked, a failure would rerun
      // the effect, find the status failed and ask again, over and over.
      if (query && isOpen) untracked(() => this.search(query));
    });
  }

  /** After a failure, this asks for the same page again. */
  async loadNextPage(): Promise<void> {
    const { visible, hasNextPage } = this.list();
    if (!hasNextPage) return;
    // With 50 printings visible, a retry goes back to ready and the list stays in place; with
    // none, it shows the wait for the first page.
    this.setStatus(visible.length ? 'ready' : 'loading');
    await this.paginator.loadNextPage();
  }

  private search(query: SearchOptions): void {
    // Reopening the segment with an unchanged query keeps the pages already loaded. After a
    // failure the same query is started afresh from its first page.
    if (equal(query, this.paginator.getOpts()) && this.list().status !== 'failed') return;
    this.paginator.find(query, { search: false, quiet: true });
    // Must come before loadNextPage: if the previous query had reached its end, its hasNextPage of
    // false would stop the new one from loading.
    this.loaded.set(NONE_YET);
    void this.loadNextPage();
  }

  private setStatus(status: CardDetailVersions['status']): void {
    this.loaded.update((list) => ({ ...list, status }));
  }
}
