import { inject, Service, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { firstValueFrom } from 'rxjs';
import { AuthService } from '#core';
import { transaction } from '#platform';
import type { Article } from '../content-records';
import { type ArticleFilter, ContentClient } from './content-client';
import { ContentQuery } from './content-query';
import { ContentStore, type ContentUI } from './content-store';
import { searchKey } from './search-key';

export type RefreshState = 'loading' | 'done' | 'no matches' | 'failed';

export interface Refresh {
  /** The `searchKey` of the text that was asked for. */
  text: string;
  state: RefreshState;
}

/**
 * Loads, pages through and reports articles. Requests may overlap and be answered in any order:
 * only the latest refresh counts, and a page is only ever appended to the list it was asked for.
 */
@Service()
export class ContentService {
  private readonly client = inject(ContentClient);
  private readonly store = inject(ContentStore);

  /** Replaced when a refresh starts or ends, so a reply can tell by identity that it is late. */
  private readonly latest = signal<Refresh | null>(null);
  private featuredLoads = 0;

  readonly query = inject(ContentQuery);
  readonly latestRefresh = this.latest.asReadonly();

  constructor() {
    inject(AuthService)
      .deauthenticated$.pipe(takeUntilDestroyed())
      .subscribe(() => this.reset());
  }

  /** Reloads the featured items and the first page. A page without articles changes nothing. */
  async refresh(filter: ArticleFilter = {}): Promise<void> {
    // The stored featured items stay; the articles don't depend on them.
    this.loadFeaturedContent().catch(() => undefined);
    const text = searchKey(filter.text);
    const asked: Refresh = { text, state: 'loading' };
    this.latest.set(asked);
    try {
      const { docs, hasNextPage } = await firstValueFrom(this.client.getArticles(0, filter));
      if (this.latest() !== asked) return;
      if (docs?.length) this.replaceList(text, docs, hasNextPage);
      this.latest.set({ text, state: docs?.length ? 'done' : 'no matches' });
    } catch (error) {
      if (this.latest() === asked) this.latest.set({ text, state: 'failed' });
      throw error;
    }
  }

  /** Appends the next page, unless the list answers another text or is being refreshed. */
  async loadMoreArticles(filter: ArticleFilter = {}): Promise<void> {
    const refresh = this.latest();
    const { listText, ui } = this.store.getValue();
    if (refresh?.state === 'loading' || listText !== searchKey(filter.text)) return;

    const page = ui.nextPage ?? 0;
    const { docs, hasNextPage } = await firstValueFrom(this.client.getArticles(page, filter));
    const now = this.store.getValue();
    if (this.latest() !== refresh || now.listText !== listText || now.ui.nextPage !== page) return;
    // An empty page is the end, whatever the one before it promised.
    if (!docs?.length) return this.updateUI({ hasNextPage: false });
    transaction(() => {
      this.store.add(docs);
      this.updateUI({ nextPage: page + 1, hasNextPage });
    });
  }

  async loadFeaturedContent(): Promise<void> {
    const load = ++this.featuredLoads;
    const reply = await firstValueFrom(this.client.getFeaturedContent());
    if (load === this.featuredLoads) this.store.update({ featuredContent: reply?.docs ?? [] });
  }

  /** Hides an article at once and for good, then reports it. */
  async flag(article: Article): Promise<void> {
    if (!article.id) return;
    const id = article.id.trim();
    const { flagged = [], saved = [] } = this.store.getValue().articles;
    this.store.update({
      articles: {
        flagged: flagged.includes(id) ? flagged : [...flagged, id],
        saved: saved.filter((savedId) => savedId !== id),
      },
    });
    await firstValueFrom(this.client.flagInappropriate(article.id));
  }

  updateUI(ui: Partial<ContentUI>): void {
    this.store.updateUI(ui);
  }

  /** Empties the store. Replies that are still under way are dropped. */
  reset(): void {
    this.latest.set(null);
    this.featuredLoads++;
    this.store.reset();
  }

  private replaceList(listText: string, articles: readonly Article[], hasNextPage: boolean): void {
    transaction(() => {
      this.store.removeAll();
      this.store.add(articles);
      this.store.update({ listText });
      this.updateUI({ nextPage: 1, hasNextPage });
    });
  }
}
