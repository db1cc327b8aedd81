import type { Injector } from '@angular/core';
import { Uuids } from '#util';
import { TRANSIENT_STORE_MARK } from '../storage';

export interface DynamicStoreOptions<S> {
  /** Required for a persistent or reentrant store. */
  name?: string;
  initialState?: S;
  /** Keeps the state across runs. */
  persistent?: boolean;
  /** Keeps the state for the rest of the run, for the next store of this name. */
  reentrant?: boolean;
  /** See `StoreOptions`. For a persistent store only. */
  shared?: readonly string[];
  /** Makes no difference: every store is reset on sign-out. */
  resettable?: boolean;
  /** Needed only outside an injection context. The store ends with the injector's owner. */
  injector?: Injector;
}

export class DynamicStoreError extends Error {
  override readonly name = 'DynamicStoreError';
}

export function dynamicStoreName({ name, persistent }: DynamicStoreOptions<unknown>): string {
  return (persistent && name ? name : TRANSIENT_STORE_MARK + (name || Uuids.generateUUID())).trim();
}
