import { EntityQuery, EntityStore, type Entity, type EntityState } from '#platform';
import { TRANSIENT_STORE_MARK } from '../storage';
import { DynamicStoreHost } from './dynamic-store-host';
import {
  DynamicStoreError,
  dynamicStoreName,
  type DynamicStoreOptions,
} from './dynamic-store-options';

/** An entity store that a page or service makes on the spot, with its query. */
export class DynamicEntityStore<E extends Entity, S extends object = object> extends EntityStore<
  E,
  S
> {
  static readonly NAME_PREFIX = TRANSIENT_STORE_MARK;

  readonly query = new EntityQuery<E, S>(this);

  private constructor(
    private readonly lifetime: DynamicStoreOptions<S>,
    private readonly host: DynamicStoreHost,
  ) {
    const name = dynamicStoreName(lifetime);
    super(lifetime.initialState ?? ({} as S), { name, registry: host.registry });
    const remembered = lifetime.reentrant && host.remembered.get(name);
    if (remembered) this.setState(remembered as S & EntityState<E>);
    host.adopt(this, this.isReentrant());
  }

  /** Call it in an injection context, or pass an injector. */
  static createStore<E extends Entity, S extends object = object>(
    options: DynamicStoreOptions<S> = {},
  ): DynamicEntityStore<E, S> {
    if (options.reentrant && !options.name) {
      throw new DynamicStoreError('Reentrant dynamic stores must specify a name.');
    }
    return new DynamicEntityStore(options, new DynamicStoreHost('entity', options));
  }

  isReentrant(): boolean {
    return !!this.lifetime.reentrant || this.isPersistent();
  }

  isPersistent(): boolean {
    return !!this.lifetime.persistent;
  }

  /** Unlike a plain store, one that is not persistent starts afresh next time. */
  override destroy(): void {
    super.destroy();
    if (!this.isPersistent()) this.host.remembered.delete(this.name);
  }
}
