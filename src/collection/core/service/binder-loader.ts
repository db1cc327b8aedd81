import { inject, Service } from '@angular/core';
import {
  defaultIfEmpty,
  defer,
  filter,
  map,
  type Observable,
  of,
  switchMap,
  take,
  tap,
} from 'rxjs';
import { AuthService } from '#core';
import { DAY_SECONDS } from '#decks/core';
import type { Nil } from '#util';
import { ARENA_BINDER_ID, ArenaBinderSource } from '../arena';
import { withCardIndex } from '../editing';
import { CollectionCache } from '../population';
import { type Binder, type BinderPriceTrends, SAMPLE_BINDER_IDS } from '../records';
import { UNNAMED_BINDER } from '../rules';
import { type BinderUIState, CollectionQuery, CollectionStore } from '../store';
import { BindersClient, BinderSync } from '../sync';

const WEEK_SECONDS = 7 * DAY_SECONDS;

export interface BinderLoadOptions {
  /** Fails when the request fails and the binder isn't stored. A missing binder is no failure. */
  errorOnFail?: boolean;
}

/** The part of `CollectionService` that brings binders into the store, and clears out old visits. */
@Service()
export class BinderLoader {
  private readonly auth = inject(AuthService);
  private readonly arena = inject(ArenaBinderSource);
  private readonly cache = inject(CollectionCache);
  private readonly client = inject(BindersClient);
  private readonly query = inject(CollectionQuery);
  private readonly store = inject(CollectionStore);
  private readonly sync = inject(BinderSync);

  /** Stores binders that came from outside. A stored binder with edits keeps them. */
  readonly storeBinders = (binders: readonly Binder[], ui?: Partial<BinderUIState>): void =>
    this.sync.storeLoaded(binders.map(withCardIndex), ui);

  /** Follows the stored binder. One that is somebody else's, or not stored, is fetched first. */
  readonly loadBinder = (
    id: string,
    options: BinderLoadOptions = {},
  ): Observable<Binder | undefined> =>
    defer(() => {
      const stored = this.query.getEntity(id);
      if (stored && this.query.mayEdit(stored)) return of(null);
      return this.fetch([id], this.sync.requestItem(id), options);
    }).pipe(switchMap(() => this.query.selectEntity(id)));

  /** Follows the stored binders, after fetching those that the sync does not keep current. */
  readonly loadBinders$ = (
    ids: readonly string[] | Nil,
    { force }: { force?: boolean } = {},
  ): Observable<Binder[]> => {
    if (!ids?.length) return of([]);
    return defer(() => {
      const due = ids.filter((id) => force || !this.query.isUnderSync(id));
      if (!due.length) return of(null);
      return this.fetch(due, this.sync.requestItems(due));
    }).pipe(switchMap(() => this.query.selectMany(ids)));
  };

  /** Loads again whenever somebody signs in or out. Without an id it gives the arena binder. */
  readonly loadBinderById = (
    id: string | Nil,
    options?: BinderLoadOptions,
  ): Observable<Binder | null> =>
    this.auth.isAuthenticated$.pipe(
      switchMap(() =>
        id && id !== ARENA_BINDER_ID
          ? this.loadBinder(id, options).pipe(map(completed))
          : this.arena.getArenaBinder$(),
      ),
    );

  readonly loadSampleBinders$ = (): Observable<Binder[]> => {
    // The result of a failed request must not be cached for a week.
    const loaded$ = this.loadBinders$(SAMPLE_BINDER_IDS).pipe(
      take(1),
      filter((binders) => binders.length > 0),
    );
    return this.cache
      .load$('sample_binders', loaded$, { ttl: WEEK_SECONDS })
      .pipe(defaultIfEmpty([]));
  };

  readonly loadBinderPriceTrends$ = (id: string): Observable<BinderPriceTrends | null> => {
    if (id === ARENA_BINDER_ID) return of(null);
    const trends$ = this.client.getPriceTrends(id).pipe(
      map((reply) => reply?.doc),
      filter(Boolean),
    );
    return this.cache.loadBinderPriceTrends$(id, trends$).pipe(defaultIfEmpty(null));
  };

  /** Removes other people's binders that were opened long ago and can be fetched again. */
  readonly purgeLRU = async ({ maxAgeMillis = WEEK_SECONDS * 1000 } = {}): Promise<void> => {
    await this.sync.ready();
    const ids = this.query
      .getIdle(maxAgeMillis)
      .filter((binder) => binder.source !== 'trade' && !this.query.mayEdit(binder))
      .map(({ id }) => id)
      .filter((id) => !this.sync.writer.hasEdits(id));
    this.store.remove(ids);
    for (const id of ids) await this.cache.remove(this.cache.getPopulationKey(id));
  };

  private fetch(
    ids: readonly string[],
    request$: Observable<Binder[]>,
    options: BinderLoadOptions = {},
  ): Observable<unknown> {
    return this.sync
      .fetchItems(ids, request$, options)
      .pipe(tap((binders) => this.storeBinders(binders)));
  }
}

function completed(binder: Binder | undefined): Binder | null {
  if (!binder) return null;
  return withCardIndex(binder.name == null ? { ...binder, name: UNNAMED_BINDER } : binder);
}
