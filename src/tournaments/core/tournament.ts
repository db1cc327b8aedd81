import type { Deck } from '#decks/core/pure';

export type TournamentStatus = 'registration' | 'started' | 'complete';

/** One hosted tournament. It is replaced and never changed, and all its dates are ISO 8601 text. */
export interface Tournament {
  id: string;
  name?: string;
  /** The four-digit invite code. The back end sets it, as it does `sourceId` and `created`. */
  code?: string;
  /** The host's user id. */
  sourceId?: string;
  created?: string;
  /** The time of the last local save. */
  updated?: string;
  starts: string;
  ends?: string;
  /** Keys of deck formats. */
  formats: readonly string[];
  /** In the order of registration. */
  participants: readonly TournamentPlayer[];
  /** Limits those who join by code, but not the players whom the host enters. */
  max_participants: number;
  /** The last one is the current round. */
  rounds: readonly TournamentRound[];
  totalRounds: number;
  /** As of the last round that has closed. */
  standings: readonly TournamentStanding[];
  status: TournamentStatus;
  /** How many saves of this tournament the back end has taken. */
  saves?: number;
  /** Changed on this device since the back end gave or took it. */
  dirty?: boolean;
  deleted?: boolean;
}

export interface TournamentPlayer {
  id: string;
  name: string;
  email?: string;
  phone?: string;
  /** The account that this entry stands for. */
  userId?: string;
  /** The place in the order of registration, from 1. Absent until the player is added. */
  seed?: number;
  /** Set once the round in which the player dropped has closed. */
  droppedOut?: boolean;
  /** Only a back end that lets players join supplies it. */
  deck?: Deck;
}

export interface TournamentRound {
  roundNum: number;
  pairings: readonly TournamentPairing[];
  /** When the round timer runs out. */
  ends: string | null;
  /** When that was last set. */
  timed?: string;
  /** Those before the round while it runs, and those after it once it has closed. */
  standings: readonly TournamentStanding[];
}

export interface TournamentPairing {
  id: string;
  /** The position in its round, from 0. */
  index: number;
  roundNum: number;
  /** The better-placed player. */
  home: TournamentPairingSide;
  away: TournamentPairingSide;
  bye?: boolean;
  /** When its result was last changed. */
  scored?: string;
  /** The times of earlier changes, of the result and of the drops, which later ones have replaced. */
  replaced?: readonly string[];
}

export interface TournamentPairingSide {
  /** The player's id; null on the away side of a bye. */
  id: string | null;
  /** Games won in this match. A bye holds 1. */
  points: number;
  /** 2 for a bye, else 0. It travels with the record, but nothing reads it. */
  score: number;
  droppedOut?: boolean;
  /** When that mark was last set or taken back. */
  marked?: string;
}

/** A player's line of the standings. Percentages run from 0 to 100 and are not rounded. */
export interface TournamentStanding {
  id: string | null;
  /** Highest for the player who registered first. */
  seed: number;
  /** The place, from 1. */
  index: number;
  /** Match points: 3 for a win, 1 for a draw. */
  score: number;
  wins: number;
  losses: number;
  draws: number;
  gameWins: number;
  gameLosses: number;
  gameWinPercent: number;
  matchWinPercent: number;
  oppGameWinPercent: number;
  oppMatchWinPercent: number;
}

/** Stands in for the line of a player who has none yet. */
export const DEFAULT_STANDING: Readonly<TournamentStanding> = {
  id: null,
  seed: -1,
  index: -1,
  score: 0,
  wins: 0,
  losses: 0,
  draws: 0,
  gameWins: 0,
  gameLosses: 0,
  gameWinPercent: 0,
  matchWinPercent: 0,
  oppGameWinPercent: 0,
  oppMatchWinPercent: 0,
};
