/** A copy of a deck or binder, as far as it tells from which others it was made. */
export interface Copy {
  updated?: string | Date | null;
  /**
   * The marks of the saves that it was made from, and when its earlier versions were saved, in
   * milliseconds. The latest are first.
   */
  lineage?: number[] | null;
}

const MAX_LENGTH = 20;

/** Above any time, so that a mark is never taken for one. */
const FIRST_MARK = 1e14;

/**
 * A number of its own for one save, higher than earlier ones. A device finds it again in the lineage
 * of whatever was made from that save, although the answer got lost.
 */
export function newMark(): number {
  return Math.floor(FIRST_MARK + Date.now() * 2 ** 11 + Math.random() * 2 ** 27);
}

/** The lineage of a copy that is made from the given ones. */
export function lineageOf(...copies: (Copy | undefined)[]): number[] {
  const numbers = new Set(copies.flatMap((copy) => (copy ? numbersOf(copy) : [])));
  const latest = [...numbers].sort((a, b) => b - a);
  const marks = latest.filter((one) => one >= FIRST_MARK);
  // Each kind has room of its own, or the marks would drive out the times.
  return [marks, latest.slice(marks.length)].flatMap((kind) => kind.slice(0, MAX_LENGTH));
}

/** Whether the copy was made from what `sent`, a save of `base`, has put into the back end. */
export function isMadeFromSave(copy: Copy, sent: Copy, base: Copy): boolean {
  const [known, earlier] = [numbersOf(copy), numbersOf(base)];
  // Versions without marks have sent nothing that the base lacks.
  const added = numbersOf(sent).filter((one) => !earlier.includes(one));
  return added.length > 0 && added.every((one) => known.includes(one));
}

/**
 * Whether the copy was made without what `other` holds, although its version is higher. Versions
 * alone don't tell: after a restored backup they are counted anew, and meet those of lost copies.
 */
export function isMadeWithout(other: Copy, copy: Copy): boolean {
  const known = numbersOf(copy);
  const [time] = numbersOf({ updated: other.updated });
  if (time === undefined || known.includes(time)) return false;
  const lineage = known.slice(1);
  const times = lineage.filter((one) => one < FIRST_MARK);
  const isFirstSave = lineage.length > 0 && !times.length;
  // What lies before the lineage has been forgotten, and other back ends keep none.
  return isFirstSave || time > Math.min(...times);
}

/** Whether each of the copies was made without the other. */
export function haveParted(a: Copy, b: Copy): boolean {
  return isMadeWithout(a, b) && isMadeWithout(b, a);
}

function numbersOf({ updated, lineage }: Copy): number[] {
  const numbers = [new Date(updated ?? NaN).getTime(), ...(Array.isArray(lineage) ? lineage : [])];
  return numbers.filter(Number.isSafeInteger);
}
