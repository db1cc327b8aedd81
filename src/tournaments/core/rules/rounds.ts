/*
 * Answers questions about the status and the rounds of a tournament, without changing it. The
 * current round is the last in the list, and it stays so after the tournament has ended. Round
 * numbers may come as text or be missing; they are turned into integers, with -1 standing for no
 * round. A missing tournament gives false, an empty list or undefined.
 */
import { type Nil, Numbers } from '#util';
import type {
  Tournament,
  TournamentPairing,
  TournamentRound,
  TournamentStanding,
  TournamentStatus,
} from '../tournament';

type RoundNumber = number | string | Nil;

export function getTournamentName(tourney: Tournament | Nil): string {
  // Blanks alone count as no name, but a real name is returned untrimmed.
  return tourney?.name?.trim() ? tourney.name : 'Unnamed Tournament';
}

export function isTournamentStatus(tourney: Tournament | Nil, status: TournamentStatus): boolean {
  return tourney?.status === status;
}

export function isTournamentInRegistration(tourney: Tournament | Nil): boolean {
  return isTournamentStatus(tourney, 'registration');
}

export function isTournamentStarted(tourney: Tournament | Nil): boolean {
  return isTournamentStatus(tourney, 'started');
}

export function isTournamentEnded(tourney: Tournament | Nil): boolean {
  return isTournamentStatus(tourney, 'complete');
}

export function getRound(
  tourney: Tournament | Nil,
  number: RoundNumber,
): TournamentRound | undefined {
  // Rounds are numbered from 1, so the fallback -1 finds none.
  const wanted = Numbers.ensureInteger(number, -1);
  return tourney?.rounds.find(({ roundNum }) => roundNum === wanted);
}

export function getCurrentRound(tourney: Tournament | Nil): TournamentRound | undefined {
  return tourney?.rounds.at(-1);
}

/** -1 while there is no round. */
export function getCurrentRoundNumber(tourney: Tournament | Nil): number {
  return getCurrentRound(tourney)?.roundNum ?? -1;
}

export function isCurrentRound(
  tourney: Tournament | Nil,
  round: Pick<TournamentRound, 'roundNum'> | RoundNumber,
): boolean {
  // The type of null is "object" as well, hence the `?.` after the check.
  const number = Numbers.ensureInteger(typeof round === 'object' ? round?.roundNum : round, -1);
  // Without the test for a positive number, a missing round would match a tournament that has no
  // round, as both give -1.
  return number > 0 && number === getCurrentRoundNumber(tourney);
}

export function isLastRound(tourney: Tournament | Nil, round: TournamentRound | Nil): boolean {
  return !!round && round.roundNum === tourney?.totalRounds;
}

export function isLastRoundStarted(tourney: Tournament | Nil): boolean {
  // Counts the rounds instead of comparing numbers, so it stays true for rounds beyond the planned
  // ones. With totalRounds at 0 it is true before any round exists.
  return !!tourney && tourney.rounds.length >= tourney.totalRounds;
}

export function isValidRoundNumber(tourney: Tournament | Nil, number: RoundNumber): boolean {
  return !!getRound(tourney, number);
}

export function isCurrentRoundScored(tourney: Tournament | Nil): boolean {
  const round = getCurrentRound(tourney);
  // No round counts as not scored.
  return !!round && !countUnscoredMatches(round);
}

/** The matches at 0–0. A bye is never one of them. */
export function countUnscoredMatches(round: TournamentRound | Nil): number {
  // One point on either side is enough: 1–0 is scored, and a match left at 0–0 cannot be told from
  // one not yet played.
  return round?.pairings.filter(({ home, away }) => !home.points && !away.points).length ?? 0;
}

export function getAllMatches(tourney: Tournament | Nil): TournamentPairing[] {
  // In the order of the rounds, with the running one included.
  return tourney?.rounds.flatMap(({ pairings }) => pairings) ?? [];
}

/** Those of the latest round that has any. */
export function getCurrentStandings(tourney: Tournament | Nil): readonly TournamentStanding[] {
  // Rounds without standings are skipped, so the answer can come from an earlier round than the
  // current one.
  return tourney?.rounds.filter(({ standings }) => standings?.length).at(-1)?.standings ?? [];
}
