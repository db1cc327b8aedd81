import { AppConstants } from '#core';
import { type DeckLike, getNonTokenCards, type PopulatedDeckCard } from '#decks/core/pure';
import type { Nil } from '#util';

/** A ".mwDeck" file. */
export function deckToMagicWorkstation(
  { name, format, main, sb }: DeckLike<PopulatedDeckCard>,
  creator?: string | Nil,
): string {
  const lines = [
    `// Deck file created by Quivane (${AppConstants.APP_DOMAIN})`,
    `// NAME : ${name ?? ''}`,
    ...(creator ? [`// CREATOR : ${creator}`] : []),
    ...(format ? [`// FORMAT : ${format}`] : []),
    ...getNonTokenCards(main).map(lineOf),
    ...getNonTokenCards(sb).map((entry) => `SB:  ${lineOf(entry)}`),
  ];
  // A line break in a name would end its comment, and what follows would be read as cards.
  return lines.map((line) => `${line.replace(/\r\n|[\p{Cc}\u2028\u2029]/gu, ' ')}\n`).join('');
}

function lineOf({ quantity, set_code, name }: PopulatedDeckCard): string {
  return `${quantity} [${set_code ?? ''}] ${name}`;
}
