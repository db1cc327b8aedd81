/*
 * Holds the two steps that the editing rules share: copying a tournament with changes, and
 * refusing a wrong status.
 */
import type { Nil } from '#util';
import type { Tournament, TournamentStatus } from '../tournament';

export const ALREADY_STARTED = 'Tourney already started.';

/** A copy with some fields changed. A missing tournament stays missing. */
export function revise<T extends Tournament | Nil>(
  tourney: T,
  change: (tourney: Tournament) => Partial<Tournament>,
): T {
  return tourney && { ...tourney, ...change(tourney) };
}

export function requireStatus(
  tourney: Tournament | Nil,
  status: TournamentStatus,
  message: string,
): asserts tourney is Tournament {
  // A missing tournament has no status and is refused too, which is what lets the assertion narrow
  // the type.
  if (tourney?.status !== status) throw new Error(message);
}
