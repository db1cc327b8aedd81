import { DestroyRef, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { Router } from '@angular/router';
import {
  catchError,
  debounceTime,
  defer,
  exhaustMap,
  filter,
  fromEvent,
  identity,
  map,
  merge,
  type Observable,
  skip,
  switchMap,
  tap,
  throwError,
  timer,
} from 'rxjs';
import {
  ApiUtil,
  type GuardedWriterOptions,
  httpStatusOf,
  isUnsent,
  SyncEngine,
  SyncError,
  type SyncItem,
  SyncState,
} from '#core';
import { type EntityStoreWithUI, transaction } from '#platform';
import type { Nil } from '#util';
import { followRevivals } from './follow-revivals';
import type { StoredListsClient } from './stored-lists-client';
import type { StoredListsQuery, StoredListUI } from './stored-lists-query';

const RETRY_MS = 30_000;

/** No answer, or one that says to come back later. */
const PASSING_STATUSES = [0, 408, 429, 502, 503, 504];

type StoredList = SyncItem & { private?: boolean | null };

export interface StoredListsSyncOptions<
  E extends StoredList,
  U extends StoredListUI<E>,
  S extends object,
> extends GuardedWriterOptions<E> {
  /** What error messages call one item. */
  noun: 'deck' | 'binder';
  client: StoredListsClient<E>;
  query: StoredListsQuery<E, U, S>;
}

/** Connects a store of decks or binders to the sync engine, and to the user's comings and goings. */
export abstract class StoredListsSync<
  E extends StoredList,
  U extends StoredListUI<E>,
  S extends object,
> extends SyncEngine<E, U, S> {
  private readonly destroyRef = inject(DestroyRef);
  private readonly router = inject(Router);
  /** The items as they were stored when the user deleted them. */
  private readonly deleted = new Map<string, E>();

  constructor(
    protected readonly store: EntityStoreWithUI<E, U, S>,
    private readonly lists: StoredListsSyncOptions<E, U, S>,
  ) {
    super(store, lists);
  }

  getRemoteItems(userId: string): Observable<E[]> {
    return this.lists.client.getAllOwned(userId);
  }

  loadFromServer(item: E | Nil): Observable<E | null> {
    const { client, noun } = this.lists;
    if (!item?.id)
      return throwError(() => new Error(`Must provide ${noun} to load, with valid ID`));
    return client.get(item.id).pipe(map((reply) => reply?.doc));
  }

  saveToServer(item: E, { userId }: { userId: string; remote?: E }): Observable<E | Nil> {
    return this.lists.client.save(userId, item).pipe(map((reply) => reply?.doc));
  }

  deleteRemote(item: E | Nil, userId: string): Observable<unknown> {
    const { client, noun } = this.lists;
    if (!item)
      return throwError(() => new Error(`No ${noun} provided to delete from remote server.`));
    return client.delete(userId, item);
  }

  findUndeleted(ids: readonly string[], userId: string): Observable<string[]> {
    return this.lists.client.findUndeleted(userId, ids);
  }

  /** What either copy keeps private stays so: the user chooses between entries, not to publish them. */
  override withKept(copy: E, other: E): E {
    return other.private && !copy.private ? { ...copy, private: true } : copy;
  }

  override markForDeletion({ id }: { id: string }, undoOffer?: Promise<unknown>): void {
    const stored = this.writer.get(id);
    if (stored) this.deleted.set(id, stored);
    super.markForDeletion({ id }, undoOffer);
  }

  /**
   * Restores the stored copy that was deleted: the page's may be older, or a search hit without
   * cards.
   */
  override restore(item: E): Promise<E> {
    const deleted = this.deleted.get(item.id);
    this.deleted.delete(item.id);
    return super.restore(deleted ?? item);
  }

  /** Stores what a loader brought, except over edits. Without `ui`, other people's items are DISABLED. */
  storeLoaded(copies: readonly E[], ui?: Partial<U>): void {
    const mayEdit = (item: E) => this.lists.query.mayEdit(item);
    this.writer.storeLoaded(copies, { userId: this.auth.getUserId(), mayEdit, ui });
  }

  /**
   * Sends a loader's request once it is known who is signed in. If that user has left by the time
   * of the reply, it counts as empty: it may hold what only they were allowed to see.
   */
  fetchForUser(request$: Observable<E[]>): Observable<E[]> {
    return this.auth.ready$.pipe(
      switchMap(() => {
        const session = this.auth.getSession();
        return request$.pipe(
          map((items) => (!session.userId || session === this.auth.getSession() ? items : [])),
        );
      }),
    );
  }

  /**
   * `fetchForUser` for the items of these ids. A failed request counts as an empty reply, unless
   * `errorOnFail` is set and one of the items isn't stored either.
   */
  fetchItems(
    ids: readonly string[],
    request$: Observable<E[]>,
    { errorOnFail }: { errorOnFail?: boolean },
  ): Observable<E[]> {
    return this.fetchForUser(request$).pipe(
      catchError((error: unknown) => {
        const isMissing = httpStatusOf(error) === 404;
        const isStored = ids.every((id) => this.lists.query.hasEntity(id));
        if (errorOnFail && !isMissing && !isStored) throw error;
        return ApiUtil.handleError<E[]>(`get ${this.lists.noun}s`, [])(error);
      }),
    );
  }

  /** Requests the items of these ids, for `fetchItems`. */
  requestItems(ids: readonly string[]): Observable<E[]> {
    return this.lists.client.getAll(ids).pipe(
      map((reply) => {
        // A reply without a list, or with a part of it, says nothing about the rest.
        if (Array.isArray(reply?.docs) && !reply.nextPage) this.dropHidden(ids, reply.docs);
        return reply?.docs ?? [];
      }),
    );
  }

  /** The same for one item, by its own path. */
  requestItem(id: string): Observable<E[]> {
    return this.lists.client.get(id).pipe(
      map((reply) => {
        if (reply?.doc === null) this.dropHidden([id], []);
        return reply?.doc ? [reply.doc] : [];
      }),
    );
  }

  /** From now on syncs at every sign-in, after `quietMillis`, and empties the store at every sign-out. */
  followUser(quietMillis = 0): void {
    // This code loads on demand, so the user may have signed in before anybody here was listening.
    const signedInEarlier$ = defer(() => this.ready().then(() => this.auth.settled())).pipe(
      filter(() => this.auth.isAuthenticated()),
    );
    merge(this.auth.authenticated$, signedInEarlier$)
      .pipe(
        tap(() => this.claimVisited()),
        quietMillis ? debounceTime(quietMillis) : identity,
        takeUntilDestroyed(this.destroyRef),
      )
      // With `catchUp`, since a page may have asked for a run just before, when nobody was signed in.
      .subscribe(() => void this.requestSync({ catchUp: true }));

    // Edits to a copy that another device has replaced would be a conflict.
    const isSeenAgain$ = fromEvent(document, 'visibilitychange').pipe(
      filter(() => !document.hidden),
    );
    const isUnlocked$ = this.lists.query.selectActiveId().pipe(
      switchMap((id) => this.lists.query.ui.selectEntity(id, (ui) => ui.editing).pipe(skip(1))),
      filter(Boolean),
    );
    merge(isSeenAgain$, isUnlocked$)
      .pipe(
        filter(() => this.auth.isAuthenticated()),
        takeUntilDestroyed(this.destroyRef),
      )
      .subscribe(() => void this.requestSync());

    // Another user's list on screen may have changed too, or be private by now.
    isSeenAgain$
      .pipe(
        map(() => this.lists.query.getActive()),
        filter((item) => !!item),
        filter((item) => item.source === 'user' && !this.lists.query.mayEdit(item)),
        switchMap(({ id }) => this.fetchItems([id], this.requestItem(id), {})),
        takeUntilDestroyed(this.destroyRef),
      )
      .subscribe((items) => this.storeLoaded(items));

    // What was saved without a connection would otherwise wait for the next page or reload. Nothing
    // tells when a back end has started again.
    const isDueAgain$ = this.synced$.pipe(
      filter(({ errors }) => errors.some(isPassing)),
      exhaustMap(() => timer(RETRY_MS)),
    );
    merge(fromEvent(window, 'online'), isDueAgain$)
      .pipe(
        switchMap(() => this.getLocalItems()),
        filter((items) => items.some((item) => isUnsent(this.getSyncState(item)))),
        filter(() => this.auth.isAuthenticated()),
        takeUntilDestroyed(this.destroyRef),
      )
      .subscribe(() => void this.syncAgain());

    followRevivals(this.lists.query, this.router)
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe();

    this.auth.deauthenticated$.pipe(takeUntilDestroyed(this.destroyRef)).subscribe(() => {
      this.store.removeAll();
      this.deleted.clear();
    });
  }

  /**
   * The user's own items that were opened before the sign-in lack what only their owner may see. As
   * outdated copies they take part in sync, which replaces them and never saves one over the whole.
   */
  private claimVisited(): void {
    const { query } = this.lists;
    const userId = this.auth.getUserId();
    const visited = query.getAll({
      filterBy: ({ id, source, sourceId }) =>
        source === 'user' && sourceId === userId && query.getSyncState(id) === SyncState.Disabled,
    });
    transaction(() => {
      for (const { id, updated } of visited) {
        this.writer.stamp(id, { version: 0, updated });
        this.writer.setState(id, SyncState.Synced);
      }
    });
  }

  /**
   * Removes the copies of other users' items that the back end no longer shows, since their owners
   * have deleted them or made them private. Those of trades or of Arena were never there.
   */
  private dropHidden(asked: readonly string[], shown: readonly E[]): void {
    const { query } = this.lists;
    const gone = asked.filter((id) => !shown.some((item) => item.id === id));
    const hidden = query
      .getMany(gone)
      .filter((item) => item.source === 'user' && !query.mayEdit(item))
      .filter(({ id }) => !query.isUnderSync(id) && !this.writer.hasEdits(id));
    this.store.remove(hidden.map(({ id }) => id));
    // Also their names go from the recent items.
    for (const id of gone) if (!query.hasEntity(id)) this.allResults.noteDeletion(id);
  }
}

function isPassing(error: Error): boolean {
  const status = error instanceof SyncError ? httpStatusOf(error.error) : undefined;
  return status !== undefined && PASSING_STATUSES.includes(status);
}
