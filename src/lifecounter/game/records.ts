import type { ColorPair } from '#decks/components';
import { Time } from '#util';

export type Counter = 'commanderDmg' | 'infect' | 'energy' | 'storm';
/** What at most one player has. */
export type Designation = 'monarch' | 'initiative';

export interface LifeCounterPlayerState {
  life: number;
  /** The damage taken from each seat's commander, by seat index. */
  commanderDmg: readonly number[];
  infect: number;
  energy: number;
  storm: number;
  initiative: boolean;
  monarch: boolean;
  cityBless: boolean;
}

export type PlayerColor = Partial<ColorPair> & { index?: number };

export interface LifeCounterPlayer {
  id: string;
  /** Set for a moment on the player who was picked at random. */
  active: boolean;
  color: PlayerColor;
  /** Snapshots of `state`, oldest first. */
  history: readonly LifeCounterPlayerState[];
  /** A removed player keeps the seat, so that seat indexes keep their meaning. */
  removed: boolean;
  state: LifeCounterPlayerState;
}

export interface GameOptions {
  startingLife: number;
  numPlayers: number;
  /** Whether a first player is still to be picked. */
  pickFirstPlayer: boolean;
}

export interface LifeCounterGame extends GameOptions {
  id: string;
  players: readonly LifeCounterPlayer[];
  /** Whether commander damage suits this game. */
  commanderDamage: boolean;
}

export interface LifeCounterTimer {
  /** A text once it has been through storage. */
  expires: Date | string | null;
  duration: number;
  /** The milliseconds that were left at the pause; 0 and negative ones are a pause too. */
  paused: number | null;
}

export interface LifeCounterDice {
  min: number;
  max: number;
  result: number | null;
}

export interface LifeCounterModes {
  commanderDamage: 'always' | 'auto' | 'on-demand';
  commanderDamageLinked: 'life' | 'none';
  controlLayout: 'horizontal' | 'vertical';
  /** For the next game, like `startingLife`. */
  numPlayers: number;
  startingLife: number;
}

export interface LifeCounterState {
  game: LifeCounterGame | null;
  timer: LifeCounterTimer;
  dice: LifeCounterDice;
  modes: LifeCounterModes;
  /** The colours that users picked, by player count and then by seat index. */
  settings: Record<number, { colors: Record<number, PlayerColor> }>;
}

export const INITIAL_STATE: LifeCounterState = {
  game: null,
  timer: { expires: null, duration: 50 * Time.MINUTE, paused: null },
  dice: { min: 1, max: 6, result: null },
  modes: {
    commanderDamage: 'auto',
    commanderDamageLinked: 'life',
    controlLayout: 'horizontal',
    numPlayers: 2,
    startingLife: 20,
  },
  settings: {},
};
