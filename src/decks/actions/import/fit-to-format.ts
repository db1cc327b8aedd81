import { addCardTo, isSamePrintingAndDetails } from '#cards/core';
import { getCompanions, isCommanderFormat, isCurrentCompanion, type NewDeck } from '#decks/core';

/** A commander deck has no sideboard but its companion, and any other deck has no commanders. */
export function fitToFormat(deck: NewDeck, format: string | undefined): NewDeck {
  if (!format) return deck;
  if (!isCommanderFormat(format)) return { ...deck, command: getCompanions(deck) };
  const main = deck.main.map((entry) => ({ ...entry }));
  const sb = deck.sb.filter((entry) => isCurrentCompanion(deck, entry));
  for (const entry of deck.sb) {
    if (sb.includes(entry)) continue;
    addCardTo(main, entry, entry.quantity, { comparator: isSamePrintingAndDetails });
  }
  return { ...deck, main, sb };
}
