import { equal } from '#util';
import type {
  Tournament,
  TournamentPairing,
  TournamentPairingSide,
  TournamentRound,
} from '../tournament';
import { computeStandings } from './compute-standings';
import { isTournamentEnded } from './rounds';

/*
 * A host may enter results on two devices. Each result, drop and round end bears the time at which it
 * was last changed, so that two copies can be joined part by part: the later change of each stays.
 */

export interface JoinedCopies {
  tourney: Tournament;
  /** The matches that were changed on both devices, and to something else. */
  contested: TournamentPairing[];
}

/** The copy with the time on every part of a round that differs from the one before. */
export function stampChanges(
  before: Tournament | undefined,
  after: Tournament,
  time: string,
): Tournament {
  const stampSide = (side: TournamentPairingSide, old: TournamentPairingSide) =>
    isDropped(side) === isDropped(old) ? side : { ...side, marked: time };
  const stampMatch = (match: TournamentPairing, old: TournamentPairing | undefined) =>
    !old || match === old
      ? match
      : {
          ...match,
          home: stampSide(match.home, old.home),
          away: stampSide(match.away, old.away),
          ...(!isSameResult(match, old) && { scored: time }),
        };
  const rounds = after.rounds.map((round, at) => {
    const old = before?.rounds[at];
    if (!old || round === old || !isSameRound(round, old)) return round;
    const pairings = round.pairings.map((match, index) => stampMatch(match, old.pairings[index]));
    return { ...round, pairings, ...(round.ends !== old.ends && { timed: time }) };
  });
  return { ...after, rounds };
}

/**
 * The device's own copy with the results, drops and round ends that are news in another one. If one
 * of the two has begun the next round or ended the tournament, so has the joined copy, and late
 * results count in its standings. Undefined for copies whose rounds were paired differently.
 */
export function joinCopies(own: Tournament, other: Tournament): JoinedCopies | undefined {
  const ahead = isAhead(own, other) ? own : other;
  const shared = Math.min(own.rounds.length, other.rounds.length);
  const isJoinable = own.rounds
    .slice(0, shared)
    .every((round, at) => isSameRound(round, other.rounds[at]!));
  if (!shared || !isJoinable) return undefined;

  const contested: TournamentPairing[] = [];
  const rounds = ahead.rounds.map((round, at): TournamentRound => {
    const [mine, their] = [own.rounds[at], other.rounds[at]];
    if (!mine || !their) return round;
    const known = own.known?.rounds[at] ?? mine;
    const pairings = mine.pairings.map((match, index) => {
      const rival = their.pairings[index]!;
      const joined = joinMatches(match, rival, known.pairings[index] ?? match, own.edits);
      if (joined.isContested) contested.push(match);
      return joined.match;
    });
    const timer = choose(mine.timed, their.timed, known.timed, own.edits);
    const { ends, timed } = timer.isTaken ? their : mine;
    return { ...round, pairings, ends, ...(timed && { timed }) };
  });
  return { tourney: withLateResults({ ...ahead, rounds }, ahead), contested };
}

function joinMatches(
  mine: TournamentPairing,
  their: TournamentPairing,
  known: TournamentPairing,
  edits: Tournament['edits'],
): { match: TournamentPairing; isContested: boolean } {
  const result = choose(mine.scored, their.scored, known.scored, edits);
  let isContested = result.isContested && !isSameResult(mine, their);
  const { scored } = result.isTaken ? their : mine;
  const joinSides = (side: 'home' | 'away'): TournamentPairingSide => {
    const [own, other] = [mine[side], their[side]];
    const mark = choose(own.marked, other.marked, known[side].marked, edits);
    if (mark.isContested && isDropped(own) !== isDropped(other)) isContested = true;
    return { ...(mark.isTaken ? other : own), points: (result.isTaken ? other : own).points };
  };
  const match = {
    ...mine,
    home: joinSides('home'),
    away: joinSides('away'),
    ...(scored && { scored }),
  };
  return { match, isContested };
}

/**
 * Decides by the times of the last change which copy's part stays. The other's is no news if the back
 * end had it before this device's changes, lost it to a restored backup, or had it from here.
 */
function choose(mine = '', their = '', known = '', edits: Tournament['edits'] = []) {
  const isNews = their > known && !edits.includes(their);
  return {
    isTaken: (isNews || mine === known) && their >= mine,
    isContested: isNews && mine !== known,
  };
}

/** Brings the standings and the dropped players in line with results that came after a round's end. */
function withLateResults(tourney: Tournament, before: Tournament): Tournament {
  const closed = tourney.rounds.length - (isTournamentEnded(tourney) ? 0 : 1);
  const closedRounds = tourney.rounds.slice(0, closed);
  if (closedRounds.every((round, at) => equal(round.pairings, before.rounds[at]?.pairings))) {
    return tourney;
  }
  const sides = closedRounds.flatMap(({ pairings }) =>
    pairings.flatMap(({ home, away }) => [home, away]),
  );
  const dropped = new Set(sides.filter((side) => side.droppedOut).map(({ id }) => id));
  const standingsAfter = (count: number) =>
    computeStandings(
      tourney.participants,
      tourney.rounds.slice(0, count).flatMap(({ pairings }) => pairings),
    );
  return {
    ...tourney,
    participants: tourney.participants.map((one) =>
      !!one.droppedOut === dropped.has(one.id) ? one : { ...one, droppedOut: dropped.has(one.id) },
    ),
    // A running round holds the standings that the players carried into it.
    rounds: tourney.rounds.map((round, at) => ({
      ...round,
      standings: standingsAfter(Math.min(at + 1, closed)),
    })),
    standings: standingsAfter(closed),
  };
}

function isAhead(one: Tournament, other: Tournament): boolean {
  const lead = one.rounds.length - other.rounds.length;
  return lead > 0 || (!lead && isTournamentEnded(one) && !isTournamentEnded(other));
}

function isSameRound(one: TournamentRound, other: TournamentRound): boolean {
  return equal(
    one.pairings.map(({ id }) => id),
    other.pairings.map(({ id }) => id),
  );
}

function isSameResult(one: TournamentPairing, other: TournamentPairing): boolean {
  return one.home.points === other.home.points && one.away.points === other.away.points;
}

function isDropped({ droppedOut }: TournamentPairingSide): boolean {
  return !!droppedOut;
}
