import { HttpError } from '../http/http-error';

/** The highest version that is taken from a device, which leaves room for every later save. */
const MAX_CLAIMED_VERSION = 1e12;

export const OUTDATED = 'A newer version has been saved meanwhile.';

/**
 * The version of a record after one more save. Refuses with 409 a draft that is based on an older
 * version than the stored one, since it would undo another save. A draft without one is taken.
 */
export function nextVersion(stored: number | undefined, sent: number | null | undefined): number {
  if (stored !== undefined && (sent ?? Infinity) < stored) {
    throw new HttpError(409, OUTDATED);
  }
  // Above every version seen, or a device that is ahead of a restored backup would stay so.
  return Math.max(stored ?? 0, Math.min(sent ?? 0, MAX_CLAIMED_VERSION)) + 1;
}
