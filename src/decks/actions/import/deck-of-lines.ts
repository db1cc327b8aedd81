import { addCardTo, isSameCard, isSamePrintingAndDetails } from '#cards/core';
import { createEmptyDeck, type ImportLine, isCommanderDeck, type NewDeck } from '#decks/core';
import { Uuids } from '#util';

/** With more lines under it, "Commander" is the title of the whole list. */
const MAX_COMMANDERS = 2;

/** A new deck of the lines that found a card. A commander deck has no sideboard to put any in. */
export function deckOfLines(lines: readonly ImportLine[], format: string | undefined): NewDeck {
  const deck = createEmptyDeck(format ? { format } : {});
  for (const { card, parsed } of lines) {
    if (!card) continue;
    const named = parsed?.zone ?? 'main';
    const zone = named === 'sb' && isCommanderDeck(deck) ? 'main' : named;
    const entry = { ...card, details: parsed?.details, refId: Uuids.generateUUID() };
    const namesPrinting = parsed?.set_code || parsed?.collector_number;
    addCardTo(deck[zone], entry, card.quantity, {
      comparator: namesPrinting ? isSamePrintingAndDetails : isSameCard,
    });
  }
  return isCommanderDeck(deck) ? { ...deck, command: commandersOf(deck, lines) } : deck;
}

/** A commander is in the command zone and in the main deck, under one `refId`. */
function commandersOf({ main }: NewDeck, lines: readonly ImportLine[]): NewDeck['command'] {
  const named = lines.filter(({ commander }) => commander);
  if (named.length > MAX_COMMANDERS) return [];
  const ids = new Set(named.map(({ card }) => card?.oracle_id));
  return main
    .filter(({ oracle_id }) => ids.delete(oracle_id))
    .map((entry) => ({ ...entry, quantity: 1 }));
}
