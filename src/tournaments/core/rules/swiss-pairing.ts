import { maximumMatching, type WeightedEdge } from '../matching';
import type { TournamentPairing, TournamentPlayer } from '../tournament';
import { matchPoints } from './match-points';
import { seededShuffle } from './seeded-shuffle';
import { sidesOf } from './sides-of';

export const SWISS_PAIRING_OPTIONS = {
  /** The points that a player can make in a round. */
  maxPerRound: 3,
  /** The cost of each earlier meeting, and of a second bye. */
  rematchWeight: 100,
  /** A difference in points costs this power of it. */
  standingPower: 2,
  seedMultiplier: 6781,
} as const;

/** Above all gaps in match points that a round can add up to, so that the cost always comes first. */
const COST_UNIT = 1_000_000;

export interface SwissMapping {
  id: string;
  seed: number;
  droppedOut?: boolean;
  /** Games won. Pairing goes by these, and by match points only between equally cheap rounds. */
  points: number;
  /** Match points, as in the standings. */
  score: number;
  /** One entry for each match; null for a bye. */
  opponents: (string | null)[];
}

export interface SwissStanding {
  id: string;
  seed: number;
  /** Games, as are the losses. */
  wins: number;
  losses: number;
  /** The modified median score. */
  tiebreaker: number;
}

export interface SwissMatchup {
  home: string;
  /** Null for a bye. */
  away: string | null;
}

type Players = readonly TournamentPlayer[];
type Matches = readonly TournamentPairing[];
/** A vertex of the graph: a player, or with the id null the bye. */
type Entry = Pick<SwissMapping, 'points' | 'score' | 'opponents'> & {
  id: string | null;
  vertex: number;
};

/** Pairs a round by the Swiss rules. Only matches before the given round count. */
export const SwissPairing = { getMappings, getModifiedMedianScores, getStandings, getMatchups };

function getMappings(participants: Players, matches: Matches): SwissMapping[] {
  const mappings = participants.map(({ id, seed = 0, droppedOut }): SwissMapping => ({
    id,
    seed,
    droppedOut,
    points: 0,
    score: 0,
    opponents: [],
  }));
  const byId = new Map<string | null, SwissMapping>(mappings.map((one) => [one.id, one]));
  for (const [own, other] of sidesOf(matches)) {
    const mapping = byId.get(own.id);
    if (!mapping) continue;
    mapping.points += own.points;
    mapping.score += matchPoints(own.points, other.points);
    mapping.opponents.push(other.id);
  }
  return mappings;
}

/** The opponents' points, without the lowest for a player above the median line, and vice versa. */
function getModifiedMedianScores(
  round: number,
  participants: Players,
  matches: Matches,
): Map<string, number> {
  const mappings = getMappings(participants, before(round, matches));
  const pointsOf = new Map<string | null, number>(mappings.map(({ id, points }) => [id, points]));
  const line = ((round - 1) * SWISS_PAIRING_OPTIONS.maxPerRound) / 2;
  return new Map(
    mappings.map(({ id, points, opponents }) => {
      const scores = opponents.flatMap((other) => pointsOf.get(other) ?? []).sort((a, b) => a - b);
      if (points > line) scores.shift();
      if (points < line) scores.pop();
      return [id, scores.reduce((sum, score) => sum + score, 0)];
    }),
  );
}

function getStandings(round: number, participants: Players, matches: Matches): SwissStanding[] {
  const medians = getModifiedMedianScores(round, participants, matches);
  const lines = participants.map(({ id, seed = 0 }) => ({
    id,
    seed,
    wins: 0,
    losses: 0,
    tiebreaker: medians.get(id) ?? 0,
  }));
  const byId = new Map<string | null, SwissStanding>(lines.map((line) => [line.id, line]));
  for (const [own, other] of sidesOf(before(round, matches))) {
    const line = byId.get(own.id);
    if (!line) continue;
    line.wins += own.points;
    line.losses += other.points;
  }
  return lines.sort((a, b) => b.wins - a.wins || b.tiebreaker - a.tiebreaker || b.seed - a.seed);
}

/** The cheapest way to seat all who have not dropped, best table first. */
function getMatchups(round: number, participants: Players, matches: Matches): SwissMatchup[] {
  const entries = entriesOf(getMappings(participants, before(round, matches)));
  const shuffled = seededShuffle(entries, round, SWISS_PAIRING_OPTIONS.seedMultiplier);
  const mates = maximumMatching(edgesOf(shuffled));
  const vertexOf = new Map(entries.map(({ id, vertex }) => [id, vertex]));

  const seated = new Set<string | null>();
  return getStandings(round, participants, matches).flatMap(({ id: home }) => {
    const mate = mates[vertexOf.get(home) ?? -1] ?? -1;
    if (mate < 0 || seated.has(home)) return [];
    const away = participants[mate]?.id ?? null;
    seated.add(away);
    return [{ home, away }];
  });
}

function entriesOf(mappings: readonly SwissMapping[]): Entry[] {
  const active = mappings.flatMap(({ id, points, score, opponents, droppedOut }, vertex) =>
    droppedOut ? [] : [{ id, points, score, opponents, vertex }],
  );
  if (active.length % 2 === 0) return active;
  const opponents = active.filter((one) => one.opponents.includes(null)).map(({ id }) => id);
  return [...active, { id: null, points: 0, score: 0, opponents, vertex: mappings.length }];
}

function edgesOf(entries: readonly Entry[]): WeightedEdge[] {
  const { standingPower, rematchWeight } = SWISS_PAIRING_OPTIONS;
  const edges: WeightedEdge[] = [];
  for (const one of entries) {
    const meetings = new Map<string | null, number>();
    for (const id of one.opponents) meetings.set(id, (meetings.get(id) ?? 0) + 1);
    for (const other of entries) {
      if (other === one) continue;
      const gap = (one.points - other.points) ** standingPower;
      const cost = gap + rematchWeight * (meetings.get(other.id) ?? 0);
      const scoreGap = (one.score - other.score) ** standingPower;
      edges.push([one.vertex, other.vertex, -(cost * COST_UNIT + scoreGap)]);
    }
  }
  return edges;
}

function before(round: number, matches: Matches): Matches {
  return matches.filter(({ roundNum }) => roundNum < round);
}
