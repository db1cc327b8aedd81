import type { Tournament, TournamentPairing, TournamentRound } from '../tournament';

const [BEFORE, AT] = ['2026-12-27T20:14:03.313Z', '2026-12-27T20:15:30.604Z'];
const TABLE_2: TournamentPairing = {
  id: '0-1',
  index: 1,
  roundNum: 1,
  home: { id: 'C', points: 0, score: 0 },
  away: { id: 'D', points: 0, score: 0 },
};

interface EarlierCopy extends Partial<Tournament> {
  edits: string[];
  known?: Partial<Tournament>;
}

function roundOne(points: number, more: object = {}): TournamentRound[] {
  const home = { id: 'A', points, score: 0 };
  const away = { id: 'B', points: 0, score: 0 };
  const table1 = { id: '0-0', index: 0, roundNum: 1, home, away, ...more };
  return [{ roundNum: 1, ends: null, standings: [], pairings: [table1, TABLE_2] }];
}

/**
 * What earlier versions have stored of a tournament of four once A had won 2–0 while the back end was
 * out of reach. Devices still hold such copies, and tabs of those versions post them.
 */
export const EARLIER_COPIES: Record<string, EarlierCopy> = {
  'without times': { updated: AT, rounds: roundOne(2), dirty: true, edits: [AT] },
  'with the rounds as they were': {
    updated: AT,
    rounds: roundOne(2, { scored: AT }),
    dirty: true,
    edits: [AT],
    known: { updated: BEFORE, rounds: roundOne(1, { scored: BEFORE }) },
  },
};
