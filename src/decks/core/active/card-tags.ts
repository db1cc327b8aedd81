import { RESERVED_TAG } from '#cards/core/pure';
import { createDictionary, type Nil } from '#util';
import type { DeckCard } from '../records';
import { formatTagNames } from '../tags/tag-names';

/** The entries by each tag that they carry. The untagged ones are under the reserved tag. */
export function groupByCardTag<Entry extends DeckCard>(
  entries: readonly Entry[],
): Record<string, Entry[]> {
  const groups = createDictionary<Entry[]>();
  if (entries.length) groups[RESERVED_TAG] = [];
  for (const entry of entries) {
    const tags = entry.details?.tags?.length ? formatTagNames(entry.details.tags) : [];
    for (const tag of tags.length ? tags : [RESERVED_TAG]) (groups[tag] ??= []).push(entry);
  }
  return groups;
}

/** Orders the tags: first those in the user's order, then the others unchanged. */
export function orderCardTags(tags: readonly string[], order: readonly string[] | Nil): string[] {
  return [...new Set([...formatTagNames(order).filter((tag) => tags.includes(tag)), ...tags])];
}
