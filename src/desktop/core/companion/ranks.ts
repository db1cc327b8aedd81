/*
 * Turns the two rank payloads of Arena's log into a season for the back end and into changes to
 * the player's stats. The functions return new objects and leave their input alone.
 * `withRankSteps` looks a tier up by the rank and tier that `withRankInfo` has set, so it finds
 * nothing until those are known.
 */
import type { ArenaPlayerStats, ArenaRank } from '#decks/core';
import { listOf } from '../tracker';

type Side = 'constructed' | 'limited';

interface RankSteps {
  rankClass?: string;
  level?: number;
  steps: number;
}

/** The payload of "user.rank": `constructedClass`, `limitedMatchesWon` and so on. */
export type RankInfo = Record<string, unknown>;

/** The payload of "user.rank-detail". */
export interface RankDetail {
  currentSeason: {
    seasonOrdinal?: number;
    seasonStartTime: string;
    seasonEndTime: string;
    seasonConstructedRewards?: unknown;
    seasonLimitedRewards?: unknown;
  };
  constructedRankInfo?: RankSteps[];
  limitedRankInfo?: RankSteps[];
}

export type RankedSeason = ReturnType<typeof seasonOf>;

export function seasonOf({ currentSeason: season, ...ranks }: RankDetail) {
  return {
    number: season.seasonOrdinal,
    begin: season.seasonStartTime,
    end: season.seasonEndTime,
    details: {
      constructed: { steps: ranks.constructedRankInfo, rewards: season.seasonConstructedRewards },
      limited: { steps: ranks.limitedRankInfo, rewards: season.seasonLimitedRewards },
    },
  };
}

/**
 * `constructedClass` "Gold" with `constructedLevel` 2 gives `constructed` the rank "Gold" and tier
 * 2. Fields that the payload doesn't cover, such as `steps`, keep their values.
 */
export function withRankInfo(stats: ArenaPlayerStats, info: RankInfo): ArenaPlayerStats {
  const rankOf = (side: Side) =>
    ({
      ...stats[side],
      rank: info[`${side}Class`],
      tier: info[`${side}Level`],
      step: info[`${side}Step`],
      matchesWon: info[`${side}MatchesWon`],
      matchesLost: info[`${side}MatchesLost`],
      matchesDrawn: info[`${side}MatchesDrawn`],
    }) as ArenaRank;
  return { ...stats, constructed: rankOf('constructed'), limited: rankOf('limited') };
}

/** Sets how many steps the player's present tier has. */
export function withRankSteps(stats: ArenaPlayerStats, detail: RankDetail): ArenaPlayerStats {
  // For rank "Gold" and tier 2, an entry with class "Gold", level 2 and 6 steps sets `steps` to 6.
  // Without a match the side stays unchanged.
  const rankOf = (side: Side) => {
    const own = stats[side];
    const tier = listOf(detail[`${side}RankInfo`]).findLast(
      ({ rankClass, level }) => rankClass === own.rank && level === own.tier,
    );
    return tier ? { ...own, steps: tier.steps } : own;
  };
  return { ...stats, constructed: rankOf('constructed'), limited: rankOf('limited') };
}
