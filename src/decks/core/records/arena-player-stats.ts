/**
 * Describes a player's ranks in Arena's constructed and limited play; a new record has no user id
 * or season, and two separate unranked objects, so changing one leaves the other alone.
 */
export interface ArenaRank {
  rank: string;
  tier: number;
  steps: number;
  step: number;
  matchesWon: number;
  matchesLost: number;
  matchesDrawn: number;
}

/** A player's ranks in Arena. */
export interface ArenaPlayerStats {
  arenaUserId: string | null;
  seasonId?: string;
  constructed: ArenaRank;
  limited: ArenaRank;
}

export function newArenaPlayerStats(): ArenaPlayerStats {
  return { arenaUserId: null, constructed: unranked(), limited: unranked() };
}

function unranked(): ArenaRank {
  return {
    rank: 'Unranked',
    tier: 0,
    steps: 0,
    step: 0,
    matchesWon: 0,
    matchesLost: 0,
    matchesDrawn: 0,
  };
}
