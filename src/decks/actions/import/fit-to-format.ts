import { addCardTo, isSamePrintingAndDetails } from '#cards/core';
import {
  getCompanions,
  hasSideboard,
  isCommanderFormat,
  isCurrentCompanion,
  type NewDeck,
} from '#decks/core';

/**
 * A singleton deck has no sideboard but its companion, and one that isn't a commander deck has no
 * commanders.
 */
export function fitToFormat(deck: NewDeck, format: string | undefined): NewDeck {
  if (!format) return deck;
  const command = isCommanderFormat(format) ? deck.command : getCompanions(deck);
  if (hasSideboard({ format })) return { ...deck, command };
  const main = deck.main.map((entry) => ({ ...entry }));
  const sb = deck.sb.filter((entry) => isCurrentCompanion(deck, entry));
  for (const entry of deck.sb) {
    if (sb.includes(entry)) continue;
    addCardTo(main, entry, entry.quantity, { comparator: isSamePrintingAndDetails });
  }
  return { ...deck, command, main, sb };
}
