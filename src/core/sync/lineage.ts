/** A copy of a deck or binder, as far as it tells from which others it was made. */
export interface Copy {
  updated?: string | Date | null;
  /** When its earlier versions were saved, in milliseconds, latest first. */
  lineage?: number[] | null;
}

const MAX_LENGTH = 20;

/** The lineage of a copy that is made from the given ones. */
export function lineageOf(...copies: (Copy | undefined)[]): number[] {
  const times = new Set(copies.flatMap((copy) => (copy ? timesOf(copy) : [])));
  return [...times].sort((a, b) => b - a).slice(0, MAX_LENGTH);
}

/**
 * Whether the copy was made without what `other` holds, although its version is higher. Versions
 * alone don't tell: after a restored backup they are counted anew, and meet those of lost copies.
 */
export function isMadeWithout(other: Copy, copy: Copy): boolean {
  const known = timesOf(copy);
  const [time] = timesOf({ updated: other.updated });
  // What lies before the lineage has been forgotten, and other back ends keep none.
  return time !== undefined && !known.includes(time) && time > Math.min(...known.slice(1));
}

/** Whether each of the copies was made without the other. */
export function haveParted(a: Copy, b: Copy): boolean {
  return isMadeWithout(a, b) && isMadeWithout(b, a);
}

function timesOf({ updated, lineage }: Copy): number[] {
  const times = [new Date(updated ?? NaN).getTime(), ...(Array.isArray(lineage) ? lineage : [])];
  return times.filter(Number.isSafeInteger);
}
