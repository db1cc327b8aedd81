/*
 * Tests the rules through their public index, from pairing and standings to running a tournament.
 * Matches are written in short form: "AB20" is A at home against B with 2 games to 0, and a single
 * letter is a bye. Each string given to `played` is one round, and the last is still open until a
 * rule closes it. Pairing is checked both against fixed examples and against a brute-force search
 * over random tournaments.
 */
import * as fc from 'fast-check';
import * as rules from '.';
import type { WeightedEdge } from '../matching';
import { bruteForceMatching, played, tournamentOf } from '../testing';
import { DEFAULT_STANDING, type Tournament } from '../tournament';
import { seededShuffle } from './seeded-shuffle';

/**
 * Writes the current round as "CA D": the home player comes first, and a bye shows one letter
 * because its away id is null.
 */
const tables = (tourney: Tournament) =>
  rules
    .getCurrentRound(tourney)!
    .pairings.map(({ home, away }) => home.id + (away.id ?? ''))
    .join(' ');
const places = ({ standings }: Tournament) => standings.map(({ id }) => id).join('');

/**
 * Freezes a value with all that it contains. Module code runs in strict mode, so a rule that
 * writes to its input throws and fails the test.
 */
function frozen<T>(value: T): T {
  if (value && typeof value === 'object') Object.values(Object.freeze(value)).forEach(frozen);
  return value;
}

describe('pairing', () => {
  it.each([
    ['abcd', 1, 'dcab'],
    ['abcd', 2, 'bcda'],
    ['abcde', 1, 'ecdab'],
  ])('shuffles %s with seed %i to %s', (letters, seed, shuffled) => {
    // Fixed results pin the shuffle down: the same letters and seed must give the same order on
    // each run, or earlier pairings could not be repeated.
    expect(seededShuffle([...letters], seed, 6781).join('')).toBe(shuffled);
  });

  it.each([
    ['ABCD', ['AB20 CD21'], 'CA DB'],
    ['ABC', ['AB21 C'], 'AC B'],
    ['ABCDE', ['AB20 CD21 E'], 'CA ED B'],
    ['ABCDE', ['AB20 CD21 E', 'CA21 ED02 B'], 'C DA EB'],
    // As cheap as "AD EB C", but A and E are the unbeaten ones.
    ['ABCDE', ['AB20 CD02 E', 'AC20 ED21 B'], 'AE DB C'],
  ])('pairs %s after %j as %s', (names, rounds, expected) => {
    // In the last row the games won are A 4, D and E 3, B 1 and C 0, a bye counting as 1. "AE DB
    // C" costs 1 + 4 + 0 = 5 and "AD EB C" costs the same, so only the tie-break can choose
    // between them.
    expect(tables(rules.startNextRound(played(names, ...rounds)))).toBe(expected);
  });

  it('ignores the matches of the round itself and of later ones', () => {
    // The second round is already there with results that would change the games won. Pairing
    // round 2 must still give "CA DB", as in the first example above.
    const tourney = played('ABCD', 'AB20 CD21', 'CA02 DB02');
    const matchups = rules.SwissPairing.getMatchups(
      2,
      tourney.participants,
      rules.getAllMatches(tourney),
    );
    expect(matchups.map(({ home, away }) => home + away)).toEqual(['CA', 'DB']);
  });

  it('seats every active player once, at the least cost, and changes no input', async () => {
    // A hundred draws are just enough: 10 players, 5 rounds and at most 2 draws per player in
    // each, one for the points and one for the drop.
    const luck = fc.array(fc.noBias(fc.nat(11)), { minLength: 100, maxLength: 100 });
    const property = fc.property(fc.integer({ min: 2, max: 10 }), luck, (size, draws) => {
      let drawn = 0;
      const draw = () => draws[drawn++]!;
      let tourney = rules.startTournament(frozen(tournamentOf('ABCDEFGHIJ'.slice(0, size))));
      for (let round = 1; round <= 5; round++) {
        // Has to run before any result is entered, while the last round is freshly paired and the
        // earlier ones are closed.
        expectCheapestRound(tourney);
        for (const { home, away, bye } of rules.getCurrentRound(tourney)!.pairings) {
          for (const { id } of bye ? [home] : [home, away]) {
            // Each side gets 0 to 2 games on its own, so odd results such as 2–2 occur too.
            if (!bye) tourney = rules.setCurrentRoundWins(frozen(tourney), id, draw() % 3);
            // One value in twelve is 0, so a drop is rare enough to leave players for the later
            // rounds.
            if (!draw()) tourney = rules.dropPlayer(frozen(tourney), id, true);
          }
        }
        // After the fifth pass this adds a sixth round, which is not checked but gives
        // endTournament a round to close.
        tourney = rules.startNextRound(frozen(tourney));
      }
      rules.endTournament(frozen(tourney));
    });
    await fc.assert(property, { numRuns: 150 });
  }, 60_000);

  function expectCheapestRound(tourney: Tournament): void {
    const { pairings } = rules.getCurrentRound(tourney)!;
    // Leaves out the round under test, as its pairing may rest only on what was played before.
    const earlier = tourney.rounds.slice(0, -1).flatMap((round) => round.pairings);
    // Each match is listed from both sides, so a meeting can be looked up from either player. For
    // a bye one of the two ids is null.
    const sides = earlier.flatMap(({ home, away }) => [
      { ...home, met: away.id },
      { ...away, met: home.id },
    ]);
    const games = (id: string | null) =>
      sides.reduce((sum, side) => sum + (side.id === id ? side.points : 0), 0);
    // The squared difference in games plus 100 for each earlier meeting: players with 3 and 1
    // games who met once cost 4 + 100 = 104. A bye after an earlier one adds 100 just once,
    // however many there were.
    const cost = (a: string | null, b: string | null) => {
      const met = sides.filter((side) => side.id === a && side.met === b).length;
      return (games(a) - games(b)) ** 2 + 100 * (a && b ? met : Math.min(met, 1));
    };
    const seats: (string | null)[] = tourney.participants
      .filter((one) => !one.droppedOut)
      .map(({ id }) => id);
    // With an odd number of players the null seat stands for the bye, so every seat can be
    // matched.
    if (seats.length % 2) seats.push(null);
    // Each pair appears once, with v below u. The costs are negated, so the heaviest full matching
    // is the cheapest round.
    const edges = seats.flatMap((a, u) =>
      seats.slice(0, u).map((b, v): WeightedEdge => [u, v, -cost(a, b)]),
    );
    expect(pairings.flatMap(({ home, away }) => [home.id, away.id]).sort()).toEqual(
      [...seats].sort(),
    );
    const total = pairings.reduce((sum, { home, away }) => sum - cost(home.id, away.id), 0);
    // Compares the totals and not the pairs, since several rounds can be equally cheap.
    expect(total).toBe(bruteForceMatching(edges).weight);
  }
});

