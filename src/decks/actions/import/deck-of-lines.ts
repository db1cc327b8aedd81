import { addCardTo, isSameCard, isSamePrintingAndDetails } from '#cards/core';
import {
  createEmptyDeck,
  type DeckCard,
  type ImportLine,
  isCommanderDeck,
  type NewDeck,
} from '#decks/core';
import { Uuids } from '#util';

/** With more lines under it, "Commander" is the title of the whole list. */
const MOST_OF_ROLE = { commander: 2, companion: 1 };

/** A new deck of the lines that found a card. A commander deck has no sideboard but its companion. */
export function deckOfLines(lines: readonly ImportLine[], format: string | undefined): NewDeck {
  const deck = createEmptyDeck(format ? { format } : {});
  const isCommanded = isCommanderDeck(deck);
  for (const { card, parsed, role } of lines) {
    if (!card) continue;
    const named = parsed?.zone ?? 'main';
    const zone = named === 'sb' && isCommanded && role !== 'companion' ? 'main' : named;
    const entry = { ...card, details: parsed?.details, refId: Uuids.generateUUID() };
    const namesPrinting = parsed?.set_code || parsed?.collector_number;
    addCardTo(deck[zone], entry, card.quantity, {
      comparator: namesPrinting ? isSamePrintingAndDetails : isSameCard,
    });
  }
  const commanders = isCommanded ? copiesInRole('commander', deck.main, lines) : [];
  return { ...deck, command: [...commanders, ...copiesInRole('companion', deck.sb, lines)] };
}

/**
 * A commander is in the command zone and in the main deck, and a companion there and in the
 * sideboard, under one `refId`.
 */
function copiesInRole(
  wanted: keyof typeof MOST_OF_ROLE,
  entries: readonly DeckCard[],
  lines: readonly ImportLine[],
): DeckCard[] {
  const named = lines.filter(({ role }) => role === wanted);
  if (named.length > MOST_OF_ROLE[wanted]) return [];
  const ids = new Set(named.map(({ card }) => card?.oracle_id));
  return entries
    .filter(({ oracle_id }) => ids.delete(oracle_id))
    .map((entry) => ({ ...entry, quantity: 1 }));
}
