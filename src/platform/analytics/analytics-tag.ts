import { InjectionToken } from '@angular/core';

/** The web analytics tag, which reads its commands from a list on the page. */
export interface AnalyticsTag {
  command(name: 'js' | 'config' | 'set' | 'event', ...values: unknown[]): void;
  /** Makes the tag forget what earlier commands told it. */
  reset(): void;
}

function push(entry: unknown): void {
  ((globalThis as { dataLayer?: unknown[] }).dataLayer ??= []).push(entry);
}

export const ANALYTICS_TAG = new InjectionToken<AnalyticsTag>('ANALYTICS_TAG', {
  factory: () => ({
    command() {
      // eslint-disable-next-line prefer-rest-params -- the tag ignores commands that are arrays
      push(arguments);
    },
    reset: () =>
      push(function (this: { reset(): void }) {
        this.reset();
      }),
  }),
});
