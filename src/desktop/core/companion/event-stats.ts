/** An event as the back end puts it together. */
export interface PlayedEvent {
  id?: string;
  format?: string;
  /** The Arena account that played it. */
  sourceId?: string;
  /** `duration` is in seconds. */
  games?: { matchId?: string; details?: { duration?: number; winnerArenaId?: string | null } }[];
  players?: { details?: { arenaUserId?: string; rank?: string; tier?: number } }[];
}

/** Wins, losses and draws by game, and the `duration` in minutes. */
export function calculateEventStats({ games = [] }: PlayedEvent, arenaUserId: string) {
  const stats = { duration: 0, wins: 0, losses: 0, draws: 0 };
  for (const { duration = 0, winnerArenaId } of games.flatMap(({ details }) => details ?? [])) {
    stats.duration += duration / 60;
    if (!winnerArenaId) stats.draws++;
    else if (winnerArenaId === arenaUserId) stats.wins++;
    else stats.losses++;
  }
  return stats;
}

export function getPlayerStats({ players = [] }: PlayedEvent, arenaUserId: string) {
  const own = players.find(({ details }) => details?.arenaUserId === arenaUserId)?.details;
  return { rank: own?.rank ?? 'Unranked', tier: own?.tier ?? 0 };
}

export function getRankFormat(event?: PlayedEvent): 'limited' | 'constructed' {
  return /draft|sealed|limited/i.test(event?.format ?? '') ? 'limited' : 'constructed';
}

/** Games won minus games lost in one match. */
export function getMatchResultNumeric(event: PlayedEvent, match: { id?: string }): number {
  const games = event.games?.filter(({ matchId }) => matchId === match.id);
  const { wins, losses } = calculateEventStats({ games }, event.sourceId ?? '');
  return wins - losses;
}