describe('standings', () => {
  it('go by match points and then by the opponents', () => {
    const tourney = rules.updateStandings(played('ABCDE', 'AB20 CD21 E', 'CA21 ED02 B'));
    expect(places(tourney)).toBe('CADBE');
    expect(tourney.standings.map(({ score }) => score)).toEqual([6, 3, 3, 3, 3]);
    // A met B at 50 and C at 100, which makes 75. C met D and A, both at 50, so the leader has the
    // lower figure and is first by match points alone.
    expect(tourney.standings.map((line) => line.oppMatchWinPercent)).toEqual([50, 75, 75, 50, 50]);
  });

  it('let no rounding noise decide a place', () => {
    // H and B have the same match points and both met one opponent at 100 percent and two at a
    // third, but in a different order. Adding the same fractions in another order can change the
    // last digit, and that must not separate them.
    const rounds = ['AB02 CD12 EF02 GH02', 'AC02 BD21 EG20 FH21', 'AE20 BF02 CG21 DH02'];
    expect(places(rules.updateStandings(played('ABCDEFGH', ...rounds)))).toBe('FHBCDAEG');
  });

  it('count 0–0 as a draw, a bye as a win without an opponent, and floor OMW', () => {
    // A beat B and drew with C, so it has 3 + 1 = 4 points. Its opponents stand at 50 (B, a loss
    // and a bye) and 100 (C), giving 75. C keeps 100 in spite of the draw, so draws are left out
    // of this percentage.
    expect(rules.updateStandings(played('ABC', 'AB21 C', 'AC00 B')).standings).toMatchObject([
      { id: 'C', seed: 1, score: 4, draws: 1, matchWinPercent: 100, oppMatchWinPercent: 100 },
      { id: 'A', seed: 3, score: 4, gameWins: 2, gameLosses: 1, oppMatchWinPercent: 75 },
      { id: 'B', index: 3, score: 3 },
    ]);
    // B lost its only match, yet counts as a third and not as 0 for A. The share of games has no
    // such floor.
    expect(rules.updateStandings(played('AB', 'AB20')).standings[0]).toMatchObject({
      oppMatchWinPercent: 33.33333333333333,
      oppGameWinPercent: 0,
    });
  });
});

