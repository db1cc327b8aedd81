import type { BinderLike } from '../records';

/** Whether the binder's cards count as owned or wanted. */
export function isInventoryBinder(binder: BinderLike): boolean {
  return binder.inventoryEnabled !== false;
}
