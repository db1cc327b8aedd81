/*
 * Takes in viewed cards, decks, binders, articles and searches, and gives them back as observable
 * lists. The add methods cut an item down to the fields worth storing where its kind has such a
 * list, and all end in one private add, which stamps, stores and trims. Reading goes through the
 * query, writing through the store. Deletions made elsewhere arrive through the sync results, to
 * which the constructor subscribes for the life of the service.
 */
import { inject, Service } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { map, type Observable } from 'rxjs';
import { transaction } from '#platform';
import { Arrays, Objects, Time } from '#util';
import { SyncResults } from '../sync/sync-results';
import type {
  RecentBinder,
  RecentCard,
  RecentDeck,
  RecentItem,
  RecentItemGroups,
  RecentItemType,
  RecentKinds,
} from './recent-item';
import { RecentItemsQuery } from './recent-items-query';
import { RecentItemsStore } from './recent-items-store';

const CARD_FIELDS = [
  'id',
  'name',
  'flavor_name',
  'oracle_id',
  'mana_cost',
  'collector_number',
  'set_code',
] as const;
const LIST_FIELDS = ['id', 'source', 'sourceId', 'checksum', 'name', 'featuredCard'] as const;

/** Remembers the last few things of each kind that the user has looked at. */
@Service()
export class RecentItemsService {
  /**
   * The limit holds for each kind by itself, not for the whole store.
   */
  static readonly MAX_LATEST = 10;
  static readonly ARTICLES_KEY = 'article';
  static readonly BINDERS_KEY = 'binder';
  static readonly CARDS_KEY = 'card';
  static readonly DECKS_KEY = 'deck';
  static readonly SEARCHES_KEY = 'search';

  private readonly store = inject(RecentItemsStore);
  private readonly query = inject(RecentItemsQuery);

  constructor() {
    const results = inject(SyncResults);
    results
      .ofType('DECK_SYNC', 'BINDER_SYNC')
      .pipe(takeUntilDestroyed())
      .subscribe(({ deleted }) => this.store.remove(deleted.map(({ id }) => id)));
    // A visitor's deletion waits for a sign-in to be carried out, and may wait forever.
    results.markedForDeletion$.pipe(takeUntilDestroyed()).subscribe((id) => this.remove(id));
  }

  addRecentlyViewedCard(card: RecentCard): void {
    // Of each face only the image addresses are kept; a card without faces gets undefined here.
    const card_faces = card.card_faces?.map(({ image_uris }) => ({ image_uris }));
    this.add('card', card.id, { ...Objects.pick(card, CARD_FIELDS), card_faces });
  }

  addRecentlyViewedDeck(deck: RecentDeck): void {
    this.add('deck', deck.id, Objects.pick(deck, [...LIST_FIELDS, 'format']));
  }

  addRecentlyViewedBinder(binder: RecentBinder): void {
    this.add(
      'binder',
      binder.id,
      Objects.pick(binder, [...LIST_FIELDS, 'totalCards', 'type', 'value']),
    );
  }

  /**
   * Stored whole, so a large article takes up its full size in the store.
   */
  addRecentlyViewedArticle<Article extends RecentKinds['article']>(article: Article): void {
    this.add('article', article.id, article);
  }

  addRecentlyViewedCardSearch(id: string, search: object): void {
    this.add('search', id, search);
  }

  /** The recent items by kind, newest first. */
  getRecentItems(): Observable<RecentItemGroups> {
    return this.query
      .selectAll()
      .pipe(map((items) => Arrays.toDictionaryTable(newestFirst(items), 'type')));
  }

  /**
   * Like the other lists of one kind, this one is in order of first adding. Only getRecentItems
   * sorts by the last view.
   */
  getRecentlyViewedCards(): Observable<RecentItem<'card'>[]> {
    return this.query.selectOfType('card');
  }

  getRecentlyViewedDecks(): Observable<RecentItem<'deck'>[]> {
    return this.query.selectOfType('deck');
  }

  getRecentlyViewedBinders(): Observable<RecentItem<'binder'>[]> {
    return this.query.selectOfType('binder');
  }

  getRecentlyViewedArticles(): Observable<RecentItem<'article'>[]> {
    return this.query.selectOfType('article');
  }

  getRecentlyViewedCardSearches(): Observable<RecentItem<'search'>[]> {
    return this.query.selectOfType('search');
  }

  remove(id: string): void {
    this.store.remove(id);
  }

  clearRecentItems(): void {
    this.store.reset();
  }

  private add<Type extends RecentItemType>(type: Type, id: string, item: RecentKinds[Type]): void {
    // An item with an empty id is passed over without an error.
    if (!id) return;
    // The same id is left out, so viewing an item again replaces its entry and does not use up a
    // second place.
    const others = newestFirst(
      this.query.getAll({ filterBy: (other) => other.type === type && other.id !== id }),
    );
    // The item comes first also within one millisecond, or after the clock was set back.
    const updated = Time.stampAfter(others[0]?.updated);
    // The three writes belong together: between put and remove a kind can hold eleven items.
    transaction(() => {
      this.store.update({ updated });
      this.store.put({ id, type, item: Objects.clone(item), updated });
      // Nine others stay beside the new item. With ten others, newest first, slice(9) leaves just
      // the oldest to remove.
      this.store.remove(others.slice(RecentItemsService.MAX_LATEST - 1).map((other) => other.id));
    });
  }
}

/**
 * Sorts a copy, because sort works in place and the array belongs to the caller. It needs real
 * dates, which is why the store revives them after loading.
 */
function newestFirst(items: readonly RecentItem[]): RecentItem[] {
  return [...items].sort((a, b) => b.updated.getTime() - a.updated.getTime());
}
