/*
 * Decides which items a list of tag preferences lets through, and describes that list in words.
 * The functions keep no state and format the names they compare, so 'Modern' and 'modern' are one
 * tag. A missing list counts as one with nothing enabled.
 */
import type { Nil } from '#util';
import type { TagPref } from '../stored-lists';
import {
  ARCHIVED,
  formatTagName,
  INVENTORY,
  isMetaTag,
  MODE_REQUIRE_ALL,
  NARROWING_TAGS,
  NOT_TAGGED,
} from './tag-names';

type Prefs = readonly TagPref[] | Nil;

export function findTag(prefs: Prefs, name: string | Nil): TagPref | undefined {
  const wanted = formatTagName(name);
  return prefs?.find((pref) => formatTagName(pref?.name) === wanted);
}

export function isTagEnabled(prefs: Prefs, name: string | Nil): boolean {
  return !!findTag(prefs, name)?.enabled;
}

export function areAnyEnabled(prefs: Prefs, { includeArchive = false } = {}): boolean {
  return enabledNames(prefs).some((name) => includeArchive || name !== ARCHIVED);
}

/** Whether an item that carries these tags is shown. */
export function passesFilter(
  carried: readonly string[],
  prefs: Prefs,
  isReadOnly: (name: string) => boolean,
): boolean {
  const enabled = enabledNames(prefs);
  const isOn = (name: string) => enabled.includes(name);
  const carries = (name: string) => carried.includes(name);

  if (isOn(INVENTORY) && !carries(INVENTORY)) return false;
  // Works both ways: an archived item is hidden until the tag is on, and with the tag on the
  // others are hidden.
  if (isOn(ARCHIVED) !== carries(ARCHIVED)) return false;
  if (!carried.length) return isOn(NOT_TAGGED);
  // Archived has been matched above. Counted here, it would let every archived item through,
  // whatever else is selected.
  if (!isOn(MODE_REQUIRE_ALL)) return enabled.some((name) => name !== ARCHIVED && carries(name));

  // An item has only one format, so of those any will do.
  const selected = enabled.filter((name) => !isMetaTag(name));
  const formats = selected.filter(isReadOnly);
  // With burn, cheap, modern and pauper selected, a modern deck needs both burn and cheap, and
  // modern answers for the two formats. The check on the length is needed because `every` holds
  // for an empty selection.
  return (
    selected.length > 0 &&
    selected.every((name) => formats.includes(name) || carries(name)) &&
    (!formats.length || formats.some(carries))
  );
}

/** Whether the filter may be hiding something. */
export function getFiltersActive(prefs: Prefs): boolean {
  // A built-in tag that is off hides nothing by this count, and neither does an ordinary tag that
  // is on.
  return !!prefs?.some(({ name, enabled }) =>
    enabled ? NARROWING_TAGS.includes(formatTagName(name)) : !isMetaTag(name),
  );
}

/** The filter in one sentence, which names the selected or the other tags, whichever are fewer. */
export function getFilterDescription(prefs: Prefs): string | undefined {
  if (!prefs?.length) return undefined;
  const opening = `Showing ${isTagEnabled(prefs, ARCHIVED) ? 'archived' : 'active'} decks`;
  const requiresAll = isTagEnabled(prefs, MODE_REQUIRE_ALL);
  const namesWhere = (enabled: boolean) =>
    prefs
      .filter((pref) => !!pref.enabled === enabled)
      .map(({ name }) => formatTagName(name))
      .filter((name) => name !== ARCHIVED && name !== MODE_REQUIRE_ALL);
  const [selected, leftOut] = [namesWhere(true), namesWhere(false)];

  if (!leftOut.length) return `${opening}.`;
  if (!selected.length) return `${opening}. No tags or formats selected.`;
  // A tie goes to the selected tags.
  if (leftOut.length >= selected.length) {
    return `${opening} matching ${requiresAll ? 'ALL' : 'any'} of '${selected.join(', ')}'.`;
  }
  return `${opening}  ${requiresAll ? 'matching ALL selected tags' : `except ${leftOut.join(', ')}`}.`;
}

function enabledNames(prefs: Prefs): string[] {
  return (prefs ?? []).filter((pref) => pref?.enabled).map(({ name }) => formatTagName(name));
}
