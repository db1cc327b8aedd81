import { addCardTo, isSameCard, isSamePrintingAndDetails } from '#cards/core';
import {
  createEmptyDeck,
  type DeckCard,
  type ImportLine,
  isCommanderFormat,
  type NewDeck,
} from '#decks/core';
import { Uuids } from '#util';
import { fitToFormat } from './fit-to-format';

/** With more lines under it, "Commander" is the title of the whole list. */
const MOST_OF_ROLE = { commander: 2, companion: 1 };

/** A new deck of the lines that found a card. Without a format its zones are those of the list. */
export function deckOfLines(lines: readonly ImportLine[], format: string | undefined): NewDeck {
  const deck = createEmptyDeck(format ? { format } : {});
  const isLed = !format || isCommanderFormat(format);
  for (const { card, parsed, role, isGuess } of lines) {
    if (!card || isGuess) continue;
    const entry = { ...card, details: parsed?.details, refId: Uuids.generateUUID() };
    const namesPrinting = parsed?.set_code || parsed?.set_name || parsed?.collector_number;
    // Some programs list the commander in the sideboard.
    const zone = isLed && role === 'commander' ? 'main' : parsed?.zone;
    addCardTo(deck[zone ?? 'main'], entry, card.quantity, {
      comparator: namesPrinting ? isSamePrintingAndDetails : isSameCard,
    });
  }
  const commanders = copiesInRole('commander', deck.main, lines);
  const companions = copiesInRole('companion', deck.sb, lines);
  return fitToFormat({ ...deck, command: [...commanders, ...companions] }, format);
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
