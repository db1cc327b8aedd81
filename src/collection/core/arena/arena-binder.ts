import { type CardIndex } from '#cards/core';
import type { Binder, BinderEntry } from '../records';
import { getCardCount } from '../rules';

export const ARENA_BINDER_ID = 'arena';

/** The cards of an account of Arena. It is never stored on the back end. */
export function createArenaBinder(accountId = '', cards: CardIndex<BinderEntry> = {}): Binder {
  return {
    id: ARENA_BINDER_ID,
    source: 'arena',
    sourceId: accountId,
    type: 'arena',
    name: 'My Arena Cards',
    inventoryEnabled: true,
    totalCards: getCardCount(cards),
    value: 0,
    cards,
  };
}
