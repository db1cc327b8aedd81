import { computed, inject, signal, untracked } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { switchMap } from 'rxjs';
import { AuthService, StorageService } from '#core';
import { signalOf } from '#platform';
import { ContentService, type RefreshState } from './content-service';
import { searchKey } from './search-key';

/**
 * One page's claim on the shared list of articles. Ionic keeps pages alive after they were left,
 * so the list belongs to the page in view, which reloads it if it answers another page's text.
 *
 * Create it in an injection context; it refreshes at once. None of its promises rejects.
 */
export class ArticleFeed {
  private readonly content = inject(ContentService);
  private readonly listText = this.content.query.signal('listText');
  private readonly hasNextPage = this.content.query.signal(({ ui }) => ui.hasNextPage);
  private readonly visibleArticles = signalOf(this.content.query.selectVisibleArticles$);
  private readonly text = signal('');
  private readonly hasRefreshed = signal(false);
  private readonly pageFailed = signal(false);
  private isInView = true;

  /** The search text without surplus white space; empty for the latest articles. */
  readonly term = computed(() => searchKey(this.text()));
  /** Whether the stored list answers this page's text. */
  readonly ownsList = computed(() => this.listText() === this.term());
  /** The visible articles; none while the list answers another text. */
  readonly ownArticles = computed(() => (this.ownsList() ? this.visibleArticles() : []));
  readonly hasPageFailed = this.pageFailed.asReadonly();

  /** How the latest refresh with this page's text stands. */
  readonly state = computed((): RefreshState => {
    const refresh = this.content.latestRefresh();
    if (refresh?.text === this.term()) return refresh.state;
    return this.ownsList() ? 'done' : 'loading';
  });

  readonly canLoadMore = computed(
    () =>
      this.hasRefreshed() &&
      this.ownsList() &&
      this.hasNextPage() &&
      !this.pageFailed() &&
      (this.state() === 'done' || this.state() === 'failed'),
  );

  constructor() {
    const storage = inject(StorageService);
    // A sign-out empties the storage, which would take an earlier reply with it.
    inject(AuthService)
      .deauthenticated$.pipe(
        switchMap(() => storage.settled()),
        takeUntilDestroyed(),
      )
      .subscribe(() => this.claimList());
    untracked(() => void this.refresh());
  }

  /** Call it from the page's `ionViewDidEnter` and `ionViewDidLeave`. */
  setInView(isInView: boolean): void {
    this.isInView = isInView;
    untracked(() => this.claimList());
  }

  /** Searches for a text, unless it differs from the current one only in white space. */
  search(text: string): void {
    if (searchKey(text) === this.term()) return;
    this.text.set(text);
    if (this.isInView) void this.refresh();
  }

  async refresh(): Promise<void> {
    this.pageFailed.set(false);
    try {
      await this.content.refresh({ text: this.text() });
      this.hasRefreshed.set(true);
    } catch {
      // The failure shows in `state`.
    }
  }

  async loadMore(): Promise<void> {
    const refresh = this.content.latestRefresh();
    this.pageFailed.set(false);
    try {
      await this.content.loadMoreArticles({ text: this.text() });
    } catch {
      if (this.content.latestRefresh() === refresh) this.pageFailed.set(true);
    }
  }

  private claimList(): void {
    if (!this.isInView) return;
    const refresh = this.content.latestRefresh();
    const comingText = refresh?.state === 'loading' ? refresh.text : this.listText();
    if (comingText !== this.term()) void this.refresh();
  }
}
