/*
 * Keeps track of how much of the library is being looked at and decides which cards a viewer sees.
 * The count lies in the state's `opts`, the search text in `game.filter`, and either one makes the
 * library visible.
 */
import { Arrays, type Nil } from '#util';
import type { SimulatorCard } from '../records';
import type { Game } from './game';
import { indexOf } from './lookups';
import { complete } from './population';

export function getLibraryVisibleCount(game: Game): number {
  return game.current.opts.libraryVisibleCount ?? 0;
}

/** Changes how many cards the player is looking at as part of another operation, without a line. */
export function shiftVisibleCount(game: Game, change: number): void {
  // Stops at 0: a count of 1 changed by -3 gives 0.
  game.current.opts.libraryVisibleCount = Math.max(0, getLibraryVisibleCount(game) + change);
}

/**
 * Neither opens a step nor publishes, so the caller has to, as `hideLibrary` does.
 */
export function closeLibrary(game: Game): void {
  game.current.opts.libraryVisibleCount = 0;
  game.filter.clear();
}

export function setLibraryVisibleCount(game: Game, count: number): void {
  game.next({ group: 'view-library' });
  game.current.opts.libraryVisibleCount = Math.max(0, count);
  game.commit(
    count > 0
      ? `Looked at the top ${count} card${count > 1 ? 's' : ''} of their library.`
      : 'Stopped looking at their library',
  );
}

export function hideLibrary(game: Game): void {
  game.report('hide-library');
  game.next({ group: 'view-library' });
  closeLibrary(game);
  game.commit('Stopped looking at their library.');
}

export function isLibraryVisible(game: Game): boolean {
  return getLibraryVisibleCount(game) > 0 || game.filter.isSet;
}

export function matchesLibraryFilter(game: Game, card: SimulatorCard | Nil): boolean {
  // The search text is passed as a function, so the card is completed only if the filter asks for
  // it.
  return !!card && game.filter.matches(card.name, () => complete(game, card).searchText ?? '');
}

/** Adds to those who know a live instance: by default its owner, its controller and this deal. */
export function setKnown(game: Game, card: SimulatorCard, ids?: readonly (string | Nil)[]): void {
  // An empty list counts as none given.
  const added = ids?.length ? ids : [card.ownerId, card.controllerId, game.current.id];
  card.known = Arrays.uniqueValues([...(card.known ?? []), ...added].flatMap((id) => id || []));
}

/**
 * The order of the tests matters: a revealed card is visible even face down. The hand must be
 * ruled out before the last line, where its cards, not being in the library, would pass with -1.
 * There, a count of 3 shows positions 0 to 2.
 */
export function isCardVisible(
  game: Game,
  card: SimulatorCard | Nil,
  { toParticipantId }: { toParticipantId?: string | Nil } = {},
): boolean {
  if (!card) return false;
  if (card.revealed) return true;
  if (card.faceDown && !card.known) return false;
  if (card.known?.includes(toParticipantId || card.controllerId || game.current.id)) return true;
  if (toParticipantId && indexOf(game, 'hand', card) >= 0) return false;
  // A card outside the library has the position -1.
  return indexOf(game, 'library', card) < getLibraryVisibleCount(game);
}
