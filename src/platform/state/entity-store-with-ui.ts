import { UI_STORE_PREFIX, type Entity, type EntityState } from './entity-state';
import { EntityStore, type EntityStoreOptions } from './entity-store';
import { transaction } from './transaction';

export interface EntityUI extends Entity {
  /** When the entity itself last changed. */
  modified?: Date;
}

export interface EntityStoreWithUIOptions<U, E> extends EntityStoreOptions<E> {
  /** What the UI record of a new entity holds. */
  uiDefaults: Omit<U, 'id'>;
}

/** An entity store with one UI record per entity, which comes and goes with the entity. */
export class EntityStoreWithUI<
  E extends Entity,
  U extends EntityUI,
  S extends object = object,
> extends EntityStore<E, S> {
  readonly ui: EntityStore<U>;
  private readonly uiDefaults: Omit<U, 'id'>;

  constructor(initialState: S, { uiDefaults, ...options }: EntityStoreWithUIOptions<U, E>) {
    super(initialState, options);
    this.uiDefaults = uiDefaults;
    this.ui = new EntityStore<U>(
      {},
      {
        name: UI_STORE_PREFIX + this.name,
        registry: this.registry,
        revive: (saved) => ({ ...uiDefaults, ...saved }),
      },
    );
    this.alignUI();
  }

  override setState(state: S & EntityState<E>): void {
    transaction(() => {
      const { ids } = this.getValue();
      super.setState(state);
      // There is no UI store yet while the base class restores the saved state.
      if (this.ui && state.ids !== ids) this.alignUI();
    });
  }

  override destroy(): void {
    super.destroy();
    this.ui.destroy();
  }

  protected override beforeUpdate(ids: readonly string[]): void {
    const modified = new Date();
    this.ui.update(ids, (record) => ({ ...record, modified }));
  }

  private alignUI(): void {
    const { entities, ids } = this.getValue();
    const records = this.ui.getValue().entities;
    const missing = ids.filter((id) => !Object.hasOwn(records, id));
    this.ui.remove(({ id }) => !Object.hasOwn(entities, id));
    this.ui.add(missing.map((id) => ({ ...this.uiDefaults, id }) as U));
  }
}
