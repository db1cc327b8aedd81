/*
 * Makes stores at run time, each with its own query. createStore checks the options first, and the
 * private constructor then names the store, enters it in the host's registry and hands it to the
 * host. A reentrant store starts from the state the host remembers under its name, if there is
 * one, instead of from initialState.
 */
import { Query, Store } from '#platform';
import { TRANSIENT_STORE_MARK } from '../storage';
import { DynamicStoreHost } from './dynamic-store-host';
import {
  DynamicStoreError,
  dynamicStoreName,
  type DynamicStoreOptions,
} from './dynamic-store-options';

/** A small store that a page or service makes on the spot, with its query. */
export class DynamicStore<S extends object> extends Store<S> {
  static readonly NAME_PREFIX = TRANSIENT_STORE_MARK;

  readonly query = new Query<S>(this);

  private constructor(private readonly lifetime: DynamicStoreOptions<S>) {
    const host = new DynamicStoreHost('plain', lifetime);
    const name = dynamicStoreName(lifetime);
    const { initialState = {} as S, shared } = lifetime;
    super(initialState, { name, registry: host.registry, shared });
    // isReentrant reads lifetime, which is assigned only once super has returned, so this cannot
    // move above that call.
    const remembered = this.isReentrant() && host.remembered.get(name);
    if (remembered) this.setState(remembered as S);
    host.adopt(this, this.isReentrant());
  }

  /** Call it in an injection context, or pass an injector. */
  static createStore<S extends object>(options: DynamicStoreOptions<S> = {}): DynamicStore<S> {
    const { persistent, reentrant, name } = options;
    if (persistent && reentrant) {
      throw new DynamicStoreError('Dynamic stores cannot be both persistent and reentrant');
    }
    if ((persistent || reentrant) && !name) {
      throw new DynamicStoreError('Persistent/Reentrant dynamic stores must specify a name.');
    }
    return new DynamicStore(options);
  }

  /**
   * Persistent stores count as reentrant too: with persistent alone set, both questions are
   * answered with true.
   */
  isReentrant(): boolean {
    return !!this.lifetime.reentrant || this.isPersistent();
  }

  isPersistent(): boolean {
    return !!this.lifetime.persistent;
  }
}
