import { EntityQuery } from './entity-query';
import type { Entity } from './entity-state';
import type { EntityStoreWithUI, EntityUI } from './entity-store-with-ui';

/** An entity query with the query of the UI records beside it. */
export class EntityQueryWithUI<
  E extends Entity,
  U extends EntityUI,
  S extends object = object,
> extends EntityQuery<E, S> {
  readonly ui: EntityQuery<U>;

  constructor(store: EntityStoreWithUI<E, U, S>) {
    super(store);
    this.ui = new EntityQuery(store.ui);
  }
}
