import { equal, Sort } from '#util';
import type {
  Tournament,
  TournamentPairing,
  TournamentPairingSide,
  TournamentRound,
} from '../tournament';
import { alignRounds } from './align-rounds';
import { computeStandings } from './compute-standings';
import { hasGotFurther } from './progress';
import { isTournamentEnded } from './rounds';
import { sidesOf } from './sides-of';

/*
 * A host may enter results on two devices. Each result, drop and round end bears the time at which it
 * was last changed, so that two copies can be joined part by part: the later change of each stays.
 * The back end joins what it is sent, and a device what it is given.
 */

/** What can't be kept of both copies. */
export interface Conflicts {
  /** The ids of the matches that were changed in both, and to something else. */
  contested: string[];
  /** The number of the first round that was paired differently. One copy's pairings have gone. */
  pairedTwice?: number;
}

export interface JoinedCopies extends Conflicts {
  tourney: Tournament;
}

/** The copy with the time on every part of a round that differs from the one before. */
export function stampChanges(
  before: Tournament | undefined,
  after: Tournament,
  time: string,
): Tournament {
  const stamped = withMatches(before, after, (match, old) => {
    const [result, home, away] = partsOf(match).map(
      ([, value], at) => value !== partsOf(old)[at]![1],
    );
    return {
      ...match,
      home: { ...match.home, ...(home && { marked: time }) },
      away: { ...match.away, ...(away && { marked: time }) },
      ...(result && { scored: time }),
    };
  });
  const rounds = stamped.rounds.map((round, at) => {
    const old = before?.rounds[at];
    return old && round.ends !== old.ends ? { ...round, timed: time } : round;
  });
  return noteReplaced(before, { ...stamped, rounds });
}

/** Notes in each match the times that it bore before and has lost to later ones. */
export function noteReplaced(before: Rounds | undefined, after: Tournament): Tournament {
  return withMatches(before, after, (match, old) => {
    const times = timesOf(match);
    const gone = timesOf(old).filter((time) => !times.includes(time));
    const replaced = mergeTimes(old.replaced, gone);
    return replaced.length ? { ...match, replaced } : match;
  });
}

/**
 * The back end's copy and a device's as one. If either has begun the next round or ended the
 * tournament, so has the joined copy, and late results count in its standings. Of a round that was
 * paired differently in both, the pairings that were saved first stay, unless the other copy has got
 * further.
 */
export function joinCopies(saved: Tournament, sent: Tournament): JoinedCopies {
  const draft = alignRounds(saved, sent);
  const isLater = !draft.updated || draft.updated > (saved.updated ?? '');
  const alike = countSameRounds(saved, draft);
  const isPairedTwice = alike < Math.min(saved.rounds.length, draft.rounds.length);
  const [savedRest, draftRest] = [roundsFrom(saved, alike), roundsFrom(draft, alike)];
  const isDraftAhead =
    hasGotFurther(draftRest, savedRest) ||
    (isLater && !isPairedTwice && !hasGotFurther(savedRest, draftRest));
  const ahead = isDraftAhead ? draft : saved;

  const rounds = ahead.rounds.map((round, at) =>
    at < alike ? { ...round, ...joinRounds(saved.rounds[at]!, draft.rounds[at]!, isLater) } : round,
  );
  const contested = [saved, draft].flatMap((copy) => lostMatches(copy, rounds.slice(0, alike)));
  // A device that was offline sends its deletion late, when others may have gone on.
  const deleted = !!draft.deleted && (!!saved.deleted || !hasGotFurther(saved, draft));
  const joined = { ...withLateResults({ ...ahead, rounds }, ahead), deleted };
  const same = [saved, draft].find((copy) => isSameCopy(copy, joined));
  return {
    tourney: same ?? { ...joined, updated: timeAfter(0, saved, draft) },
    contested: [...new Set(contested)],
    ...(isPairedTwice && { pairedTwice: alike + 1 }),
  };
}

