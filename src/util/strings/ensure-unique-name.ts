import { type Edited, editText, type MaybeText } from './maybe-text';

/** The name itself if it is free, else "name (1)", "name (2)" and so on, in `limit` tries. */
export function ensureUniqueName<T extends MaybeText>(
  name: T,
  existing: readonly MaybeText[] | null | undefined,
  limit = 1000,
): Edited<T> {
  return editText(name, (wanted) => {
    const suffix = /\(\s*(\d+)\s*\)\s*$/.exec(wanted);
    const base = suffix ? wanted.slice(0, suffix.index).trimEnd() : wanted;
    try {
      const taken = new Set(existing?.map((other) => other?.trim()));
      // A counter can be any run of digits, a time stamp too, and must not be rounded.
      let counter = BigInt(suffix?.[1] ?? 0);
      for (let tries = 0; tries < limit; tries++, counter++) {
        const candidate = counter ? `${base} (${counter})` : base;
        if (!taken.has(candidate.trim())) return candidate;
      }
    } catch (error) {
      console.error('Failed to generate new unique name for deck', error);
    }
    return base;
  });
}
