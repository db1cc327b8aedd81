/*
 * Turns a deck into lines such as "4 Shock" under "Deck" and "Sideboard", leaving out tokens and
 * naming a card that has faces by its first one.
 */
import { type DeckLike, getNonTokenCards, type PopulatedDeckCard } from '#decks/core/pure';
import type { Nil } from '#util';

/** The text that Arena imports. */
export function deckToArena(deck: DeckLike<PopulatedDeckCard> | Nil): string {
  const [main, sideboard] = [linesOf(deck?.main), linesOf(deck?.sb)];
  // An empty sideboard is an empty string, which && passes through, so its heading is dropped too.
  return `Deck\n${main}${sideboard && `\nSideboard\n${sideboard}`}`.trim();
}

function linesOf(entries: readonly PopulatedDeckCard[] | Nil): string {
  return getNonTokenCards(entries)
    .map(({ quantity, card_faces, name }) => `${quantity} ${card_faces?.[0]?.name ?? name}\n`)
    .join('');
}