/** The back end's copy with the timers that a viewer has set later, for this device only. */
export function withViewersTimers(saved: Tournament, viewed: Tournament | undefined): Tournament {
  const rounds = saved.rounds.map((round, at) => {
    const { ends = null, timed = '' } = viewed?.rounds[at] ?? {};
    const isLater = timed > (round.timed ?? '') && isSameRound(round, viewed?.rounds[at]);
    return isLater ? { ...round, ends, timed } : round;
  });
  return { ...saved, rounds };
}

/** Whether two copies say the same of the tournament, whenever they were saved. */
export function isSameCopy(a: Tournament | undefined, b: Tournament | undefined): boolean {
  return a === b || (!!a && !!b && equal(contentOf(a), contentOf(b)));
}

/** The tournament without what only concerns this device's copy. */
export function withoutMarks(tourney: Tournament): Tournament {
  const { dirty: _dirty, edits: _edits, known, ...rest } = tourney as EarlierCopy;
  return known ? noteReplaced(known, rest) : rest;
}

/** The given time, or later if a device whose clock is ahead has made the last change. */
export function timeAfter(time: number, ...copies: (Tournament | undefined)[]): string {
  const times = copies.map((copy) => (Date.parse(copy?.updated ?? '') || 0) + 1);
  return new Date(Math.max(time, ...times)).toISOString();
}

/** An unsent copy that the version before has stored, which noted no times as replaced. */
interface EarlierCopy extends Tournament {
  edits?: unknown;
  /** What the back end had before the unsent changes. */
  known?: Rounds;
}

type Rounds = Pick<Tournament, 'rounds'>;

function contentOf(tourney: Tournament): Tournament {
  const { saves: _saves, updated: _updated, ...content } = withoutMarks(tourney);
  return { ...content, deleted: !!content.deleted };
}

/** The copy with each match replaced that both copies have and that isn't the very same. */
function withMatches(
  before: Rounds | undefined,
  after: Tournament,
  change: (match: TournamentPairing, old: TournamentPairing) => TournamentPairing,
): Tournament {
  const rounds = after.rounds.map((round, at) => {
    const old = before?.rounds[at];
    if (!old || round === old || !isSameRound(round, old)) return round;
    const pairings = round.pairings.map((match, index) => {
      const previous = old.pairings[index]!;
      return match === previous ? match : change(match, previous);
    });
    return { ...round, pairings };
  });
  return { ...after, rounds };
}

function joinRounds(
  saved: TournamentRound,
  draft: TournamentRound,
  isLater: boolean,
): Partial<TournamentRound> {
  const pairings = saved.pairings.map((match, at) =>
    joinMatches(match, draft.pairings[at]!, isLater),
  );
  const isTimerTaken = isTaken([saved.timed, saved.ends], [draft.timed, draft.ends], isLater);
  const { ends, timed } = isTimerTaken ? draft : saved;
  return { pairings, ends, ...(timed && { timed }) };
}

function joinMatches(
  saved: TournamentPairing,
  draft: TournamentPairing,
  isLater: boolean,
): TournamentPairing {
  const parts = partsOf(draft);
  const [result, home, away] = partsOf(saved).map((part, at) =>
    isTaken(part, parts[at]!, isLater) ? draft : saved,
  ) as [TournamentPairing, TournamentPairing, TournamentPairing];
  const replaced = mergeTimes(saved.replaced, draft.replaced);
  return {
    ...saved,
    home: { ...home.home, points: result.home.points },
    away: { ...away.away, points: result.away.points },
    ...(result.scored && { scored: result.scored }),
    ...(replaced.length && { replaced }),
  };
}

/**
 * The ids of the matches in which a change of this copy has given way to one that was made without
 * knowing of it.
 */
function lostMatches({ rounds }: Tournament, joined: readonly TournamentRound[]): string[] {
  const hasLost = (match: TournamentPairing, kept: TournamentPairing) =>
    partsOf(match).some(
      ([time, value], at) =>
        time && value !== partsOf(kept)[at]![1] && !kept.replaced?.includes(time),
    );
  return joined.flatMap(({ pairings }, round) =>
    pairings.filter((kept, at) => hasLost(rounds[round]!.pairings[at]!, kept)).map(({ id }) => id),
  );
}

/** When a part of a round was last changed, and what it holds. */
type Part = [time: string | undefined, value: unknown];

