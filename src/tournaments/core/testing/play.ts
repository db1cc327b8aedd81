import { createTournament, getCurrentRound, setCurrentRoundWins, startNextRound } from '../rules';
import type { Tournament } from '../tournament';

/** A tournament in registration, whose players' ids are their names. */
export function tournamentOf(names: Iterable<string>): Tournament {
  return createTournament([...names].map((name, at) => ({ id: name, name, seed: at + 1 })));
}

/** Started, with rounds of results written as "AB20 CD21 E": A beats B 2–0, and E has the bye. */
export function played(names: string, ...rounds: string[]): Tournament {
  const side = (id: string | undefined, points: string) => ({
    id: id ?? null,
    points: +points,
    score: 0,
  });
  return {
    ...tournamentOf(names),
    status: 'started',
    rounds: rounds.map((results, at) => ({
      roundNum: at + 1,
      ends: null,
      standings: [],
      pairings: results.split(' ').map(([home, away, won = '1', lost = '0'], index) => ({
        id: `${at}-${index}`,
        index,
        roundNum: at + 1,
        home: side(home, won),
        away: side(away, lost),
        ...(!away && { bye: true }),
      })),
    })),
  };
}

/** A running tournament of many players, with so many rounds scored. It is the same every time. */
export function largeTournament(players: number, rounds: number): Tournament {
  const names = Array.from({ length: players }, (_, at) => `Player ${at + 1}`);
  let tourney: Tournament = { ...tournamentOf(names), status: 'started' };
  let luck = 1;
  while (tourney.rounds.length < rounds) {
    tourney = startNextRound(tourney);
    for (const { home, away, bye } of getCurrentRound(tourney)?.pairings ?? []) {
      luck = (luck * 48271) % 2147483647;
      const [winner, loser] = luck & 1 ? [home, away] : [away, home];
      if (bye) continue;
      tourney = setCurrentRoundWins(tourney, winner.id, 2);
      tourney = setCurrentRoundWins(tourney, loser.id, (luck >> 1) & 1);
    }
  }
  return tourney;
}
