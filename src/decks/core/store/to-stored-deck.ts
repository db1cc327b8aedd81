import type { CardLike } from '#cards/core/pure';
import { equal, Numbers } from '#util';
import { ALL_ZONES, type Deck, type DeckCard } from '../records';

/**
 * A deck as the store may hold it: with its four zones, without entries that have no copies, and
 * without the card fields of populated entries. A zone that is equal to the stored one is the
 * stored one, so that whatever was derived from it stays valid.
 */
export function toStoredDeck(deck: Deck, stored?: Deck): Deck {
  let result = deck;
  for (const zone of [...ALL_ZONES, 'tokens'] as const) {
    const [given, before] = [deck[zone], stored?.[zone]];
    if (given ? given === before : zone === 'tokens') continue;
    const entries = given?.every(isStorable) ? given : (given ?? []).filter(hasCopies).map(toEntry);
    const kept = before && equal(before, entries) ? before : entries;
    if (kept !== given) result = { ...result, [zone]: kept };
  }
  return result;
}

function isStorable(entry: DeckCard): boolean {
  return hasCopies(entry) && !hasForeignFields(entry);
}

function hasCopies(entry: DeckCard): boolean {
  return Numbers.ensureInteger(entry?.quantity) > 0;
}

function hasForeignFields(entry: CardLike): boolean {
  return !!(entry.card_faces || entry.zone);
}

function toEntry(entry: DeckCard & CardLike): DeckCard {
  if (!hasForeignFields(entry)) return entry;
  const { id, oracle_id, refId, quantity, details, foil, nonfoil } = entry;
  // Beside `nonfoil`, the flag is the card's, and only says that foil copies exist.
  const isFoil = foil && nonfoil === undefined;
  return {
    id,
    oracle_id,
    ...(refId && { refId }),
    quantity,
    ...(details && { details }),
    ...(isFoil && { foil }),
  };
}
