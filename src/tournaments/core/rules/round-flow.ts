/*
 * Moves a tournament from registration through its rounds to the end, returning a new copy at each
 * step. Pairing a round and appending it are separate, and closing a round makes its drops final
 * before the standings are computed. Results and drop marks are written to the sides of the
 * current round, which is the last in the list. Most steps run through whileStarted, which throws
 * on a wrong status but passes a missing tournament through.
 */
import { Arrays, type Nil, Uuids } from '#util';
import type {
  Tournament,
  TournamentPairing,
  TournamentPairingSide,
  TournamentRound,
} from '../tournament';
import { computeStandings } from './compute-standings';
import { canStartTournament } from './registration';
import { ALREADY_STARTED, requireStatus, revise } from './revise';
import { getAllMatches, getCurrentRound } from './rounds';
import { sidesOf } from './sides-of';
import { type SwissMatchup, SwissPairing } from './swiss-pairing';

const NOT_STARTED = 'Tourney not started.';

/** Pairs round 1 at random. The stored players keep their order and their seeds. */
export function startTournament(tourney: Tournament | Nil): Tournament {
  requireStatus(tourney, 'registration', ALREADY_STARTED);
  // The status has to change first, because generateNextRound refuses a tournament that is not
  // started.
  const started: Tournament = { ...tourney, status: 'started' };
  const participants = Arrays.shuffle(tourney.participants).map((player, at) => ({
    ...player,
    seed: at + 1,
  }));
  // The shuffled copy serves only to pair the round; the round is added to `started`, which keeps
  // the original list. A lone player gets no round, and the tournament is returned started but
  // without rounds.
  return setNextRound(started, generateNextRound({ ...started, participants }));
}

/** Pairs the next round without adding it. There is none for fewer than two players. */
export function generateNextRound(tourney: Tournament | Nil): TournamentRound | undefined {
  requireStatus(tourney, 'started', "Tourney status must be 'started', to generate rounds.");
  if (!canStartTournament(tourney)) return undefined;
  const roundNum = tourney.rounds.length + 1;
  // The matches of all rounds so far are passed along, so the current round should be closed
  // before the next is paired, as startNextRound does.
  const matchups = SwissPairing.getMatchups(roundNum, tourney.participants, getAllMatches(tourney));
  const pairings = matchups.map((matchup, index) => toPairing(matchup, index, roundNum));
  return { roundNum, pairings, ends: null, standings: [] };
}

/** Appends a round, with the standings that the players carry into it. */
export function setNextRound<T extends Tournament | Nil>(
  tourney: T,
  round: TournamentRound | Nil,
): T {
  if (!round) return tourney;
  return whileStarted(tourney, "Tourney status must be 'started', to set rounds.", (running) => ({
    rounds: [...running.rounds, { ...round, standings: updateStandings(running).standings }],
  }));
}

/** Goes on past `totalRounds`: the caller asks `isLastRoundStarted`, and then ends instead. */
export function startNextRound(tourney: Tournament): Tournament {
  // Pairing must use the closed copy: only there do the players dropped in this round carry the
  // final mark.
  const closed = closeRound(tourney);
  return setNextRound(closed, generateNextRound(closed));
}

export function endTournament(tourney: Tournament | Nil): Tournament {
  requireStatus(tourney, 'started', NOT_STARTED);
  return { ...closeRound(tourney), status: 'complete' };
}

/** Makes the drops of the current round final. */
export function updateRoundPointsAndDropouts<T extends Tournament | Nil>(tourney: T): T {
  return whileStarted(tourney, 'Tourney must be started to update round results.', (running) => {
    const sides = sidesOf(getCurrentRound(running)?.pairings ?? []);
    // Only ids marked in the current round are gathered. Players dropped earlier keep their mark,
    // because nothing here ever removes one.
    const dropped = new Set(sides.filter(([own]) => own.droppedOut).map(([own]) => own.id));
    return {
      participants: running.participants.map((one) =>
        dropped.has(one.id) ? { ...one, droppedOut: true } : one,
      ),
    };
  });
}

