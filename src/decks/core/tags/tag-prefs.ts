import { Arrays, createDictionary, type Nil, Time } from '#util';
import { type TagPref, timeOf } from '../stored-lists';
import { findTag } from './tag-filter';
import { ARCHIVED, BINARY_TAGS, formatTagName, MODE_REQUIRE_ALL, NOT_TAGGED } from './tag-names';

export type TagCounts = Record<string, number>;

const [LIGHT, DARK] = ['#F2F2F2', '#333333'];

/** The stored preference, or else what a tag without one reads as. */
export function tagIn(prefs: readonly TagPref[], name: string | Nil): TagPref {
  return (
    findTag(prefs, name) ?? {
      name: formatTagName(name),
      count: 0,
      enabled: false,
      color: LIGHT,
      bgcolor: DARK,
    }
  );
}

export function sortTagPrefs(prefs: readonly (TagPref | Nil)[] | Nil): TagPref[] {
  return Arrays.nonNullValues(prefs).sort((a, b) => (a.name ?? '').localeCompare(b.name ?? ''));
}

/** Stamps a change later than the preference it replaces, or it would lose to that elsewhere. */
export function touchTagTimestamp(pref: TagPref, replaced?: TagPref): TagPref {
  const earlier = [pref, replaced].flatMap((one) => [one?.updated, one?.switched]);
  return { ...pref, updated: Time.stampAfter(...earlier).toISOString() };
}

/** Takes the tags of each item. */
export function countTags(tagLists: readonly (readonly string[])[]): TagCounts {
  const counts = Object.assign(createDictionary<number>(), {
    [ARCHIVED]: 0,
    [NOT_TAGGED]: 0,
    [MODE_REQUIRE_ALL]: -1,
  } as TagCounts);
  for (const tags of tagLists) {
    for (const tag of tags.length ? tags : [NOT_TAGGED]) {
      counts[tag] = Math.max(counts[tag] ?? 0, 0) + 1;
    }
  }
  return counts;
}

/** What each counted tag starts as: selected, so that no item is hidden by having a new tag. */
export function freshTagPrefs(counts: TagCounts, isReadOnly: (name: string) => boolean): TagPref[] {
  return Object.entries(counts).map(([tag, count]) => {
    const name = formatTagName(tag);
    const [color, bgcolor] = isReadOnly(name) ? [DARK, LIGHT] : [LIGHT, DARK];
    return {
      name,
      count: Math.max(count, name === MODE_REQUIRE_ALL ? -1 : 0),
      enabled: count > 0 && !BINARY_TAGS.includes(name),
      color,
      bgcolor,
    };
  });
}

/** The local list, with the colours and flags that were set later elsewhere. */
export function mergeLatest(
  local: readonly TagPref[] | Nil,
  remote: readonly Partial<TagPref>[] | Nil,
  { force = false } = {},
): TagPref[] {
  const others = Arrays.toDictionary(remote, (pref) => formatTagName(pref?.name));
  return (local ?? []).map((own) => {
    const other = others[formatTagName(own.name)];
    if (!other) return own;
    const isLater = timeOf(other.updated) > timeOf(own.updated);
    const merged = { ...own };
    if (isLater || force) {
      merged.color = other.color || own.color;
      merged.bgcolor = other.bgcolor || own.bgcolor;
      merged.updated = isLater ? other.updated : (own.updated ?? new Date().toISOString());
    }
    if (flagTime(other) > flagTime(own) || force) {
      merged.enabled = other.enabled ?? own.enabled;
      if (other.switched) merged.switched = other.switched;
    }
    return merged;
  });
}

/** When the flag was set, be it alone or with the whole list. */
function flagTime({ updated, switched }: Partial<TagPref>): number {
  return Math.max(timeOf(updated), timeOf(switched));
}
