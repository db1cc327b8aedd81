import type { Card, CardLike } from '#cards/core';
import { type Deck, type DeckZone, isCurrentCompanion, zoneOf } from '#decks/core';
import { getOwn, type Nil } from '#util';
import type { ZoneCard } from './zone-card';

/**
 * The entry that an item of the cursor list stands for, as the deck holds it now. A card of the
 * command zone stands for its copy in main or in the sideboard, which has the quantity and details.
 */
export function resolveEntry(
  deck: Deck,
  activeZone: DeckZone,
  item: CardLike,
  records: Record<string, Card> | Nil,
): ZoneCard {
  const isCommanding = item.zone === 'command';
  const secondZone = isCurrentCompanion(deck, item) ? 'sb' : 'main';
  const zone = isCommanding ? secondZone : activeZone;
  const entries = zoneOf(deck, zone);
  const entry =
    entries.find(({ refId }) => refId === item.refId) ??
    entries.find(({ oracle_id }) => isCommanding && oracle_id === item.oracle_id);
  const record = getOwn(records, entry?.id ?? item.id ?? '');
  return { ...item, ...record, quantity: 0, details: undefined, ...entry, zone } as ZoneCard;
}
