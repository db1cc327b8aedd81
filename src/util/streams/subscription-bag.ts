import type { Observable, Unsubscribable } from 'rxjs';

type Entry = Unsubscribable | null | undefined;

/** Subscriptions that end together. Unlike a `Subscription`, the bag can be filled again. */
export class SubscriptionBag {
  private entries: Entry[] = [];

  set sink(subscription: Entry) {
    this.add(subscription);
  }

  add(...subscriptions: Entry[]): this {
    this.entries.push(...subscriptions);
    return this;
  }

  /** Runs streams for their side effects. */
  manage(...streams: (Observable<unknown> | null | undefined)[]): this {
    return this.add(...streams.map((stream) => stream?.subscribe()));
  }

  unsubscribe(): void {
    for (const entry of this.entries) entry?.unsubscribe();
    this.entries = [];
  }
}
