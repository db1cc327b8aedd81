import type { Provider } from '@angular/core';
import { concatMap, Subject } from 'rxjs';
import {
  type QuickSearchRequest,
  type QuickSearchThread,
  QuickSearchWorker,
  START_QUICK_SEARCH_WORKER,
} from '../quick-search';

/** The worker's real program on the test's own thread. It answers once promises have run. */
export class TestQuickSearchThread implements QuickSearchThread {
  readonly requests: QuickSearchRequest[] = [];
  onmessage: ((event: MessageEvent) => void) | null = null;
  onerror: ((event: ErrorEvent) => void) | null = null;

  private readonly inbox = new Subject<QuickSearchRequest>();
  private readonly running = new QuickSearchWorker()
    .work(this.inbox)
    .pipe(concatMap(async (hits) => hits))
    .subscribe((data) => this.onmessage?.(new MessageEvent('message', { data })));

  get terminated(): boolean {
    return this.running.closed;
  }

  postMessage(request: QuickSearchRequest): void {
    this.requests.push(request);
    this.inbox.next(structuredClone(request));
  }

  terminate(): void {
    this.running.unsubscribe();
  }
}

/** Stands in for the workers that tests can't start. Each one started is added to `threads`. */
export function provideTestQuickSearch(threads: TestQuickSearchThread[] = []): Provider {
  const start = () => {
    const thread = new TestQuickSearchThread();
    threads.push(thread);
    return thread;
  };
  return { provide: START_QUICK_SEARCH_WORKER, useValue: start };
}
