import type { UserRecord } from '#core';
import { Dates, Time } from '#util';

export type RatingOutcome = 'positive' | 'negative' | 'error';

export interface AppRateState {
  /** Starts since the first one, or since the last postponement. */
  openedCount: number;
  /** A text when it has come back from the storage. */
  snoozeUntil?: Date | string;
  /** The user has answered, and is never asked again. */
  complete: boolean;
  outcome?: RatingOutcome | null;
}

/** Durations are in milliseconds. */
export interface AppRateOptions {
  allowAnonymous: boolean;
  minimumOpens: number;
  /** How old the account must be. */
  initialDelay: number;
  snoozeDelay: number;
  /** The wait between deciding to ask and asking. */
  promptDelay: number;
}

export const DEFAULT_RATE_OPTIONS: AppRateOptions = {
  allowAnonymous: false,
  minimumOpens: 5,
  initialDelay: 5 * Time.DAY,
  snoozeDelay: 3 * Time.DAY,
  promptDelay: 15 * Time.SECOND,
};

export function isRatingDue(
  state: AppRateState,
  user: UserRecord | null,
  { allowAnonymous, initialDelay, minimumOpens }: AppRateOptions,
): boolean {
  const isEstablished = user
    ? !Time.after(Dates.ensureDate(user.created) ?? Time.now(), Time.ago(initialDelay))
    : allowAnonymous;
  const snoozeUntil = Dates.ensureDate(state.snoozeUntil);
  const isSnoozed = !!snoozeUntil && !Time.before(snoozeUntil);
  return isEstablished && !state.complete && state.openedCount >= minimumOpens && !isSnoozed;
}
