/*
 * Exercises the rules through plain function calls, without Angular's injector or the store. Games
 * come from gameOf and are then changed step by step, each result being the input of the next
 * call, since the rules return copies.
 */
import { createGame, deletePlayer, updateMonarch, updatePlayer, withSnapshots } from './game-rules';
import { humanize } from './humanize';
import { applyLifeTap, type Direction } from './life-tap';
import { changeCount, damageSourceOf, isDead, withState } from './player-rules';

const gameOf = (numPlayers: number, startingLife = 40) =>
  createGame({ numPlayers, startingLife, pickFirstPlayer: false });

describe('the rules of the life counter', () => {
  it.each([
    [1, 40, false],
    [2, 20, false],
    [2, 30, true],
    [6, 20, true],
  ])('seats %i players at %i in distinct colours', (count, life, commanderDamage) => {
    const game = gameOf(count, life);
    expect(new Set(game.players.map(({ color }) => color.bgcolor)).size).toBe(count);
    expect(game.commanderDamage).toBe(commanderDamage);
  });

  // In the first row a linked decrement deals damage: life 40 to 39, damage 0 to 1, and the crown
  // goes to the controller. The second row takes a point back, so life rises and the crown stays.
  it.each<[boolean, Direction, number, number[], boolean]>([
    // linked, zone, damage before, life and damage after, whether the crown passes
    [true, 'decrement', 0, [39, 1], true],
    [true, 'increment', 2, [41, 1], false],
    [true, 'increment', 0, [40, 0], false],
    [false, 'increment', 0, [40, 1], true],
    [false, 'decrement', 2, [40, 1], false],
    [false, 'decrement', 0, [40, 0], false],
  ])('commander damage, linked %s: %s at %i', (isLinked, direction, before, after, passes) => {
    const start = gameOf(3);
    const [controller, player, holder] = [start.players[0]!, start.players[1]!, start.players[2]!];
    // Sets the damage without touching life, so each row starts at 40.
    const damaged = updatePlayer(start, changeCount(player, 'commanderDmg', before, 0));
    const tap = { player, direction, commander: { controller, isLinked } };
    const states = applyLifeTap(updateMonarch(damaged, holder), tap).players.map((p) => p.state);
    expect([states[1]?.life, states[1]?.commanderDmg[0]]).toEqual(after);
    expect(states.map(({ monarch }) => monarch)).toEqual([passes, false, !passes]);
    // Nobody held the initiative, so damage must not hand it out.
    expect(states.some(({ initiative }) => initiative)).toBe(false);
  });

  it.each([
    [0, [0, 0], true],
    [15, [21, 0], true],
    [1, [20, 20], false],
  ])('calls life %i with commander damage %j dead: %s', (life, commanderDmg, expected) => {
    expect(isDead(withState(gameOf(2).players[0]!, { life, commanderDmg }))).toBe(expected);
  });

  // Going from 40 to 37 loses 3, which matches the 3 from seat 2. Going on to 35 loses 2 with no
  // new damage, so no seat matches, and the first snapshot has none before it.
  it('finds the commander behind a loss of life, and deletes a seat from every list', () => {
    let game = withSnapshots(gameOf(3));
    // The player is read from `game` again on each pass, because an older copy would bring back a
    // shorter history.
    for (const fields of [{ life: 37, commanderDmg: [0, 1, 3] }, { life: 35 }]) {
      game = withSnapshots(updatePlayer(game, withState(game.players[0]!, fields)));
    }
    const player = game.players[0]!;
    expect(player.history.map((state) => damageSourceOf(state, player))).toEqual([-1, 2, -1]);

    const { numPlayers, players } = deletePlayer(game, game.players[1]!);
    const lists = [players[0]!.state, ...players[0]!.history].map((s) => s.commanderDmg.join());
    expect([numPlayers, lists]).toEqual([2, ['0,3', '0,0', '0,3', '0,3']]);
  });

  // 1100 leaves a rest of 100 and gets no "and", while 1005 does; 10,000 is the first number
  // without words.
  it('writes numbers in words', () => {
    expect([0, 13, 40, 21, 300, 242, 1005, 1100, 10_000].map(humanize)).toEqual([
      'zero',
      'thirteen',
      'forty',
      'twenty one',
      'three hundred',
      'two hundred and forty two',
      'one thousand and five',
      'one thousand one hundred',
      undefined,
    ]);
    expect(() => humanize(-1)).toThrow('Negative');
  });
});
