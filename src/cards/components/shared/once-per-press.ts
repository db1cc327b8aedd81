import { Throttle } from '#util';

const PRESS_PAUSE_MS = 500;

/** A long touch is reported as a press and as a context menu, and must count once. */
export function oncePerPress<Args extends unknown[]>(
  act: (...args: Args) => unknown,
): (...args: Args) => void {
  return Throttle.fn(act, PRESS_PAUSE_MS, { trailing: false });
}
