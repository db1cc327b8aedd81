/*
 * Resolves a cascade in two phases around a question to the player. First it searches the library
 * and awaits the answer without changing any zone; then it checks that the same cards still lie on
 * top and moves them in one undo step. A cast card goes to the stack, the rest go to the bottom
 * shuffled.
 */
import { cardIsType } from '#cards/core';
import type { PopulatedSimulatorCard } from '../records';
import { getJoinedCardNames, resetZoneSpecificProperties } from '../rules';
import type { Game } from './game';
import { populateFromDeck } from './population';
import { shuffleCards } from './shuffles';
import { setKnown, shiftVisibleCount } from './visibility';
import { cardCount } from './wording';

export interface CascadeCallbacks {
  /** Asks whether the player casts the card that was found. */
  cast?: (
    card: PopulatedSimulatorCard,
    exiled: PopulatedSimulatorCard[],
  ) => boolean | Promise<boolean>;
  /** Tells the player that nothing was found. */
  missed?: (card: null, exiled: PopulatedSimulatorCard[]) => unknown;
}

/**
 * Any one face below the limit suffices, so faces of 5 and 2 hit for 4, while an equal value does
 * not. A split card is judged by its own value alone, and a missing value counts as 0.
 */
function isHit(card: PopulatedSimulatorCard, manaValue: number): boolean {
  if (cardIsType(card, 'Land', { face: 0 })) return false;
  const faces = card.layout === 'split' ? [] : (card.card_faces ?? []);
  const values = faces.length ? faces.map((face) => face.cmc ?? card.cmc) : [card.cmc];
  return values.some((value) => (value ?? 0) < manaValue);
}

/**
 * Goes through the library up to the first cheaper spell. The cards stay in the library while the
 * player is asked, so that nothing saved or sent meanwhile lacks them.
 */
export async function cascadeCards(
  game: Game,
  manaValue = 0,
  callbacks: CascadeCallbacks = {},
): Promise<void> {
  game.report('cascade-library');
  const library = populateFromDeck(game, game.zone('library'));
  // Written as a negation so that NaN is turned away too.
  if (!(manaValue > 0) || !library.length) return;
  const deal = game.current.id;
  const hit = library.find((card) => isHit(card, manaValue));
  const exiled = hit ? library.slice(0, library.indexOf(hit)) : library;
  // Without a `cast` callback the card counts as declined.
  const isCast = !!hit && !!(await callbacks.cast?.(hit, exiled));

  const turned = hit ? [...exiled, hit] : exiled;
  const live = game.zone('library');
  const isUntouched = turned.every((card, at) => live[at]?.simulatorId === card.simulatorId);
  // The game may have been replaced or the top cards moved during the wait. Then nothing is
  // changed or logged, and `missed` is not called.
  if (game.current.id !== deal || !isUntouched) return;

  game.next();
  const back = live.splice(0, turned.length);
  shiftVisibleCount(game, -back.length);
  for (const card of back) resetZoneSpecificProperties(card, 'library', 'exile');
  // The hit lies last, so it must be taken off before the shuffle. If declined, it stays among the
  // cards for the bottom.
  if (isCast) game.zone('stack').push(...back.splice(-1));
  shuffleCards(back);
  live.push(...back);
  // A single card has no random order, so its place at the bottom is known.
  if (back.length === 1 && back[0]) setKnown(game, back[0]);

  const choice = isCast
    ? `Cast ${hit.name} without paying its mana cost.`
    : `Chose not to cast ${hit?.name}.`;
  game.commit(
    [
      `Cascaded for mana value ${manaValue}.`,
      `Put ${cardCount(exiled.length)} on bottom of library in random order.`,
      hit ? choice : 'No castable cards.',
      getJoinedCardNames(exiled, { default: 'No other cards exiled' }),
    ].join(' '),
  );
  if (!hit) await callbacks.missed?.(null, exiled);
}
