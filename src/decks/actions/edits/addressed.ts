/** A stored entry as `DecksService` wants it. One of an earlier version goes by its printing id. */
export function addressed<Entry extends { id: string; refId?: string }>(entry: Entry): Entry {
  return entry.refId ? entry : { ...entry, refId: entry.id };
}
