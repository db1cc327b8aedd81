import {
  AUTO_ROUNDS,
  calculateTotalRounds,
  createPlayer,
  type Tournament,
  type TournamentPlayer,
} from '#tournaments/core';

/** Warns of a chosen number of rounds that doesn't suit the number of players. */
export function roundsNotice(rounds: number, players: number): string | undefined {
  const recommended = calculateTotalRounds(AUTO_ROUNDS, players);
  if (rounds === AUTO_ROUNDS || rounds === recommended || players < 2) return undefined;
  const noun = recommended === 1 ? 'round' : 'rounds';
  const advice = `of ${recommended} ${noun} recommended for ${players} players.`;
  return rounds < recommended
    ? `Minimum ${advice} The tournament will end with tiebreakers.`
    : `Maximum ${advice} Players may face the same opponents multiple times.`;
}

/** New records of the players of the tournament that was changed last. */
export function recentPlayers(tourneys: readonly Tournament[]): TournamentPlayer[] {
  let latest: Tournament | undefined;
  for (const one of tourneys) {
    const isLater = !latest || (one.updated ?? '') > (latest.updated ?? '');
    if (one.participants.length && isLater) latest = one;
  }
  return latest?.participants.map(createPlayer) ?? [];
}
