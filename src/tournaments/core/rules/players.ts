/*
 * Reads a tournament from the side of one player and changes nothing in it. The small lookups find
 * a participant, a standing or the two sides of a pairing by id, and getPlayerRecord joins them
 * into that player's history. Standings come from two places: the list on the tournament itself,
 * and the one kept in each round, which holds the results up to that round once it has closed. A
 * missing tournament or an unknown id gives an empty or default answer instead of an error.
 */
import type { Nil } from '#util';
import {
  DEFAULT_STANDING,
  type Tournament,
  type TournamentPairing,
  type TournamentPairingSide,
  type TournamentPlayer,
  type TournamentRound,
  type TournamentStanding,
} from '../tournament';
import {
  getAllMatches,
  getCurrentRound,
  getCurrentStandings,
  getRound,
  isCurrentRound,
  isCurrentRoundScored,
  isTournamentEnded,
} from './rounds';

export type PairingOutcome = 'tbd' | 'win' | 'loss' | 'draw';

/** A match as one of its players sees it. Both standings are those before the round. */
export interface PlayerPairing extends TournamentPairing {
  /**
   * The mark on the player's side in this very match, which is not yet the final one on the
   * participant while the round runs.
   */
  droppedOut: boolean;
  outcome: PairingOutcome;
  opponent?: TournamentPlayer;
  /**
   * DEFAULT_STANDING in round 1 and against a bye, where there is nothing to look up.
   */
  opponentStanding: TournamentStanding;
  round?: TournamentRound;
  standing: TournamentStanding;
}

export interface TournamentPlayerRecord {
  /** Absent when the id is no participant's. */
  player?: TournamentPlayer;
  /**
   * Taken from the tournament's own list, which is first filled when round 1 closes; until then it
   * is DEFAULT_STANDING.
   */
  standing: TournamentStanding;
  /** The newest round first. */
  pairings: PlayerPairing[];
}

type Id = string | Nil;

export function getParticipantById(
  tourney: Tournament | Nil,
  id: Id,
): TournamentPlayer | undefined {
  return tourney?.participants.find((player) => player.id === id);
}

export function isHostOrParticipant(tourney: Tournament | Nil, userId: Id): boolean {
  // The check of userId comes first because a missing id would otherwise equal a missing sourceId,
  // and anyone without an id would pass as the host.
  return !!userId && (tourney?.sourceId === userId || !!getParticipantById(tourney, userId));
}

export function getPlayerStanding(
  standings: readonly TournamentStanding[] | Nil,
  playerId: Id,
  options: { default?: boolean } = {},
): TournamentStanding | null {
  return (
    standings?.find(({ id }) => id === playerId) ?? (options.default ? DEFAULT_STANDING : null)
  );
}

export function getCurrentPlayerStanding(
  tourney: Tournament | Nil,
  playerId: Id,
): TournamentStanding | null {
  // Takes the list of the latest round that has one. During a round these are the standings its
  // players carried into it.
  return getPlayerStanding(getCurrentStandings(tourney), playerId);
}

export function getPairingPlayer(
  pairing: TournamentPairing,
  playerId: Id,
): TournamentPairingSide | null {
  const side = [pairing.away, pairing.home].find(({ id }) => id === playerId);
  if (!side) console.warn('No player:', pairing, playerId);
  return side ?? null;
}

export function getPairingOpponent(
  pairing: TournamentPairing,
  playerId: Id,
): TournamentPairingSide | null {
  // A bye yields its empty side, whose id is null, without a warning. Only an id that sits on
  // neither side warns.
  if (pairing.away.id === playerId) return pairing.home;
  if (pairing.home.id === playerId) return pairing.away;
  console.warn('No opponent:', pairing, playerId);
  return null;
}

/** "tbd" until every match of a running round has a result. */
export function getPairingOutcome(
  tourney: Tournament | Nil,
  pairing: TournamentPairing,
  playerId: Id,
): PairingOutcome {
  // The last round stays the current one for good, also if it closed with a match at 0–0.
  const isRunning = isCurrentRound(tourney, pairing) && !isTournamentEnded(tourney);
  // Asked before the bye, so that a bye too stays "tbd" while another match of the running round
  // is at 0–0.
  if (isRunning && !isCurrentRoundScored(tourney)) return 'tbd';
  if (pairing.bye) return 'win';
  const [own, other] = [getPairingPlayer(pairing, playerId), getPairingOpponent(pairing, playerId)];
  if (!own || !other) return 'tbd';
  return own.points > other.points ? 'win' : own.points < other.points ? 'loss' : 'draw';
}

export function getPlayerPairings(tourney: Tournament | Nil, playerId: Id): TournamentPairing[] {
  // The empty side of a bye has the id null, so without this guard a null id would collect the
  // byes of all players.
  if (!playerId) return [];
  return getAllMatches(tourney).filter(({ home, away }) => [home.id, away.id].includes(playerId));
}

/** The player's side in the current round. */
export function getCurrentPlayerPairing(
  tourney: Tournament | Nil,
  playerId: Id,
): TournamentPairingSide | undefined {
  const sides = getCurrentRound(tourney)?.pairings.flatMap(({ home, away }) => [home, away]);
  return sides?.find(({ id }) => id === playerId);
}

export function getPlayerRecord(tourney: Tournament | Nil, playerId: Id): TournamentPlayerRecord {
  // The filter in getPlayerPairings has made a new array, so sorting in place does not disturb the
  // rounds.
  const pairings = getPlayerPairings(tourney, playerId)
    .sort((a, b) => b.roundNum - a.roundNum)
    .map((pairing): PlayerPairing => {
      const opponentId = getPairingOpponent(pairing, playerId)?.id;
      // The round before holds the standings after its close, which are those before this one.
      // Round 1 asks for round 0, finds none and falls back to the default.
      const earlier = getRound(tourney, pairing.roundNum - 1)?.standings;
      return {
        ...pairing,
        droppedOut: !!getPairingPlayer(pairing, playerId)?.droppedOut,
        outcome: getPairingOutcome(tourney, pairing, playerId),
        opponent: getParticipantById(tourney, opponentId),
        opponentStanding: getPlayerStanding(earlier, opponentId) ?? DEFAULT_STANDING,
        round: getRound(tourney, pairing.roundNum),
        standing: getPlayerStanding(earlier, playerId) ?? DEFAULT_STANDING,
      };
    });
  const standing = getPlayerStanding(tourney?.standings, playerId) ?? DEFAULT_STANDING;
  return { player: getParticipantById(tourney, playerId), standing, pairings };
}

/** Wins, losses and draws: "2 - 1 - 0". */
export function formatRecordString(record: Pick<TournamentPlayerRecord, 'standing'> | Nil): string {
  const { wins, losses, draws } = record?.standing ?? DEFAULT_STANDING;
  return [wins ?? 0, losses, draws].join(' - ');
}
