import {
  createTournament,
  endTournament,
  getCurrentRound,
  isLastRoundStarted,
  setCurrentRoundWins,
  startNextRound,
  type Tournament,
} from '#tournaments/core/pure';

export const SAMPLE_EVENT_ID = '70c00000-0000-4000-8000-000000000001';

const DATE = '2025-01-04T18:00:00.000Z';
/** Games won at home and away, dealt to the tables in turn. */
const RESULTS = [
  [2, 0],
  [2, 1],
  [1, 2],
  [2, 1],
  [0, 2],
  [2, 0],
  [1, 1],
] as const;

/** A finished tournament of eight players, the same at every start. */
export function sampleEvent(): Tournament {
  const players = Array.from({ length: 8 }, (_, at) => ({
    id: `70c00000-0000-4000-8000-00000000010${at + 1}`,
    name: `Sample Player ${at + 1}`,
    seed: at + 1,
  }));
  // Not by `startTournament`, which would pair the first round at random.
  let event: Tournament = {
    ...createTournament(players, { id: SAMPLE_EVENT_ID, starts: DATE }),
    name: 'Sample Swiss',
    status: 'started',
    created: DATE,
    updated: DATE,
  };
  let played = 0;
  while (!isLastRoundStarted(event)) {
    event = startNextRound(event);
    for (const { home, away } of getCurrentRound(event)?.pairings ?? []) {
      const [won, lost] = RESULTS[played++ % RESULTS.length]!;
      event = setCurrentRoundWins(setCurrentRoundWins(event, home.id, won), away.id, lost);
    }
  }
  return endTournament(event);
}
