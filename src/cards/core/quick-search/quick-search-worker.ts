import { defer, map, type Observable } from 'rxjs';
import { matchNames } from './match-names';
import type {
  QuickSearchOptions,
  QuickSearchRequest,
  QuickSearchResult,
} from './quick-search-messages';

/** The program inside the worker. */
export class QuickSearchWorker {
  /** The worker's body: answers each request once, in the order of arrival. */
  work(requests: Observable<QuickSearchRequest>): Observable<QuickSearchResult[]> {
    return defer(() => {
      let population: QuickSearchOptions['population'];
      return requests.pipe(
        map(({ term, opts }) => {
          population = opts.population ?? population;
          return matchNames(term, { ...opts, population });
        }),
      );
    });
  }
}
