import { addCardTo, isSameCard, isSamePrintingAndDetails } from '#cards/core';
import { createEmptyDeck, type ImportLine, isCommanderDeck, type NewDeck } from '#decks/core';
import { Uuids } from '#util';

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
  return deck;
}
