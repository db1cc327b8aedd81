/*
 * Creates a tournament and edits its players and settings before play. The changes go through
 * revise, so they return a copy and pass a missing tournament through. Adding and removing players
 * also goes through register, which throws once the status is no longer "registration"; the other
 * edits do not look at the status. Round counts are settled by calculateTotalRounds, both at
 * creation and on later changes.
 */
import { type Nil, Numbers, Uuids } from '#util';
import type { Tournament, TournamentPlayer } from '../tournament';
import { ALREADY_STARTED, requireStatus, revise } from './revise';

/** As a number of rounds: as many as the players need to find one winner. */
export const AUTO_ROUNDS = -1;

type Count = number | string | Nil;

export interface TournamentOptions {
  id?: string;
  starts?: Date | string;
  ends?: Date | string;
  max_participants?: Count;
  rounds?: Count;
}

export function createTournament(
  participants?: readonly TournamentPlayer[] | Nil,
  { id, starts, ends, max_participants, rounds }: TournamentOptions = {},
): Tournament {
  // An empty id is replaced as well as a missing one, and `ends` is left out altogether unless it
  // is given.
  return {
    id: id || Uuids.generateUUID(),
    starts: new Date(starts ?? Date.now()).toISOString(),
    ...(ends && { ends: new Date(ends).toISOString() }),
    formats: [],
    participants: participants ?? [],
    max_participants: Numbers.ensureInteger(max_participants, 8),
    rounds: [],
    totalRounds: calculateTotalRounds(rounds, participants?.length ?? 0),
    standings: [],
    status: 'registration',
  };
}

/** A player with a new id. Seed and drop mark of a copied player are left behind. */
export function createPlayer({
  name,
  email,
  phone,
  userId,
}: Omit<TournamentPlayer, 'id'>): TournamentPlayer {
  // Empty contact fields are left out rather than stored as undefined or as empty text.
  return {
    id: Uuids.generateUUID(),
    name,
    ...(email && { email }),
    ...(phone && { phone }),
    ...(userId && { userId }),
  };
}

export function addPlayer<T extends Tournament | Nil>(
  tourney: T,
  player: TournamentPlayer | Nil,
): T {
  if (!player) return tourney;
  // The seed is the new place in the list and replaces one the player brought along: with two
  // players registered, the next gets 3. Duplicates are not looked for here; canAddPlayer answers
  // that beforehand.
  return register(tourney, (players) => [...players, { ...player, seed: players.length + 1 }]);
}

export function removePlayer<T extends Tournament | Nil>(tourney: T, playerId: string): T {
  return register(tourney, (players) => players.filter(({ id }) => id !== playerId));
}

export function removeAllPlayers<T extends Tournament | Nil>(tourney: T): T {
  return register(tourney, () => []);
}

export function updatePlayer<T extends Tournament | Nil>(tourney: T, player: TournamentPlayer): T {
  // Replaces the whole player, so fields missing from the new one are lost. An unknown id changes
  // nothing.
  return revise(tourney, ({ participants }) => ({
    participants: participants.map((one) => (one.id === player.id ? player : one)),
  }));
}

/** By id, or by a name that differs only in case and blanks. A blank name is never registered. */
export function isPlayerRegistered(
  tourney: Tournament | Nil,
  player: Partial<TournamentPlayer> | Nil,
): boolean {
  const name = normalize(player?.name);
  const isSame = (one: TournamentPlayer) => one.id === player?.id || normalize(one.name) === name;
  // Without a name the answer is false even if the id is known, so several players with blank
  // names can be added.
  return !!name && !!tourney?.participants.some(isSame);
}

export function canAddPlayer(
  tourney: Tournament | Nil,
  player: Partial<TournamentPlayer> | Nil,
): boolean {
  return !!player && !isPlayerRegistered(tourney, player);
}

export function canStartTournament(tourney: Tournament | Nil): boolean {
  return (tourney?.participants.length ?? 0) >= 2;
}

/** Never: a tournament starts as soon as its host creates it. */
export function isAcceptingRegistrations(_tourney: Tournament | Nil): boolean {
  return false;
}

export function updateTournament<T extends Tournament | Nil>(
  tourney: T,
  changes: Partial<Tournament> | Nil,
): T {
  // The changes are laid over the top level only: a given list replaces the old one and is not
  // merged with it.
  return changes ? revise(tourney, () => changes) : tourney;
}

export function updateFormats<T extends Tournament | Nil>(
  tourney: T,
  formats: readonly string[],
): T {
  return updateTournament(tourney, { formats });
}

export function updateMaxPlayers<T extends Tournament | Nil>(tourney: T, count?: Count): T {
  // Without a count this stores -1, not the 8 that createTournament falls back to.
  return updateTournament(tourney, { max_participants: Numbers.ensureInteger(count, -1) });
}

export function calculateTotalRounds(rounds: Count, playerCount: number): number {
  const chosen = Numbers.ensureInteger(rounds, AUTO_ROUNDS);
  // A chosen 0 is kept; only a negative number such as AUTO_ROUNDS leads to the calculation.
  if (chosen >= 0) return chosen;
  // Each round can halve the unbeaten players, so 5 players need 3 rounds (log2 is about 2.3,
  // rounded up), and a single player needs 0. With nobody registered yet it is 3.
  return playerCount > 0 ? Math.ceil(Math.log2(playerCount)) : 3;
}

export function updateTotalRounds<T extends Tournament | Nil>(tourney: T, rounds?: Count): T {
  // An automatic count follows the participants of this moment. It is stored as a plain number and
  // does not move when players are added later.
  return revise(tourney, ({ participants }) => ({
    totalRounds: calculateTotalRounds(rounds, participants.length),
  }));
}

function register<T extends Tournament | Nil>(
  tourney: T,
  change: (players: readonly TournamentPlayer[]) => TournamentPlayer[],
): T {
  // The status is checked inside the callback, which revise skips for a missing tournament; that
  // one is returned and not refused.
  return revise(tourney, (open) => {
    requireStatus(open, 'registration', ALREADY_STARTED);
    return { participants: change(open.participants) };
  });
}

function normalize(name: string | undefined): string {
  // "  aNN   lee " becomes "ann lee", so it equals "Ann Lee", while "Ann" stays a different name.
  return (name ?? '').trim().toLowerCase().replace(/\s+/g, ' ');
}
