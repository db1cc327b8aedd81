import { Throttle } from '#util';

const DEAF_MS = 500;

/** The first click or Enter starts the action, and those of an impatient hand are dropped. */
export function oneAttempt(action: () => Promise<void>): () => Promise<void> | undefined {
  return Throttle.fn(action, DEAF_MS, { trailing: false });
}