export function setCurrentRoundWins<T extends Tournament | Nil>(
  tourney: T,
  playerId: string | null,
  points: number,
): T {
  // Sets the games won by this one side; the opponent's side is written by a call of its own.
  return whileStarted(tourney, NOT_STARTED, (running) => withSide(running, playerId, { points }));
}

/** Marks the player's side in the current round, or takes the mark back. */
export function dropPlayer<T extends Tournament | Nil>(
  tourney: T,
  playerId: string | Nil,
  droppedOut: boolean,
): T {
  // The mark stays on the side until the round closes, so it can still be taken back. The guard
  // matters because a null id would match the empty side of a bye.
  return playerId ? revise(tourney, (one) => withSide(one, playerId, { droppedOut })) : tourney;
}

export function updateRoundEndTime<T extends Tournament | Nil>(
  tourney: T,
  ends: Date | string | Nil,
): T {
  return whileStarted(tourney, 'Tourney must be started to update round end time.', (running) =>
    withCurrentRound(running, { ends: ends ? new Date(ends).toISOString() : null }),
  );
}

export function updateStandings<T extends Tournament | Nil>(tourney: T): T {
  return whileStarted(tourney, 'Tourney must be started to update standings.', (running) => {
    const standings = computeStandings(running.participants, getAllMatches(running));
    // The same list goes to the tournament and to the current round, where it replaces the
    // standings the players came in with. The next round looks there for the standings before it.
    // Without any round only the tournament gets it.
    return { ...withCurrentRound(running, { standings }), standings };
  });
}

/** Writes the given fields over the round with that number. */
export function updateRound<T extends Tournament | Nil>(
  tourney: T,
  round: Partial<TournamentRound> & Pick<TournamentRound, 'roundNum'>,
): T {
  // A number that no round has leaves every round as it was.
  return revise(tourney, ({ rounds }) => ({
    rounds: rounds.map((one) => (one.roundNum === round.roundNum ? { ...one, ...round } : one)),
  }));
}

function closeRound(tourney: Tournament): Tournament {
  // Drops come first, so that the standings are computed from participants who already carry the
  // final mark.
  return updateStandings(updateRoundPointsAndDropouts(tourney));
}

function whileStarted<T extends Tournament | Nil>(
  tourney: T,
  refusal: string,
  change: (running: Tournament) => Partial<Tournament>,
): T {
  // Only an existing tournament is checked, since requireStatus would throw on a missing one.
  if (tourney) requireStatus(tourney, 'started', refusal);
  return revise(tourney, change);
}

function withCurrentRound(tourney: Tournament, fields: Partial<TournamentRound>): Tournament {
  const round = getCurrentRound(tourney);
  return round ? updateRound(tourney, { ...round, ...fields }) : tourney;
}

/** The other pairings keep their identity, so that their rows are not drawn again. */
function withSide(
  tourney: Tournament,
  playerId: string | null,
  fields: Partial<TournamentPairingSide>,
): Tournament {
  // An id that sits in no pairing changes nothing and raises no error.
  const pairings = (getCurrentRound(tourney)?.pairings ?? []).map((pairing) => {
    const side = (['home', 'away'] as const).find((name) => pairing[name].id === playerId);
    return side ? { ...pairing, [side]: { ...pairing[side], ...fields } } : pairing;
  });
  return withCurrentRound(tourney, { pairings });
}

function toPairing(
  { home, away }: SwissMatchup,
  index: number,
  roundNum: number,
): TournamentPairing {
  const pairing = {
    id: Uuids.generateUUID(),
    index,
    roundNum,
    home: { id: home, points: 0, score: 0 },
    away: { id: away, points: 0, score: 0 },
  };
  // A bye starts at 1 to 0, so it counts as scored at once and does not hold up the round.
  return away === null
    ? { ...pairing, home: { id: home, points: 1, score: 2 }, bye: true }
    : pairing;
}
