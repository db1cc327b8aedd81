import { inject } from '@angular/core';
import { distinctUntilChanged, map, merge, type Observable, of } from 'rxjs';
import type { SearchFilters } from '#cards/core';
import {
  type AccessRule,
  AccessService,
  AuthService,
  isSyncCapable,
  type SyncItem,
  SyncState,
  type SyncUI,
} from '#core';
import { EntityQueryWithUI, type EntityStoreWithUI } from '#platform';
import { Arrays, Dates, type Nil, shareDistinct, Sort } from '#util';

export interface StoredListUI<E> extends SyncUI<E> {
  /** The filters of the card search that this deck or binder keeps. */
  searchFilters?: SearchFilters;
  /** Whether its page is unlocked. */
  editing?: boolean;
}

export interface RecentListOptions<E> {
  /** The id to try first. */
  default?: string | Nil;
  include?: (item: E) => unknown;
}

const NO_FILTERS: SearchFilters = {};

/** When an item was last saved, in milliseconds; the epoch if it doesn't say. */
export function updatedTimeOf(item: Pick<SyncItem, 'updated'>): number {
  return timeOf(item.updated);
}

/** A date in milliseconds; the epoch for one that is missing or can't be read. */
export function timeOf(date: unknown): number {
  return Dates.ensureDate(date)?.getTime() ?? 0;
}

/** What the queries of decks and of binders have in common. */
export class StoredListsQuery<
  E extends SyncItem,
  U extends StoredListUI<E>,
  S extends object,
> extends EntityQueryWithUI<E, U, S> {
  private readonly access = inject(AccessService);
  private readonly auth = inject(AuthService);

  /** The items that the user works with. */
  protected readonly inUse$ = this.selectEditable(isInUse);
  /** The user's items that take part in sync, those that are being deleted too. */
  protected readonly syncable$ = this.selectEditable(isSyncCapable);

  constructor(
    store: EntityStoreWithUI<E, U, S>,
    private readonly editRule: AccessRule,
  ) {
    super(store);
  }

  mayEdit(item: Pick<SyncItem, 'sourceId'>): boolean {
    return this.access.can(this.editRule, { userId: item.sourceId });
  }

  /** Whether the item is stored and kept current by the sync, so that there is no need to fetch it. */
  isUnderSync(id: string): boolean {
    return isSyncCapable(this.ui.getEntity(id));
  }

  getSyncState(id: string | Nil): SyncState | undefined {
    return id ? this.ui.getEntity(id)?.syncState : SyncState.Failed;
  }

  getSyncState$(id: string | Nil): Observable<SyncState | undefined> {
    return id ? this.ui.selectEntity(id, (ui) => ui.syncState) : of(SyncState.Failed);
  }

  getSearchFilters(id: string | Nil): SearchFilters {
    return this.ui.getEntity(id)?.searchFilters ?? NO_FILTERS;
  }

  selectSearchFilters$(id: string | Nil): Observable<SearchFilters> {
    return this.ui.selectEntity(id).pipe(
      map((ui) => ui?.searchFilters ?? NO_FILTERS),
      distinctUntilChanged(),
    );
  }

  /** The likeliest target for a card: the given item, the open one, or the latest saved. */
  getRecent({ default: preferred, include = () => true }: RecentListOptions<E> = {}):
    E | undefined {
    const choice = [this.getEntity(preferred), this.getActive()].find(
      (item) => item && include(item) && this.mayEdit(item),
    );
    const inUse = this.getEditable(isInUse).filter((item) => include(item));
    return choice && inUse.includes(choice) ? choice : Sort.desc(inUse, updatedTimeOf)[0];
  }

  /** The items outside the sync that have been neither saved nor changed here for so long. */
  getIdle(maxAgeMillis: number): E[] {
    const cutOff = Date.now() - maxAgeMillis;
    return this.getAll({
      filterBy: (item) =>
        !this.isUnderSync(item.id) &&
        updatedTimeOf(item) < cutOff &&
        timeOf(this.ui.getEntity(item.id)?.modified) < cutOff,
    });
  }

  private getEditable(test: (ui: U | undefined) => boolean): E[] {
    return this.getAll({
      filterBy: (item) => test(this.ui.getEntity(item.id)) && this.mayEdit(item),
    });
  }

  private selectEditable(test: (ui: U | undefined) => boolean): Observable<E[]> {
    // Both stores are read afresh at each signal, so that no list mixes an old state with a new one.
    return merge(
      this.select(({ entities }) => entities),
      this.ui.select('entities'),
      this.auth.rawAuthenticatedUser$,
      this.access.overrides$,
    ).pipe(
      map(() => this.getEditable(test)),
      shareDistinct<E[]>((a, b) => Arrays.areEqual(a, b, { shallow: true })),
    );
  }
}

function isInUse(ui: { syncState?: SyncState } | undefined): boolean {
  return ui?.syncState !== SyncState.Deleting && ui?.syncState !== SyncState.Disabled;
}
