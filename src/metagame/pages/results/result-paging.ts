import { inject, Injectable, signal } from '@angular/core';
import { MetagameService } from '#metagame/core';

export type PagingState =
  'loading first' | 'loading next' | 'first failed' | 'next failed' | 'has more' | 'complete';

/** Where the list of results stands in its pages. Only the latest call decides that. */
@Injectable()
export class ResultPaging {
  private readonly metagame = inject(MetagameService);
  private readonly current = signal<PagingState>('loading first');
  private turn = 0;
  /** Those of the first page. The stored choice may be ahead of the list, and would mix it up. */
  private formats: readonly string[] = [];

  readonly state = this.current.asReadonly();

  loadFirst(formats: readonly string[]): Promise<void> {
    this.formats = formats;
    return this.load('first', this.metagame.refresh({ formats }));
  }

  async loadNext(): Promise<void> {
    if (this.state() !== 'has more' && this.state() !== 'next failed') return;
    await this.load('next', this.metagame.loadMoreResults({ formats: this.formats }));
  }

  private async load(page: 'first' | 'next', reply: Promise<{ hasNextPage?: boolean }>) {
    const turn = ++this.turn;
    this.current.set(`loading ${page}`);
    const outcome = await reply.then<PagingState, PagingState>(
      (result) => (result?.hasNextPage ? 'has more' : 'complete'),
      () => `${page} failed`,
    );
    if (turn === this.turn) this.current.set(outcome);
  }
}
