/*
 * Searches card names either in a worker or on the page's own thread. For the worker, terms,
 * settings and names are joined into requests, and each reply is turned back into full hits with
 * the population that its request was meant for. In both ways a failure is reported to the error
 * handler and ends the stream with an empty list.
 */
import { ErrorHandler, inject, InjectionToken, Service } from '@angular/core';
import {
  catchError,
  combineLatest,
  distinctUntilChanged,
  identity,
  map,
  Observable,
  of,
  type OperatorFunction,
  switchMap,
  tap,
  throttleTime,
} from 'rxjs';
import { distinctListBy, equal, type Nil, shareDistinct } from '#util';
import type { QuickSearchValue } from '../search';
import { matchNames, toHit } from './match-names';
import type {
  QuickSearchOptions,
  QuickSearchReply,
  QuickSearchRequest,
  QuickSearchResult,
} from './quick-search-messages';

export interface QuickSearchConfig {
  /** The least time between two requests, in milliseconds. The last of a burst is never lost. */
  throttle?: number;
}

export type QuickSearchThread = Pick<Worker, 'onerror' | 'onmessage' | 'postMessage' | 'terminate'>;

export const START_QUICK_SEARCH_WORKER = new InjectionToken<() => QuickSearchThread>(
  'START_QUICK_SEARCH_WORKER',
  {
    // Gives a function that starts a worker, not a worker, so that each subscription can have its
    // own.
    factory: () => () =>
      new Worker(new URL('./quick-search.worker', import.meta.url), { type: 'module' }),
  },
);

/** The page's side of the quick search. `names` is searched when the options bring no population. */
@Service()
export class QuickSearch {
  private readonly startWorker = inject(START_QUICK_SEARCH_WORKER);
  private readonly errors = inject(ErrorHandler);

  inWorker<Value extends QuickSearchValue>(
    terms: Observable<string | Nil>,
    options: Observable<QuickSearchOptions<Value>>,
    names: Observable<readonly Value[]>,
    { throttle }: QuickSearchConfig = {},
  ): Observable<QuickSearchResult<Value>[]> {
    const options$ = options.pipe(shareDistinct());
    // A population in the options takes the place of `names`; when it is taken away, `names` is
    // subscribed to again.
    const population$ = options$.pipe(
      map(({ population }) => population),
      distinctUntilChanged(),
      switchMap((population) => (population ? of(population) : names)),
      distinctListBy<readonly Value[]>('oracle_id'),
    );
    // The population is blanked so that new names alone do not count as new settings. The null
    // also tells the worker to keep the list it has.
    const settings$ = options$.pipe(
      map((all) => ({ ...all, population: null })),
      distinctUntilChanged<QuickSearchOptions>(equal),
    );

    // Each subscription starts one worker and ends it on unsubscribing or on an error. The end of
    // the inputs is not passed on, as replies may still be due.
    return new Observable<QuickSearchResult<Value>[]>((answers) => {
      const worker = this.startWorker();
      answers.add(() => worker.terminate());
      /** The population of each request that is still to be answered. */
      const asked: (readonly Value[])[] = [];
      // Replies carry no id, so this relies on the worker answering each request once and in
      // order. The newest population would be the wrong one here, since it may have changed after
      // the request was sent.
      worker.onmessage = ({ data }: MessageEvent<QuickSearchReply>) =>
        answers.next(hitsOf(data, asked.shift() ?? []));
      worker.onerror = (event) => {
        // Keeps the browser from reporting the error as well, since `orNothing` does so.
        event.preventDefault();
        answers.error(new Error(event.message || 'The quick search worker failed.'));
      };

      let sent: readonly QuickSearchValue[] | undefined;
      // Joined side by side, so that a term typed before the names have come is not lost.
      return combineLatest([terms, settings$, population$])
        .pipe(
          throttle ? throttleTime(throttle, undefined, { trailing: true }) : identity,
          tap(([term, settings, population]) => {
            // Posting a message copies its data, so a long list is sent only when it is another
            // object than the last. Requests for lists A, A and B carry A, null and B. The
            // comparison comes after the throttle, so a list that was held back is not taken for
            // one that the worker has.
            const opts = population === sent ? settings : { ...settings, population };
            sent = population;
            asked.push(population);
            worker.postMessage({ term, opts } satisfies QuickSearchRequest);
          }),
        )
        .subscribe({ error: (error: unknown) => answers.error(error) });
    }).pipe(this.orNothing());
  }

  /** Punctuation in the term counts as a blank here. */
  inPage<Value extends QuickSearchValue>(
    term: string | Nil,
    options: QuickSearchOptions<Value>,
    names: Observable<readonly Value[]>,
  ): Observable<QuickSearchResult<Value>[]> {
    // Word characters and hyphens stay: "bolt, bend!" becomes "bolt", two blanks, "bend" and a
    // blank. An absent term stays undefined.
    const words = term?.replace(/[^\w-]/g, ' ');
    return (options.population ? of(options.population) : names).pipe(
      map((population) => matchNames(words, { ...options, population })),
      this.orNothing(),
    );
  }

  private orNothing<Hit>(): OperatorFunction<Hit[], Hit[]> {
    // The source is not subscribed to again after a failure; a new search needs a new
    // subscription.
    return catchError((error: unknown) => {
      this.errors.handleError(error);
      return of([]);
    });
  }
}

function hitsOf<Value extends QuickSearchValue>(
  { places, indexes, matches }: QuickSearchReply,
  population: readonly Value[],
): QuickSearchResult<Value>[] {
  // `Array.from` makes a plain array, whereas `map` on a `Uint32Array` would turn the hits into
  // numbers. `place` points into the population and `hit` into the reply's parallel lists.
  return Array.from(places, (place, hit) =>
    toHit(population[place]!, indexes[hit]!, matches?.[hit] ?? []),
  );
}
