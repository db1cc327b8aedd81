/*
 * Answers search requests with replies that name each hit by its place in the population instead
 * of by its value. The newest population is kept between requests, so a request may leave it out.
 */
import { defer, map, type Observable } from 'rxjs';
import { matchNames } from './match-names';
import type { QuickSearchValue } from '../search/card-replies';
import type { QuickSearchReply, QuickSearchRequest } from './quick-search-messages';

/** The program inside the worker. */
export class QuickSearchWorker {
  /** The worker's body: answers each request once, in the order of arrival. */
  work(requests: Observable<QuickSearchRequest>): Observable<QuickSearchReply> {
    // Gives each subscription a population of its own.
    return defer(() => {
      let population: (QuickSearchValue & { place: number })[] | undefined;
      return requests.pipe(
        map(({ term, opts }) => {
          // Null or absent keeps the previous list. The place is noted here because the hits may
          // be fewer than the names and in another order.
          population = opts.population?.map((value, place) => ({ ...value, place })) ?? population;
          const hits = matchNames(term, { ...opts, population });
          return {
            places: Uint32Array.from(hits, ({ place }) => place),
            indexes: Uint32Array.from(hits, ({ index }) => index),
            matches: opts.excerpt === false ? undefined : hits.map(({ matches }) => matches),
          };
        }),
      );
    });
  }
}
