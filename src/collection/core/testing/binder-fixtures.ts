import { indexify } from '#cards/core/pure';
import type { Binder, BinderEntry, Listed } from '../records';
import { getCardCount } from '../rules/binder-contents';

const SAVED_AT = '2024-01-01T00:00:00.000Z';

/** A binder of haves that has never been saved. `buildEntry` of the decks makes its entries. */
export function buildBinder(
  entries: readonly Listed<BinderEntry>[] = [],
  fields: Partial<Binder> = {},
): Binder {
  const cards = indexify(entries);
  const totalCards = getCardCount(cards);
  return { id: 'binder', name: 'Test Binder', type: 'haves', cards, totalCards, ...fields };
}

/** A binder as the back end gives it after its owner's first save. */
export function buildSavedBinder(
  ownerId: string,
  entries: readonly Listed<BinderEntry>[] = [],
  fields: Partial<Binder> = {},
): Binder {
  const saved = { source: 'user', sourceId: ownerId, version: 1 };
  return buildBinder(entries, { ...saved, created: SAVED_AT, updated: SAVED_AT, ...fields });
}
