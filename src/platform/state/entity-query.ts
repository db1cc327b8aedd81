/*
 * Reads entities out of a store's state, once through the get methods or as streams through the
 * select methods. Lists of both kinds are built by `listed`, so their order is that of the ids and
 * not of the table. The list streams compare by identity, which relies on a changed state bringing
 * new objects instead of being edited in place.
 */
import { distinctUntilChanged, map, type Observable } from 'rxjs';
import { getOwn } from '#util';
import { type Entity, type EntityState } from './entity-state';
import type { EntityStore } from './entity-store';
import { Query } from './query';

/**
 * Null is allowed, so `getActive` can pass on the active id untested.
 */
type Id = string | null | undefined;

export interface EntityListOptions<E> {
  filterBy?: (entity: E) => boolean;
}

/** The reading side of an entity store. A list is emitted only when one of its members changed. */
export class EntityQuery<E extends Entity, S extends object = object> extends Query<
  S & EntityState<E>
> {
  constructor(readonly store: EntityStore<E, S>) {
    super(store);
  }

  getEntity(id: Id): E | undefined {
    return getOwn<E>(this.getValue().entities, id);
  }

  hasEntity(id: Id): boolean {
    return this.getEntity(id) !== undefined;
  }

  getAll(options: EntityListOptions<E> = {}): E[] {
    const state = this.getValue();
    return listed<E>(state, state.ids, options);
  }

  /** The entities in the order of the ids. Unknown ids are left out. */
  getMany(ids: readonly string[]): E[] {
    return listed<E>(this.getValue(), ids);
  }

  getCount(): number {
    return this.getValue().ids.length;
  }

  getActiveId(): string | null {
    return this.getValue().active;
  }

  getActive(): E | undefined {
    return this.getEntity(this.getActiveId());
  }

  selectEntity(id: Id): Observable<E | undefined>;
  selectEntity<R>(id: Id, project: (entity: E) => R): Observable<R | undefined>;
  selectEntity(id: Id, project?: (entity: E) => unknown): Observable<unknown> {
    // This runs for every watcher at every change, so an ordinary id is spared the own-key test.
    const entity$ =
      id == null || id in Object.prototype
        ? this.select(({ entities }) => getOwn<E>(entities, id))
        : this.select(({ entities }): E | undefined => entities[id]);
    if (!project) return entity$;
    // Results are compared by identity, so a `project` that builds a new object each time gets
    // past this comparison.
    return entity$.pipe(
      map((entity) => entity && project(entity)),
      distinctUntilChanged(),
    );
  }

  selectAll(options: EntityListOptions<E> = {}): Observable<E[]> {
    return this.selectList((state) => listed(state, state.ids, options));
  }

  /**
   * The array is kept and read again at later changes, so the caller must leave it as it is.
   */
  selectMany(ids: readonly string[]): Observable<E[]> {
    return this.selectList((state) => listed(state, ids));
  }

  selectActiveId(): Observable<string | null> {
    return this.select((state) => state.active);
  }

  selectActive(): Observable<E | undefined> {
    // The store accepts an active id without looking for its entity, so this can be undefined
    // until that entity is added.
    return this.select((state) => getOwn<E>(state.entities, state.active));
  }

  /**
   * The first comparison saves building a list when only other fields change, such as `active`.
   * The second drops a new list with the old members: when c is edited, a list of a and b is built
   * again but not emitted.
   */
  private selectList(list: (state: EntityState<E>) => E[]): Observable<E[]> {
    return this.select().pipe(
      distinctUntilChanged((a, b) => a.entities === b.entities && a.ids === b.ids),
      map(list),
      distinctUntilChanged((a, b) => a.length === b.length && a.every((one, i) => one === b[i])),
    );
  }
}

/**
 * An id given twice is listed twice, and the filter is asked only about entities that exist.
 */
function listed<E>(
  { entities }: EntityState<E>,
  ids: readonly string[],
  { filterBy }: EntityListOptions<E> = {},
): E[] {
  const list: E[] = [];
  for (const id of ids) {
    const entity = getOwn(entities, id);
    if (entity && (!filterBy || filterBy(entity))) list.push(entity);
  }
  return list;
}
