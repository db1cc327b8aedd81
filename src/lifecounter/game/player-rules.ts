/*
 * Reads and changes the counters of a single player, without knowing the game. Changes end in
 * withState, which copies the player and the state but keeps the history, so the caller has to put
 * the result back into the game.
 */
import type { Counter, LifeCounterPlayer, LifeCounterPlayerState } from './records';

const LETHAL_COMMANDER_DAMAGE = 21;

export function withState(
  player: LifeCounterPlayer,
  fields: Partial<LifeCounterPlayerState>,
): LifeCounterPlayer {
  return { ...player, state: { ...player.state, ...fields } };
}

/** `seat` says whose commander is meant, and counts only for "commanderDmg". */
export function countOf({ state }: LifeCounterPlayer, counter: Counter, seat = -1): number {
  return counter === 'commanderDmg' ? (state.commanderDmg[seat] ?? 0) : state[counter];
}

export function changeCount(
  player: LifeCounterPlayer,
  counter: Counter | 'life',
  amount: number,
  seat = -1,
): LifeCounterPlayer {
  const { state } = player;
  if (counter !== 'commanderDmg') return withState(player, { [counter]: state[counter] + amount });
  // A seat outside the list, such as the default -1, leaves all damage as it was.
  const commanderDmg = state.commanderDmg.map((taken, i) => (i === seat ? taken + amount : taken));
  return withState(player, { commanderDmg });
}

export function incrementCount(player: LifeCounterPlayer, counter: Counter, seat?: number) {
  return changeCount(player, counter, 1, seat);
}

export function decrementCount(player: LifeCounterPlayer, counter: Counter, seat?: number) {
  return changeCount(player, counter, -1, seat);
}

/** Like `decrementCount`, but a count of 0 stays. */
export function lowerCount(player: LifeCounterPlayer, counter: Counter, seat?: number) {
  return countOf(player, counter, seat) > 0 ? decrementCount(player, counter, seat) : player;
}

/**
 * Other players keep their flags; updateMonarch and updateInitiative are the ones that move a
 * designation.
 */
export function toggleBoolExtras(
  player: LifeCounterPlayer,
  flag: 'cityBless' | 'initiative' | 'monarch',
): LifeCounterPlayer {
  return withState(player, { [flag]: !player.state[flag] });
}

export function isDead({ state }: LifeCounterPlayer): boolean {
  // Damage counts per commander and isn't added up: 20 from each of two is not lethal.
  return state.life <= 0 || state.commanderDmg.some((taken) => taken >= LETHAL_COMMANDER_DAMAGE);
}

/** The seat whose commander damage equals the life lost with this snapshot, or -1. */
export function damageSourceOf(snapshot: LifeCounterPlayerState, player: LifeCounterPlayer) {
  // Found by identity, so the snapshot must be an object from this very history, not a copy.
  const previous = player.history[player.history.indexOf(snapshot) - 1];
  const lost = previous ? previous.life - snapshot.life : 0;
  // With life unchanged, the first seat without new damage would match a loss of 0.
  if (!previous || !lost) return -1;
  return snapshot.commanderDmg.findIndex(
    (taken, seat) => taken - (previous.commanderDmg[seat] ?? 0) === lost,
  );
}
