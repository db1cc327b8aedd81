/*
 * Reads and writes an account's rank and records ranked seasons through the back end. Both rank
 * calls share one path under the account, while a season's path names no account. The reply to a
 * season carries the `id` that `CompanionSaves` keeps as `seasonId`.
 */
import { Service } from '@angular/core';
import type { DocResult } from '#core';
import { accountPath, arenaAddress, ArenaApi, type ArenaPlayerStats } from '#decks/core';
import type { RankedSeason } from './ranks';

export const ArenaRankServiceAddress = arenaAddress('ArenaRankServiceAddress');

type RankReply = DocResult<Partial<ArenaPlayerStats>>;

@Service()
export class ArenaRankService {
  private readonly api = new ArenaApi(ArenaRankServiceAddress);

  getRank(arenaUserId: string) {
    return this.api.get<RankReply>('getRank', accountPath(arenaUserId, 'rank'), { doc: {} });
  }

  saveRank(arenaUserId: string, rank: ArenaPlayerStats) {
    const path = accountPath(arenaUserId, 'rank');
    return this.api.post<RankReply>('saveRank', path, rank, { doc: {} });
  }

  saveRankedSeason(season: RankedSeason) {
    const path = ['arena', 'ranked-seasons'];
    return this.api.post<DocResult<{ id: string }>>('saveRankedSeason', path, season);
  }
}
