// A populated list lacks the entries whose card was not found, and a search hit lacks them all.
// Both look like the real thing, and whoever stored one in its place would lose cards.

const WHOLES = new WeakMap<object, object>();

/** Marks a zone or an index as one that may lack some of the entries of `whole`. */
export function forDisplay<Shown extends object>(shown: Shown, whole: object): Shown {
  WHOLES.set(shown, wholeOf(whole));
  return shown;
}

export function isForDisplay(entries: object): boolean {
  return WHOLES.has(entries);
}

/** The entries that a copy for display was made from; any others as they are. */
export function wholeOf<Entries extends object | undefined>(entries: Entries): Entries {
  return (entries && (WHOLES.get(entries) as Entries)) ?? entries;
}