/** The result, and both players' drops. */
function partsOf({ scored, home, away }: TournamentPairing): Part[] {
  const isScored = home.points || away.points;
  return [
    [scored, isScored ? `${home.points}–${away.points}` : ''],
    [home.marked, !!home.droppedOut],
    [away.marked, !!away.droppedOut],
  ];
}

function timesOf(match: TournamentPairing): string[] {
  return partsOf(match).flatMap(([time]) => time ?? []);
}

function mergeTimes(some: readonly string[] = [], others: readonly string[] = []): string[] {
  return [...new Set([...some, ...others])].sort();
}

/**
 * Whether the draft's part stays: the later one. Where the times don't tell, as in copies of versions
 * that noted none, anything counts more than nothing, and else the copy that was changed last.
 */
function isTaken([savedTime = '', saved]: Part, [time = '', value]: Part, isLater: boolean) {
  if (time !== savedTime) return time > savedTime;
  return !saved === !value ? isLater : !!value;
}

/** Brings the standings and the dropped players in line with results that came after a round's end. */
function withLateResults(tourney: Tournament, before: Tournament): Tournament {
  const closed = tourney.rounds.length - (isTournamentEnded(tourney) ? 0 : 1);
  const closedRounds = tourney.rounds.slice(0, closed);
  if (closedRounds.every((round, at) => equal(round.pairings, before.rounds[at]?.pairings))) {
    return tourney;
  }
  const running = tourney.rounds[closed]?.pairings ?? [];
  const playing = new Set(sidesOf(running).map(([{ id }]) => id));
  const drops = lastDrops(closedRounds);
  const isOut = (id: string) => drops.has(id) && !playing.has(id);
  const standingsAfter = (count: number) =>
    computeStandings(
      tourney.participants,
      tourney.rounds.slice(0, count).flatMap(({ pairings }) => pairings),
    );
  return {
    ...tourney,
    participants: tourney.participants.map((one) =>
      !!one.droppedOut === isOut(one.id) ? one : { ...one, droppedOut: isOut(one.id) },
    ),
    // A running round holds the standings that the players carried into it.
    rounds: tourney.rounds.map((round, at) => ({
      ...round,
      ...(at === closed && { pairings: running.map((match) => withLateDrops(match, drops)) }),
      standings: standingsAfter(Math.min(at + 1, closed)),
    })),
    standings: standingsAfter(closed),
  };
}

/** By player, the side that bears their drop, unless they have taken it back since. */
function lastDrops(rounds: readonly TournamentRound[]): Map<string | null, TournamentPairingSide> {
  const marks = sidesOf(rounds.flatMap(({ pairings }) => pairings))
    .map(([side]) => side)
    .filter(({ droppedOut, marked }) => droppedOut || marked);
  const latest = new Map(
    Sort.asc(marks, ({ marked = '' }) => marked).map((side) => [side.id, side]),
  );
  return new Map([...latest].filter(([, { droppedOut }]) => droppedOut));
}

/** Whoever had dropped before this match was paired is seen to leave with it, or can be kept. */
function withLateDrops(
  match: TournamentPairing,
  drops: ReadonlyMap<string | null, TournamentPairingSide>,
): TournamentPairing {
  const mark = (side: TournamentPairingSide): TournamentPairingSide => {
    const { marked } = drops.get(side.id) ?? {};
    if (side.marked || !drops.has(side.id)) return side;
    return { ...side, droppedOut: true, ...(marked && { marked }) };
  };
  return { ...match, home: mark(match.home), away: mark(match.away) };
}

/** How many rounds, from the first, were paired the same. */
function countSameRounds(one: Tournament, other: Tournament): number {
  const at = one.rounds.findIndex((round, index) => !isSameRound(round, other.rounds[index]));
  return at < 0 ? one.rounds.length : at;
}

function roundsFrom(tourney: Tournament, at: number): Tournament {
  return { ...tourney, rounds: tourney.rounds.slice(at) };
}

export function isSameRound(
  one: TournamentRound | undefined,
  other: TournamentRound | undefined,
): boolean {
  return equal(
    one?.pairings.map(({ id }) => id),
    other?.pairings.map(({ id }) => id),
  );
}
