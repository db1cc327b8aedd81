import { inject, InjectionToken, Service } from '@angular/core';
import { lastValueFrom, Observable, takeWhile, tap } from 'rxjs';
import { endWhenKept } from '#platform';
import { Arrays, failWhenSilent } from '#util';
import type { SearchOptions } from '../query';
import type { Card } from '../records';
import {
  type CardCacheAnswer,
  type CardCacheRequest,
  CARDS_PER_MESSAGE,
} from './card-cache-messages';
import { CardDatabase } from './card-database';

/** A list asks for each of its rows' cards at once, and a worker takes megabytes. */
const MAX_WORKERS = 4;

/** Some browsers never answer when their storage is in trouble; the back end can then step in. */
const MAX_SILENT_SECONDS = 20;

export type CardCacheWorker = Pick<
  Worker,
  'onerror' | 'onmessage' | 'onmessageerror' | 'postMessage' | 'terminate'
>;

export const START_CARD_CACHE_WORKER = new InjectionToken<() => CardCacheWorker>(
  'START_CARD_CACHE_WORKER',
  {
    factory: () => () =>
      new Worker(new URL('./card-cache.worker', import.meta.url), { type: 'module' }),
  },
);

/** Reads and writes the card database, each call in a worker of its own. */
@Service()
export class CardCacheQuery {
  private readonly database = inject(CardDatabase);
  private readonly startWorker = inject(START_CARD_CACHE_WORKER);
  private readonly waiting: (() => void)[] = [];
  private running = 0;

  ready(): Promise<void> {
    return this.database.ready();
  }

  /** The cards whose `property` is one of the ids, and whose fields equal all of `options`. */
  async findById(
    ids: readonly string[],
    property = 'id',
    options?: SearchOptions,
  ): Promise<Card[]> {
    return (await this.call([{ operation: 'findById', ids, property, options }])).cards;
  }

  async findOneById(id: string, property = 'id'): Promise<Card | undefined> {
    return (await this.call([{ operation: 'findOneById', id, property }])).cards[0];
  }

  async findOneBySetcodeCollectorNumber(
    set_code: string,
    collector_number: string,
  ): Promise<Card | undefined> {
    return (await this.call([{ operation: 'findOneBySCN', set_code, collector_number }])).cards[0];
  }

  /** The names of all cards on the device, each once. */
  async findNames(): Promise<Pick<Card, 'oracle_id' | 'name'>[]> {
    const { cards } = await this.call([{ operation: 'findNames' }]);
    return cards.map(({ oracle_id, name }) => ({ oracle_id, name }));
  }

  /** Gives the number of cards written. */
  async put(cards: readonly Card[]): Promise<number> {
    const batches = Arrays.chunk(cards, CARDS_PER_MESSAGE);
    return (await this.call(batches.map((batch) => ({ operation: 'put', cards: batch })))).written;
  }

  private async call(requests: CardCacheRequest[]): Promise<{ cards: Card[]; written: number }> {
    const result = { cards: [] as Card[], written: 0 };
    const collect = (answer: CardCacheAnswer) => {
      if (answer.type === 'failure') throw new Error(answer.message);
      if (answer.type === 'part') result.cards.push(...answer.cards);
      else result.written += answer.written;
    };

    await this.takeTurn();
    let worker: CardCacheWorker | undefined;
    const stop = () => worker?.terminate();
    const forget = endWhenKept(stop);
    try {
      worker = this.startWorker();
      // Sends the chunks one after another; sending all at once would clone every card in one task.
      for (const request of requests) await lastValueFrom(ask(worker, request).pipe(tap(collect)));
      return result;
    } finally {
      forget();
      stop();
      this.passTurn();
    }
  }

  private async takeTurn(): Promise<void> {
    if (this.running < MAX_WORKERS) this.running++;
    else await new Promise<void>((resolve) => this.waiting.push(resolve));
  }

  private passTurn(): void {
    const next = this.waiting.shift();
    if (next) next();
    else this.running--;
  }
}

function ask(worker: CardCacheWorker, request: CardCacheRequest): Observable<CardCacheAnswer> {
  return new Observable<CardCacheAnswer>((answers) => {
    worker.onmessage = ({ data }: MessageEvent<CardCacheAnswer>) => answers.next(data);
    worker.onerror = worker.onmessageerror = (event: Event) => {
      event.preventDefault();
      answers.error(new Error((event as ErrorEvent).message || 'The card database worker failed.'));
    };
    worker.postMessage(request);
  }).pipe(
    failWhenSilent(MAX_SILENT_SECONDS),
    takeWhile((answer) => answer.type === 'part', true),
  );
}
