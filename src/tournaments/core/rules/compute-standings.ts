/*
 * Ranks players by score and then by tie-breaks. A first pass over the matches adds up each
 * participant's own figures, a second averages those of the opponents, and only then are the lines
 * sorted and numbered. The averages need finished figures, so the passes can't be merged.
 */
import {
  DEFAULT_STANDING,
  type TournamentPairing,
  type TournamentPlayer,
  type TournamentStanding,
} from '../tournament';
import { matchPoints } from './match-points';
import { sidesOf } from './sides-of';

/** An opponent's match-win percentage counts as at least this. */
const MATCH_WIN_FLOOR = (1 / 3) * 100;
/** Equal averages differ in their last digit with the order of their terms. */
const TOLERANCE = 1e-9;

const ORDER = [
  'score',
  'oppMatchWinPercent',
  'gameWinPercent',
  'oppGameWinPercent',
  'gameWins',
] as const;

interface Tally {
  line: TournamentStanding;
  opponents: Set<TournamentStanding>;
}

/** The standings after these matches, best first. A match at 0–0 is a draw. */
export function computeStandings(
  participants: readonly TournamentPlayer[],
  matches: readonly TournamentPairing[],
): TournamentStanding[] {
  const tallies = new Map<string | null, Tally>();
  for (const { id, seed = 0 } of participants) {
    // Turns the seed round: of 8 players, seed 1 becomes 8, and a missing seed becomes 9.
    const line = { ...DEFAULT_STANDING, id, seed: 1 + participants.length - seed };
    tallies.set(id, { line, opponents: new Set() });
  }
  for (const [own, other] of sidesOf(matches)) {
    const [tally, opponent] = [tallies.get(own.id), tallies.get(other.id)];
    if (tally) countMatch(tally.line, own.points, other.points);
    // Holds the opponent's line itself, which later matches still update. As a set, it counts an
    // opponent met twice once.
    if (opponent) tally?.opponents.add(opponent.line);
  }
  return [...tallies.values()]
    .map(withTieBreaks)
    .sort(compare)
    .map((line, at) => ({ ...line, index: at + 1 }));
}

function countMatch(line: TournamentStanding, won: number, lost: number): void {
  line[won > lost ? 'wins' : won < lost ? 'losses' : 'draws']++;
  line.gameWins += won;
  line.gameLosses += lost;
  line.score += matchPoints(won, lost);
  line.gameWinPercent = percent(line.gameWins, line.gameLosses);
  // Draws are left out: two wins, a loss and a draw give 66.7.
  line.matchWinPercent = percent(line.wins, line.losses);
}

function withTieBreaks({ line, opponents }: Tally): TournamentStanding {
  // Without opponents the sum is divided by 1, which gives 0 instead of NaN.
  const average = (valueOf: (opponent: TournamentStanding) => number) =>
    [...opponents].reduce((sum, opponent) => sum + valueOf(opponent), 0) / (opponents.size || 1);
  return {
    ...line,
    oppMatchWinPercent: average((one) => Math.max(MATCH_WIN_FLOOR, one.matchWinPercent)),
    oppGameWinPercent: average((one) => one.gameWinPercent),
  };
}

function percent(won: number, lost: number): number {
  return won + lost ? (100 * won) / (won + lost) : 0;
}

function compare(a: TournamentStanding, b: TournamentStanding): number {
  // The first field that differs clearly decides. If none does, the stable sort keeps the
  // participants' order.
  const field = ORDER.find((name) => Math.abs(a[name] - b[name]) > TOLERANCE);
  return field ? b[field] - a[field] : 0;
}
