/*
 * Turns a tournament and a round, either of which may be missing, into what a page shows: a round
 * number, a list of pairings and some wording. The functions don't call one another and keep no
 * state. They ask the tournament core for the facts and leave the objects they are given
 * unchanged.
 */
import {
  getCurrentRoundNumber,
  getCurrentStandings,
  isCurrentRound,
  isLastRound,
  isLastRoundStarted,
  isTournamentEnded,
  isTournamentInRegistration,
  isValidRoundNumber,
  type Tournament,
  type TournamentPairing,
  type TournamentRound,
} from '#tournaments/core';
import { type Nil, Numbers } from '#util';

/** The round that a URL asks for. One that there isn't gives the first or the current. */
export function visibleRoundNumber(tourney: Tournament | Nil, asked: string | Nil): number {
  const number = Numbers.ensureInteger(asked, Number.MAX_SAFE_INTEGER);
  if (isValidRoundNumber(tourney, number)) return number;
  return number < 1 ? 1 : getCurrentRoundNumber(tourney);
}

/** By the home player's match points; without any, by seed and else by games won. */
export function pairingsInOrder(
  tourney: Tournament | Nil,
  round: TournamentRound | Nil,
): TournamentPairing[] {
  // A round with standings of its own is ordered by those; otherwise the current ones serve.
  const standings = round?.standings ?? getCurrentStandings(tourney);
  const scores = new Map(standings.map(({ id, score }) => [id, score]));
  const seeds = new Map<string | null, number | undefined>(
    tourney?.participants.map(({ id, seed }) => [id, seed]),
  );
  // Only a missing score goes on to the seed: a score of 0 counts as a key.
  const keyOf = ({ home }: TournamentPairing) =>
    scores.get(home.id) ?? seeds.get(home.id) ?? home.points;
  // Sorting works in place, so it gets a copy and the round keeps its order. Equal keys stay as
  // they were.
  return [...(round?.pairings ?? [])].sort((a, b) => keyOf(b) - keyOf(a));
}

/** The three parts of "Final Round (3) —In Progress". */
export function getRoundBanner(
  tourney: Tournament | Nil,
  round: TournamentRound | Nil,
  segment: string | Nil,
): { prefix: string; text: string; suffix: string } {
  if (!round) return { prefix: '', text: '', suffix: '' };
  const isLast = isLastRound(tourney, round);
  // The current round of an ended tournament has no suffix, even in the `pairings` segment, where
  // the other rounds read "Complete".
  const ofCurrent = isTournamentEnded(tourney) ? '' : 'In Progress';
  const ofEarlier = segment === 'pairings' ? 'Complete' : '';
  return {
    prefix: isLast ? 'Final' : '',
    text: isLast ? `Round (${round.roundNum})` : `Round ${round.roundNum}`,
    suffix: isCurrentRound(tourney, round) ? ofCurrent : ofEarlier,
  };
}

export function nextRoundLabel(tourney: Tournament | Nil): string {
  if (isTournamentInRegistration(tourney)) return 'Start Round 1';
  return isLastRoundStarted(tourney) ? 'Finish & View Results' : 'Next Round';
}

export function unscoredQuestion(count: number): { header: string; message: string } {
  const [matches, draws] =
    count === 1
      ? ['One match is', 'It will be recorded as a draw.']
      : [`${count} matches are`, 'They will be recorded as draws.'];
  return { header: `${matches} un-scored`, message: `${draws} Continue anyway?` };
}