describe('running', () => {
  it('makes a drop final only when its round closes', () => {
    let tourney = played('ABCD', 'AB20 CD21');
    tourney = rules.dropPlayer(rules.dropPlayer(tourney, 'A', true), 'B', true);
    // A's mark is taken back before the round closes and B's is not. That leaves A, C and D for
    // the next round, so one of them gets the bye.
    tourney = rules.startNextRound(rules.dropPlayer(tourney, 'A', false));
    expect(tables(tourney)).toBe('CA D');
    expect(rules.getPlayerRecord(tourney, 'B')).toMatchObject({
      player: { droppedOut: true },
      pairings: [{ droppedOut: true, outcome: 'loss' }],
    });
  });

  it('tells a player the matches, open until the whole round is scored or has closed', () => {
    const second = rules.startNextRound(played('ABCD', 'AB20 CD21'));
    // A leads 2–0, but the other match is still at 0–0, so A's own outcome must stay "tbd" too.
    const tourney = rules.setCurrentRoundWins(second, 'A', 2);
    expect(rules.getPlayerRecord(tourney, 'A').pairings).toMatchObject([
      {
        outcome: 'tbd',
        opponent: { id: 'C' },
        standing: { score: 3 },
        opponentStanding: { score: 3 },
      },
      { outcome: 'win', standing: DEFAULT_STANDING },
    ]);
    // Ending closes the round with D's match still at 0–0, which now reads as a draw. With the
    // loss in round 1 this makes "0 - 1 - 1".
    const record = rules.getPlayerRecord(rules.endTournament(tourney), 'D');
    expect(record.pairings[0]?.outcome).toBe('draw');
    expect(rules.formatRecordString(record)).toBe('0 - 1 - 1');
  });

  it('compares two copies by their rounds, their results and their end', () => {
    const scored = played('AB', 'AB00', 'AB10');
    // From least to furthest, the counts of rounds, results and end are 1 1 0, then 2 0 0, 2 1 0
    // and 2 1 1. The second is ahead of the first although it has fewer results.
    const ordered = [
      played('AB', 'AB20'),
      played('AB', 'AB00', 'AB00'),
      scored,
      rules.endTournament(scored),
    ];
    const further = ordered.map((one) =>
      ordered.filter((other) => rules.hasGotFurther(one, other)),
    );
    // Each copy is ahead of exactly those listed before it, and never of itself.
    expect(further.map(({ length }) => length)).toEqual([0, 1, 2, 3]);
  });

  it('refuses what the status does not allow', () => {
    const ended = rules.endTournament(played('AB', 'AB20'));
    expect(() => rules.addPlayer(ended, { id: 'C', name: 'C' })).toThrow('already started');
    expect(() => rules.startTournament(ended)).toThrow('already started');
    expect(() => rules.setCurrentRoundWins(ended, 'A', 1)).toThrow('Tourney not started.');
    // The refusal comes from closing the round, the first step of startNextRound, before anything
    // is paired.
    expect(() => rules.startNextRound(ended)).toThrow('must be started');
    expect(rules.startTournament(tournamentOf('A'))).toMatchObject({
      status: 'started',
      rounds: [],
    });
  });

  it('knows a name again, and counts the rounds', () => {
    const tourney = tournamentOf(['Ann Lee', '']);
    const names = ['  aNN   lee ', 'Ann', ' '];
    // A single blank does not match the player registered with an empty name.
    expect(names.map((name) => rules.canAddPlayer(tourney, { name }))).toEqual([false, true, true]);
    const counts = [0, 1, 2, 4, 5, 100].map((players) => rules.calculateTotalRounds(-1, players));
    // Nobody gives the default of 3, one player needs no round, and 100 players need 7, because 64
    // is too few for 6 rounds and 128 is enough for 7.
    expect(counts).toEqual([3, 0, 1, 2, 3, 7]);
    // A chosen number wins over the 3 rounds that 8 players would need, even if it is 0 or comes
    // as text.
    expect([0, '4'].map((rounds) => rules.calculateTotalRounds(rounds, 8))).toEqual([0, 4]);
  });
});
