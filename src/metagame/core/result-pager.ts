import { inject, Service } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { emptyPageResult, type PagedResult } from '#core';
import { transaction } from '#platform';
import { MetagameClient, type ResultFilters } from './metagame-client';
import type { TournamentResult } from './metagame-records';
import { MetagameStore } from './metagame-store';

type ResultPage = PagedResult<TournamentResult>;

/**
 * The part of `MetagameService` that pages through the results. Whatever order the replies come
 * in, the store holds the first pages of the latest refresh, without a gap.
 *
 * A reply that is dropped still resolves its call, but always with `hasNextPage`: it says nothing
 * about the list that is shown, and must not end its scrolling.
 */
@Service()
export class ResultPager {
  private readonly client = inject(MetagameClient);
  private readonly store = inject(MetagameStore);

  private latestRefresh = 0;
  private firstPage: 'loading' | 'failed' | 'stored' = 'stored';

  readonly refresh = async (filters?: ResultFilters): Promise<ResultPage> => {
    const turn = ++this.latestRefresh;
    this.firstPage = 'loading';
    const reply = await this.request(0, filters).catch((error: unknown) => {
      if (turn === this.latestRefresh) this.firstPage = 'failed';
      throw error;
    });
    if (turn !== this.latestRefresh) return dropped(reply);
    this.firstPage = 'stored';
    transaction(() => {
      this.store.removeAll();
      this.append(0, reply);
    });
    return reply;
  };

  readonly loadMoreResults = async (filters?: ResultFilters): Promise<ResultPage> => {
    if (this.firstPage === 'failed') return dropped(emptyPageResult());
    const turn = this.firstPage === 'stored' ? this.latestRefresh : null;
    const page = this.nextPage();
    const reply = await this.request(page, filters);
    if (turn !== this.latestRefresh || page !== this.nextPage()) return dropped(reply);
    transaction(() => this.append(page, reply));
    return reply;
  };

  /** Empties the store, and drops the replies that are still to come. */
  reset(): void {
    this.latestRefresh++;
    this.firstPage = 'stored';
    this.store.reset();
  }

  private nextPage(): number {
    return this.store.getValue().ui?.nextPage ?? 0;
  }

  private request(page: number, filters?: ResultFilters): Promise<ResultPage> {
    return firstValueFrom(this.client.getResults(page, filters));
  }

  private append(page: number, reply: ResultPage): void {
    if (!reply?.docs?.length) return;
    this.store.add(reply.docs);
    this.store.updateUI({ nextPage: page + 1 });
  }
}

function dropped(reply: ResultPage): ResultPage {
  return { ...reply, hasNextPage: true };
}
