import {
  changePlayer,
  decrementLife,
  getPlayerNumber,
  getUpdatedPlayer,
  hasInitiative,
  hasMonarch,
  incrementLife,
  updateInitiative,
  updateMonarch,
} from './game-rules';
import { countOf, incrementCount, lowerCount } from './player-rules';
import type { LifeCounterGame, LifeCounterPlayer } from './records';

export type Direction = 'increment' | 'decrement';

export interface LifeTap {
  player: LifeCounterPlayer;
  direction: Direction;
  /** Set while commander damage is armed. `isLinked` makes the damage change life too. */
  commander?: { controller: LifeCounterPlayer; isLinked: boolean };
}

/**
 * The game after one tap on a seat. Linked commander damage is dealt on the side that takes life,
 * and unlinked damage on the side that adds; the other side takes it back.
 */
export function applyLifeTap(game: LifeCounterGame, tap: LifeTap): LifeCounterGame {
  const { player, direction, commander } = tap;
  const changeLife = direction === 'increment' ? incrementLife : decrementLife;
  if (!commander) return changeLife(game, player);

  const { controller, isLinked } = commander;
  const seat = getPlayerNumber(game, controller);
  const target = getUpdatedPlayer(game, player);
  const deals = isLinked === (direction === 'decrement');
  if (!target || (!deals && !countOf(target, 'commanderDmg', seat))) return game;

  const count = deals ? incrementCount : lowerCount;
  let next = changePlayer(game, player, (seated) => count(seated, 'commanderDmg', seat));
  if (deals && hasMonarch(next)) next = updateMonarch(next, controller);
  if (deals && hasInitiative(next)) next = updateInitiative(next, controller);
  return isLinked ? changeLife(next, player) : next;
}
