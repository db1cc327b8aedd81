/*
 * Runs inside the worker: it feeds the data of each message to the search and posts every reply
 * back.
 */
import { fromEvent, map } from 'rxjs';
import type { QuickSearchRequest } from './quick-search-messages';
import { QuickSearchWorker } from './quick-search-worker';

const requests$ = fromEvent<MessageEvent<QuickSearchRequest>>(self, 'message').pipe(
  map(({ data }) => data),
);

new QuickSearchWorker().work(requests$).subscribe((hits) => postMessage(hits));
