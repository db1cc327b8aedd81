/*
 * Builds a game and derives each next one from it, leaving the given game unchanged. Most changes
 * look a player up by id, copy that player and put the copy back in the same seat. The seat index
 * ties the data together: it orders the players and also every list of commander damage, so the
 * two must keep the same length and order. Callers may compare objects by identity to see whether
 * something changed.
 */
import { isSameColor, isValidColor, TAG_COLORS } from '#decks/components';
import { equal, Numbers, Uuids } from '#util';
import { changeCount, withState } from './player-rules';
import type {
  Designation,
  GameOptions,
  LifeCounterGame,
  LifeCounterModes,
  LifeCounterPlayer,
  LifeCounterPlayerState,
  PlayerColor,
} from './records';

type Game = LifeCounterGame;
type Identified = Pick<LifeCounterPlayer, 'id'>;

/** A game with all seats taken. `colors` are the remembered ones, by seat index. */
export function createGame(options: GameOptions, colors: Record<number, PlayerColor> = {}): Game {
  const id = Uuids.generateUUID();
  return initializePlayers({ ...options, id, players: [], commanderDamage: false }, colors);
}

function initializePlayers(game: Game, colors: Record<number, PlayerColor>): Game {
  // Filled seat by seat, so that getRandomColor can avoid the colours already given out.
  const players: LifeCounterPlayer[] = [];
  for (let seat = 0; seat < game.numPlayers; seat++) {
    const remembered = colors[seat];
    players.push({
      id: Uuids.generateUUID(),
      active: false,
      color: isValidColor(remembered) ? remembered : getRandomColor({ players }),
      history: [],
      removed: false,
      state: {
        life: game.startingLife,
        commanderDmg: Array<number>(game.numPlayers).fill(0),
        infect: 0,
        energy: 0,
        storm: 0,
        initiative: false,
        monarch: false,
        cityBless: false,
      },
    });
  }
  // The recommendation counts `players`, so they have to be in the game before it is asked.
  const seated = { ...game, players };
  return { ...seated, commanderDamage: isCommanderDamageRecommended(seated) };
}

/** A colour that no player has. */
export function getRandomColor({ players }: Pick<Game, 'players'>): PlayerColor {
  const free = TAG_COLORS.filter((pair) => !players.some(({ color }) => isSameColor(color, pair)));
  // The `random` mark makes saveGameSettings leave the colour out of what it remembers.
  return { ...free[Numbers.getRandomIntInclusive(0, free.length - 1)], random: true };
}

/** The seat index, or -1. */
export function getPlayerNumber(game: Game, { id }: Identified): number {
  return game.players.findIndex((player) => player.id === id);
}

export function getUpdatedPlayer(game: Game, { id }: Identified): LifeCounterPlayer | undefined {
  return game.players.find((player) => player.id === id);
}

/**
 * Replaces the whole player, history included, so a stale copy would undo newer changes;
 * changePlayer avoids that.
 */
export function updatePlayer(game: Game, player: LifeCounterPlayer): Game {
  return mapPlayers(game, (seated) => (seated.id === player.id ? player : seated));
}

/** Changes the game's own copy of the player, however old the given one is. */
export function changePlayer(
  game: Game,
  player: Identified,
  change: (player: LifeCounterPlayer) => LifeCounterPlayer,
): Game {
  const seated = getUpdatedPlayer(game, player);
  // An unknown id gives back the same game object, which updateGame takes as no change and doesn't
  // save.
  return seated ? updatePlayer(game, change(seated)) : game;
}

export function incrementLife(game: Game, player: Identified): Game {
  return changePlayer(game, player, (seated) => changeCount(seated, 'life', 1));
}

export function decrementLife(game: Game, player: Identified): Game {
  return changePlayer(game, player, (seated) => changeCount(seated, 'life', -1));
}

export function hasMonarch(game: Game): boolean {
  return game.players.some(({ state }) => state.monarch);
}

export function hasInitiative(game: Game): boolean {
  return game.players.some(({ state }) => state.initiative);
}

/**
 * With null, nobody holds it afterwards.
 */
export function updateMonarch(game: Game, holder: Identified | null): Game {
  return designate(game, 'monarch', holder);
}

export function updateInitiative(game: Game, holder: Identified | null): Game {
  return designate(game, 'initiative', holder);
}

export function removePlayer(game: Game, player: Identified, removed: boolean): Game {
  return changePlayer(game, player, (seated) => ({ ...seated, removed }));
}

/** Takes the seat itself away, also from every list of commander damage. */
export function deletePlayer(game: Game, player: Identified): Game {
  const seat = getPlayerNumber(game, player);
  // Without this, toSpliced(-1, 1) would take out the last seat.
  if (seat < 0) return game;
  // Drops the same index as in `players`, so later seats stay aligned: without seat 0, [2, 0, 5]
  // becomes [0, 5]. Old snapshots need it too, as damageSourceOf compares them with newer ones
  // seat by seat.
  const withoutSeat = (state: LifeCounterPlayerState) => ({
    ...state,
    commanderDmg: state.commanderDmg.toSpliced(seat, 1),
  });
  const players = game.players.toSpliced(seat, 1).map((other) => ({
    ...other,
    state: withoutSeat(other.state),
    history: other.history.map(withoutSeat),
  }));
  return { ...game, players, numPlayers: players.length };
}

export function setPickFirstPlayer(game: Game, pickFirstPlayer: boolean): Game {
  return { ...game, pickFirstPlayer };
}

/** Makes the player in `seat` the only active one; -1 leaves nobody active. */
export function flashPlayer(game: Game, seat: number): Game {
  return mapPlayers(game, (player, i) => ({ ...player, active: i === seat }));
}

/** Adds a snapshot to the history of each player whose counters differ from their last one. */
export function withSnapshots(game: Game): Game {
  // An unchanged player must come back as the same object, because the service finds out by
  // identity who got a snapshot. An empty history has no last entry, so the first call adds one.
  return mapPlayers(game, (player) =>
    equal(player.history.at(-1), player.state)
      ? player
      : { ...player, history: [...player.history, { ...player.state }] },
  );
}

export function isCommanderDamageRecorded(game: Game): boolean {
  return game.players.some(({ state }) => state.commanderDmg.some((taken) => taken > 0));
}

/**
 * Two players at 20 life give false, two at 30 give true; three or more give true at any life, and
 * a single player gives false.
 */
export function isCommanderDamageRecommended({ players, startingLife }: Game): boolean {
  return players.length > 2 || (players.length > 1 && startingLife > 20);
}

export function isCommanderDamageDisplayed(game: Game, modes: LifeCounterModes): boolean {
  // Damage already dealt is shown in every mode, even "on-demand".
  if (modes.commanderDamage === 'always' || isCommanderDamageRecorded(game)) return true;
  return modes.commanderDamage === 'auto' && game.commanderDamage;
}

/**
 * Sets the flag on the holder and clears it on the others in one pass, so no two players end up
 * with it. An id that isn't in the game clears it everywhere.
 */
function designate(game: Game, flag: Designation, holder: Identified | null): Game {
  return mapPlayers(game, (player) => {
    const holds = player.id === holder?.id;
    return player.state[flag] === holds ? player : withState(player, { [flag]: holds });
  });
}

/**
 * Makes a new game object even if no player changed, so a caller that needs "no change" to be
 * visible has to return the old game itself.
 */
function mapPlayers(
  game: Game,
  change: (player: LifeCounterPlayer, seat: number) => LifeCounterPlayer,
): Game {
  return { ...game, players: game.players.map(change) };
}
