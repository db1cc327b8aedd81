/*
 * Decides which of two copies of a tournament is ahead. Each copy becomes a list of counts, and
 * the first count that differs settles it, so equal copies are not ahead of each other.
 */
import type { Tournament } from '../tournament';
import { countUnscoredMatches, isTournamentEnded } from './rounds';

/** Compares two copies of one tournament by their rounds, then by their results. */
export function hasGotFurther(one: Tournament, other: Tournament): boolean {
  const [steps, others] = [stepsOf(one), stepsOf(other)];
  const at = steps.findIndex((count, index) => count !== others[index]);
  return at >= 0 && steps[at]! > others[at]!;
}

function stepsOf(tourney: Tournament): number[] {
  const { rounds } = tourney;
  // A bye counts as a result from the start, since it is created with a point.
  const results = rounds.map((round) => round.pairings.length - countUnscoredMatches(round));
  const total = results.reduce((sum, count) => sum + count, 0);
  return [rounds.length, total, Number(isTournamentEnded(tourney))];
}
