import type { CardRef } from '#cards/core';
import { type DecksService, type DeckZoneKey, zoneOf } from '#decks/core';
import { transaction } from '#platform';
import { Uuids } from '#util';

/**
 * Changes how many copies of a card a zone holds, in whatever printings. Copies join the card's
 * last entry, or a new one, and leave the last entries first.
 */
export function stepQuantity(
  decks: DecksService,
  { deckId, zone, card }: { deckId: string; zone: DeckZoneKey; card: CardRef },
  step: number,
): void {
  const deck = decks.query.getEntity(deckId);
  if (!deck || !decks.query.mayEdit(deck)) return;
  const held = zoneOf(deck, zone)
    .filter(({ oracle_id }) => oracle_id === card.oracle_id)
    .map((entry) => ({ ...entry, refId: entry.refId ?? entry.id }))
    .reverse();
  const fresh = { id: card.id, oracle_id: card.oracle_id, refId: Uuids.generateUUID() };
  transaction(() => {
    let left = step;
    for (const entry of [...held, fresh]) {
      if (left) left -= decks.updateDeckCardQuantityDifference(deckId, zone, entry, left).delta;
    }
  });
}
