/*
 * Builds the requests for articles, featured items and feeds, and hands back the observable of
 * each reply without keeping any state. Paths are passed as lists of segments to one shared
 * `RestApi`. Calls about saved articles and subscriptions go through one helper that puts the
 * user's id into the path.
 */
import { inject, Service } from '@angular/core';
import { EMPTY, type Observable } from 'rxjs';
import { AuthService, type PagedResult, type RequestPath, RestApi } from '#core';
import type { Article, ContentFeed, FeaturedContentItem } from '../content-records';
import { ContentServiceAddress } from './content-module';

export interface ArticleFilter {
  /** Words to find in title, description and author. */
  text?: string;
}

/** The content area of the back end. Saved articles and subscriptions need a signed-in user. */
@Service()
export class ContentClient {
  private readonly api = new RestApi(ContentServiceAddress);
  private readonly auth = inject(AuthService);

  getFeaturedContent(): Observable<{ docs?: FeaturedContentItem[] }> {
    return this.api.get(['content', 'items', 'featured']);
  }

  /** The pages of articles count from 0. */
  getArticles(page = 0, { text }: ArticleFilter): Observable<PagedResult<Article>> {
    // Blank text is sent as null, the same as no text. Other text goes out as it was typed: " burn
    // " keeps its spaces, while "   " becomes null.
    const query = { page, text: text?.trim() ? text : null };
    return this.api.get(['content', 'articles', 'all'], { query });
  }

  getFeeds(): Observable<ContentFeed[]> {
    return this.api.get(['content', 'articles', 'feeds']);
  }

  getSavedArticles(): Observable<unknown> {
    return this.api.get(this.userPath('saved'));
  }

  saveArticle(articleId: string): Observable<unknown> {
    return this.api.post(this.userPath('saved', articleId), {});
  }

  unsaveArticle(articleId: string): Observable<unknown> {
    return this.api.delete(this.userPath('saved', articleId));
  }

  getSubscribedFeeds(): Observable<unknown> {
    return this.api.get(this.userPath('feeds'));
  }

  subscribeFeed(feedId: string): Observable<unknown> {
    return this.api.post(this.userPath('feeds', feedId), {});
  }

  unsubscribeFeed(feedId: string): Observable<unknown> {
    return this.api.delete(this.userPath('feeds', feedId));
  }

  flagInappropriate(articleId: string): Observable<string> {
    // `EMPTY` completes without a value, so `firstValueFrom` would reject on it.
    // `ContentService.flag` returns before this call when the id is empty.
    if (!articleId) return EMPTY;
    const body = { inappropriate: true };
    return this.api.text('PUT', ['content', 'articles', articleId, 'report'], { body });
  }

  /**
   * For user "u1", `userPath('saved', 'a1')` gives users, u1, articles, saved, a1. Without a user
   * it throws during the call itself, not through the returned observable.
   */
  private userPath(...rest: string[]): RequestPath {
    const userId = this.auth.getUserId();
    if (!userId) throw new Error('Saved articles and subscriptions need a signed-in user.');
    return ['users', userId, 'articles', ...rest];
  }
}
