import type { SimulatorCard } from '../records';
import { getJoinedCardNames, isSeenByAll } from '../rules';
import type { Game } from './game';
import { getCardZone } from './lookups';

type IsKnown = (card: SimulatorCard) => boolean;

export const HIDDEN_NAME = 'a card';

export function isOpen(game: Game, card: SimulatorCard): boolean {
  return isSeenByAll(card, getCardZone(game, card));
}

/**
 * Ends an operation on one card with a line that names it. The other players read "a card", unless
 * they see the card now or, with `wasOpen`, saw it before.
 */
export function commitNamed(
  game: Game,
  card: SimulatorCard,
  word: (name: string) => string,
  { wasOpen = false, name = card.name } = {},
): void {
  const isNamed = wasOpen || isOpen(game, card);
  game.commit(word(isNamed ? name : HIDDEN_NAME), { full: word(name) });
}

/** Adds the names of the cards that the reader knows to a line, such as "Milled 2 cards". */
export function withNames(
  line: string,
  cards: readonly SimulatorCard[],
  isKnown: IsKnown = () => true,
): string {
  if (!cards.length || cards.every(isKnown)) return `${line} - ${getJoinedCardNames(cards)}`;
  const names = cards.map((card) => (isKnown(card) ? `'${card.name}'` : HIDDEN_NAME));
  return cards.some(isKnown) ? `${line} - ${names.join(', ')}.` : `${line}.`;
}
