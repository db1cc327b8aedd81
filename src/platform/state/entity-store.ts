import { getOwn, setOwn } from '#util';
import { type Entity, type EntityState } from './entity-state';
import { applyPatch, type Patch } from './patch';
import { Store, type StoreOptions } from './store';
import { transaction } from './transaction';

/** One id, several, or a test. A missing id selects nothing, never everything. */
export type EntitySelector<E> = string | readonly string[] | ((entity: E) => boolean);

export interface EntityStoreOptions<E> extends StoreOptions {
  /** Completes a restored entity, which an earlier version may have saved with fewer fields. */
  revive?: (saved: E) => E;
  /** Has the last word on every entity that is added or changed, whoever writes it. */
  normalize?: (entity: E, stored: E | undefined) => E;
}

/** Entities by id, in the order in which they came, beside the plain state `S`. */
export class EntityStore<E extends Entity, S extends object = object> extends Store<
  S & EntityState<E>,
  EntityStoreOptions<E>
> {
  constructor(initialState: S, options: EntityStoreOptions<E>) {
    super({ entities: {}, ids: [], active: null, loading: false, ...initialState }, options);
  }

  /** Replaces all entities and marks the store as loaded. */
  set(entities: readonly E[]): void {
    const table: Record<string, E> = {};
    for (const entity of entities) setOwn(table, entity.id, entity);
    const kept = new Set(entities.map(({ id }) => id));
    const { active } = this.getValue();
    this.patchEntityState({
      entities: table,
      ids: [...kept],
      active: active !== null && kept.has(active) ? active : null,
      loading: false,
    });
    this.setLoaded(true);
  }

  /** Adds those whose id is new; the others stay as they are stored. */
  add(entities: E | readonly E[]): void {
    this.write(listOf(entities), (entity, stored) => stored ?? entity);
  }

  /** Adds the entity, or writes its fields over the stored one. */
  upsert(entity: E): void {
    this.upsertMany([entity]);
  }

  upsertMany(entities: readonly E[]): void {
    this.write(entities, (entity, stored) => (stored ? applyPatch(stored, entity) : entity));
  }

  /** Adds the entities, or puts them in place of the stored ones, whose other fields go. */
  put(entities: E | readonly E[]): void {
    this.write(listOf(entities), (entity) => entity);
  }

  /** With one argument writes fields over the plain state, with two over the selected entities. */
  override update(patch: Patch<S & EntityState<E>>): void;
  override update(which: EntitySelector<E>, patch: Patch<E>): void;
  override update(...args: [Patch<S & EntityState<E>>] | [EntitySelector<E>, Patch<E>]): void {
    if (args.length === 1) return super.update(args[0]);
    const [which, patch] = args;
    this.write(this.selected(which), (entity) => applyPatch(entity, patch));
  }

  remove(which: EntitySelector<E>): void {
    const gone = new Set(this.selected(which).map(({ id }) => id));
    if (!gone.size) return;
    const { entities, ids, active } = this.getValue();
    const table = { ...entities };
    for (const id of gone) delete table[id];
    this.patchEntityState({
      entities: table,
      ids: ids.filter((id) => !gone.has(id)),
      active: active !== null && gone.has(active) ? null : active,
    });
  }

  removeAll(): void {
    this.remove(this.getValue().ids);
  }

  setActive(active: string | null): void {
    this.patchEntityState({ active });
  }

  setLoading(loading: boolean): void {
    this.patchEntityState({ loading });
  }

  /** Entities that came in before the saved state was read are kept, behind the saved ones. */
  override restore(saved: Partial<S & EntityState<E>>): void {
    const current = this.getValue();
    const { revive } = this.options;
    const entities: Record<string, E> = { ...current.entities };
    for (const [id, entity] of Object.entries<E>(saved.entities ?? {})) {
      // A UI record is stored field by field, and may have lost some to another tab.
      const named = entity.id === undefined ? { ...entity, id } : entity;
      setOwn(entities, id, revive ? revive(named) : named);
    }
    // The saved order is only a hint: another tab may have added or removed entities since.
    const ids = [...new Set([...(saved.ids ?? []), ...current.ids, ...Object.keys(entities)])];
    super.restore({
      ...saved,
      entities,
      ids: ids.filter((id) => Object.hasOwn(entities, id)),
      // Whatever was loading when the state was saved is not loading now.
      loading: current.loading,
    });
  }

  /** Called inside the transaction that changes these entities, which were stored already. */
  protected beforeUpdate?(ids: readonly string[]): void;

  private selected(which: EntitySelector<E>): E[] {
    const { entities, ids } = this.getValue();
    const test = typeof which === 'function' ? which : undefined;
    const wanted = typeof which === 'function' ? ids : new Set(listOf(which));
    const found: E[] = [];
    for (const id of wanted) {
      const entity = getOwn(entities, id);
      if (entity && (!test || test(entity))) found.push(entity);
    }
    return found;
  }

  private write(given: readonly E[], resolve: (entity: E, stored: E | undefined) => E): void {
    transaction(() => {
      const before = this.getValue().entities;
      const changes = new Map<string, E>();
      for (const entity of given) {
        const stored = changes.get(entity.id) ?? getOwn(before, entity.id);
        const next = resolve(entity, stored);
        if (next !== stored) changes.set(entity.id, this.options.normalize?.(next, stored) ?? next);
      }
      if (!changes.size) return;
      const changed = [...changes.keys()];
      this.beforeUpdate?.(changed.filter((id) => Object.hasOwn(before, id)));

      // Read again: a patch function or the hook may have written to this store.
      const { entities, ids } = this.getValue();
      const added = changed.filter((id) => !Object.hasOwn(entities, id));
      const table = { ...entities };
      for (const [id, entity] of changes) setOwn(table, id, entity);
      this.patchEntityState({ entities: table, ids: added.length ? [...ids, ...added] : ids });
    });
  }

  private patchEntityState(fields: Partial<EntityState<E>>): void {
    // The compiler cannot tell that `S` does not narrow the fields of the entity state.
    super.update(fields as Partial<S & EntityState<E>>);
  }
}

function listOf<T>(value: T | readonly T[]): readonly T[] {
  return Array.isArray(value) ? value : [value as T];
}
