import { filter, fromEvent, map, type Observable, Subscription } from 'rxjs';
import type { TabChannel } from './tab-channel';

/** Every open tab holds this lock, shared. The browser takes it from a tab that crashes. */
const TAB_LOCK = 'quivane-tab';

/**
 * A broadcast channel that leaves out the messages which nobody would hear. The browser copies a
 * message even then, on the page's thread, and for a large binder that is a long task after every
 * edit. A tab that opens later reads from the disk what it has missed.
 *
 * Counting the tabs takes a moment, for which messages wait. They wait only in a visible page that
 * was alone at the last count; in any doubt they are posted.
 */
export class BrowserTabChannel implements TabChannel {
  readonly messages$: Observable<unknown>;

  private readonly waiting: unknown[] = [];
  private readonly subscription = new Subscription(() => this.lock?.abort());
  /** Aborting it gives the lock back. */
  private lock?: AbortController;
  private wasAlone = false;

  /** @param locks absent on a page without HTTPS */
  constructor(
    private readonly channel: BroadcastChannel,
    private readonly locks: LockManager | undefined,
  ) {
    this.messages$ = fromEvent<MessageEvent<unknown>>(channel, 'message').pipe(
      map(({ data }) => data),
      filter((data) => data !== null),
    );
    const on = (target: EventTarget, type: string, handle: () => void) =>
      this.subscription.add(fromEvent(target, type).subscribe(handle));
    // A page that is hidden may never run again.
    on(document, 'visibilitychange', () => this.postWaiting());
    on(window, 'pagehide', () => this.leave());
    on(window, 'pageshow', () => this.join());
    this.join();
  }

  post(message: unknown): void {
    if (this.wasAlone && !document.hidden) this.waiting.push(message);
    else this.channel.postMessage(message);
    void this.countTabs();
  }

  close(): void {
    this.leave();
    this.subscription.unsubscribe();
    this.channel.close();
  }

  private join(): void {
    if (this.lock || !this.locks) return;
    const { signal } = (this.lock = new AbortController());
    const released = new Promise((resolve) => signal.addEventListener('abort', resolve));
    const hold = () => {
      void this.countTabs();
      return released;
    };
    this.locks.request(TAB_LOCK, { mode: 'shared' }, hold).catch(() => this.leave());
  }

  /** A page that holds a lock could not be kept for the back button. */
  private leave(): void {
    this.postWaiting();
    this.lock?.abort();
    this.lock = undefined;
  }

  private async countTabs(): Promise<void> {
    // The count speaks only for what was posted before it began.
    const covered = new Set(this.waiting);
    const { held = [], pending = [] } = (await this.locks?.query().catch(() => undefined)) ?? {};
    const tabs = [...held, ...pending].filter(({ name }) => name === TAB_LOCK);
    if (!this.lock || tabs.length !== 1) return this.postWaiting();

    this.wasAlone = true;
    if (!covered.has(this.waiting[0])) return;
    while (covered.has(this.waiting[0])) this.waiting.shift();
    // Any message makes the browser discard the pages, now stale, that it keeps for the back button.
    this.channel.postMessage(null);
  }

  private postWaiting(): void {
    this.wasAlone = false;
    for (const message of this.waiting.splice(0)) this.channel.postMessage(message);
  }
}
