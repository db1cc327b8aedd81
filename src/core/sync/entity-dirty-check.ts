import {
  auditTime,
  distinctUntilChanged,
  map,
  merge,
  ReplaySubject,
  Subject,
  takeUntil,
  type Observable,
} from 'rxjs';
import { type Entity, type EntityQuery, type EntityState } from '#platform';
import { getOwn, Objects } from '#util';
import {
  DirtyCheck,
  type DirtyCheckTarget,
  type DirtyComparator,
  type RevertOptions,
} from './dirty-check';

type Ids = string | readonly string[];
type Heads<E> = Readonly<Record<string, E | null | undefined>>;

export interface EntityDirtyCheckParams<E> {
  /** Tells whether two values differ. Defaults to comparing their JSON texts. */
  comparator?: DirtyComparator<E>;
  /** Tracks only these entities. */
  entityIds?: Ids;
  /** Compares these properties of the store's state, each on its own, instead of the entity. */
  watchProperty?: string | readonly string[];
  /** The head with which an entity that enters the store starts; by default the entity itself. */
  initialHead?: (id: string) => E | null | undefined;
}

/** Tells which entities of a store differ from their heads, the copies last committed or synced. */
export class EntityDirtyCheck<E extends Entity, S extends object = object> {
  /** The ids of the dirty entities, sorted; once per task in which something changed. */
  readonly dirty$: Observable<string[]>;
  readonly someDirty$: Observable<boolean>;

  private readonly trackers = new Map<string, DirtyCheck<E>>();
  private readonly headsMoved = new Subject<void>();
  private readonly destroyed = new ReplaySubject<void>(1);
  private readonly comparator: DirtyComparator<E>;
  private knownIds?: readonly string[];

  constructor(
    private readonly query: EntityQuery<E, S>,
    private readonly params: EntityDirtyCheckParams<E> = {},
  ) {
    this.comparator = params.comparator ?? ((a, b) => JSON.stringify(a) !== JSON.stringify(b));
    // The first trackers have no head until the owner hands in those that it kept.
    this.knownIds = query.getValue().ids;
    for (const id of this.trackedIds()) this.trackers.set(id, this.createTracker(id));
    query
      .select((state) => state.ids)
      .pipe(takeUntil(this.destroyed))
      .subscribe(() => this.currentTrackers());

    this.dirty$ = merge(
      query.select((state) => (params.watchProperty ? state : state.entities)),
      this.headsMoved,
    ).pipe(
      auditTime(0),
      map(() => this.getDirtyIds().sort()),
      takeUntil(this.destroyed),
    );
    this.someDirty$ = this.dirty$.pipe(map((ids) => ids.length > 0));
  }

  /** An entity without an entry in `heads` gets its current value as its head. */
  setHead(ids?: Ids | null, heads: Heads<E> = {}): this {
    for (const tracker of this.trackersOf(ids)) {
      tracker.setHead(getOwn(heads, tracker.getEntityId()));
    }
    this.headsMoved.next();
    return this;
  }

  rebaseOne(id: string, head?: E | null): this {
    return this.rebaseAll({ [id]: head });
  }

  rebaseAll(heads: Heads<E>): this {
    return this.setHead(Object.keys(heads), heads);
  }

  getHead(id: string): E | undefined {
    return this.currentTrackers().get(id)?.getHead();
  }

  hasHead(id: string): boolean {
    return this.getHead(id) !== undefined;
  }

  reset(ids?: Ids | null, options?: RevertOptions<E>): void {
    for (const tracker of this.trackersOf(ids)) tracker.reset(options);
  }

  isDirty(id: string, asObservable?: true): Observable<boolean>;
  isDirty(id: string, asObservable: false): boolean;
  isDirty(id: string, asObservable = true): Observable<boolean> | boolean {
    if (!asObservable) return this.currentTrackers().get(id)?.isDirty() ?? false;
    return merge(this.targetOf(id).changes$, this.headsMoved).pipe(
      map(() => this.isDirty(id, false)),
      distinctUntilChanged(),
    );
  }

  someDirty(): boolean {
    return this.getDirtyIds().length > 0;
  }

  /** Whether the values at a dotted path differ; null for an entity that is not tracked. */
  isPathDirty(id: string, path: string): boolean | null {
    if (!this.currentTrackers().has(id)) return null;
    return this.comparator(
      valueAt(this.query.getEntity(id), path),
      valueAt(this.getHead(id), path),
    );
  }

  getDirtyIds(): string[] {
    return this.trackedIds().filter((id) => this.isDirty(id, false));
  }

  destroy(ids?: Ids | null): void {
    for (const tracker of this.trackersOf(ids)) tracker.destroy();
    if (ids == null) this.destroyed.next();
    this.headsMoved.next();
  }

  private trackedIds(): readonly string[] {
    const { entityIds } = this.params;
    return entityIds === undefined ? this.query.getValue().ids : [entityIds].flat();
  }

  private trackersOf(ids?: Ids | null): DirtyCheck<E>[] {
    const trackers = this.currentTrackers();
    if (ids == null) return [...trackers.values()];
    return [ids].flat().flatMap((id) => trackers.get(id) ?? []);
  }

  /** Catches up with the store first, which inside a transaction has not emitted yet. */
  private currentTrackers(): Map<string, DirtyCheck<E>> {
    const { trackers, query } = this;
    const { ids } = query.getValue();
    if (ids === this.knownIds) return trackers;
    this.knownIds = ids;
    for (const [id, tracker] of trackers) {
      if (query.hasEntity(id)) continue;
      trackers.delete(id);
      tracker.destroy();
    }
    for (const id of this.trackedIds()) {
      if (trackers.has(id) || !query.hasEntity(id)) continue;
      trackers.set(id, this.createTracker(id).setHead(this.params.initialHead?.(id)));
    }
    return trackers;
  }

  private createTracker(id: string): DirtyCheck<E> {
    const properties = this.watchedProperties();
    const differs: DirtyComparator<E> = (head, current) =>
      properties.some((name) => this.comparator(valueAt(head, name), valueAt(current, name)));
    return new DirtyCheck(id, this.targetOf(id), properties.length ? differs : this.comparator);
  }

  private watchedProperties(): string[] {
    const properties = [this.params.watchProperty ?? []].flat();
    return properties.includes('entities') ? [...properties, 'ids'] : properties;
  }

  private targetOf(id: string): DirtyCheckTarget<E> {
    const { query } = this;
    const properties = this.watchedProperties();
    if (!properties.length) {
      return {
        read: () => query.getEntity(id),
        changes$: query.selectEntity(id),
        write: (fields) => query.store.update(id, fields),
      };
    }
    // The record of watched properties stands in for the entity, so the types are the caller's word.
    return {
      read: () =>
        Object.fromEntries(properties.map((name) => [name, valueAt(query.getValue(), name)])) as E,
      changes$: query.select(),
      write: (fields) => query.store.update(fields as Partial<S & EntityState<E>>),
    };
  }
}

/** The one comparator serves entities and their parts alike. */
function valueAt<T>(record: unknown, path: string): T {
  return Objects.getNestedProperty(record, path) as T;
}
