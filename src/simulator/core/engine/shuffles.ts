/*
 * Shuffles zones of the live state in place. The public operations open an undo step first, then
 * mix the cards through `shuffleCards`, close the library where it is involved, and commit one log
 * line at the end.
 */
import { Arrays } from '#util';
import type { SimulatorCard, SimulatorZone } from '../records';
import { canExistIn, resetZoneSpecificProperties } from '../rules';
import type { Game } from './game';
import { closeLibrary } from './visibility';

const MIN_ROUNDS = 11;
const CARDS_PER_ROUND = 5;

/** Shuffles live instances in place. None of them stays revealed. */
export function shuffleCards(cards: SimulatorCard[]): void {
  // Up to 55 cards get the minimum of 11 rounds; 60 cards get 12 and 99 get 20.
  const rounds = Math.max(MIN_ROUNDS, Math.ceil(cards.length / CARDS_PER_ROUND));
  for (let round = 0; round < rounds; round++) Arrays.shuffle(cards, { inline: true });
  for (const card of cards) card.revealed = false;
}

/** A silent shuffle leaves the undo step, the log line and the publishing to its caller. */
export function shuffle(game: Game, zone: SimulatorZone, options: { silent?: boolean } = {}): void {
  game.report(`shuffle-${zone}`);
  if (!options.silent) game.next({ group: 'shuffle' });
  const cards = game.zone(zone);
  if (zone === 'library') {
    closeLibrary(game);
    for (const card of cards) if (card.known?.length) card.known = [];
  }
  shuffleCards(cards);
  if (!options.silent) game.commit(`Shuffled ${zone}.`);
}

export function shuffleGraveyardIntoLibrary(game: Game): void {
  game.report('shuffle-graveyard-into-library');
  // With an empty graveyard the library isn't shuffled either, and no undo step is made.
  if (!game.zone('graveyard').length) return;
  game.next();
  const library = game.zone('library');
  for (const card of game.zone('graveyard').splice(0)) {
    resetZoneSpecificProperties(card, 'graveyard', 'library');
    // The graveyard is already emptied by `splice`, so a card that can't exist in the library
    // leaves the game here.
    if (canExistIn(card, 'library')) library.push(card);
  }
  shuffleCards(library);
  closeLibrary(game);
  game.commit('Shuffled graveyard into library.');
}
