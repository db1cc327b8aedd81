import { equal, Objects } from '#util';
import { defaultPreferences } from './default-preferences';

/** What a setting is now, and what it was when the account last had it. */
export interface PreferenceChange {
  value?: unknown;
  before?: unknown;
}

/** The changed settings by their dotted paths, such as "location.displayUnit". */
export type PreferenceChanges = Readonly<Record<string, PreferenceChange>>;

interface NamedEntry {
  name: string;
  updated?: string;
  enabled?: boolean;
  /** When the whole list was last switched, which sets `enabled` alone. */
  switched?: string;
}

export function changesBetween(before: object, after: object): PreferenceChanges {
  return Object.fromEntries(listChanges(before, after, defaultPreferences(), []));
}

/** A copy of the preferences with these changes. The rest, and other tags in a list, stay. */
export function withChanges<T extends object>(preferences: T, changes: PreferenceChanges): T {
  const changed = Objects.clone(preferences);
  for (const [path, { value, before }] of Object.entries(changes)) {
    const current = Objects.get(changed, path);
    const isTagList = isNamedList(value) && isNamedList(current);
    Objects.set(changed, path, isTagList ? mergeTags(current, value, before) : value);
  }
  return changed;
}

function listChanges(
  before: unknown,
  after: unknown,
  fallback: unknown,
  path: string[],
): [string, PreferenceChange][] {
  if (equal(before, after)) return [];
  if (!isGroup(after, fallback) || !(before === undefined || isGroup(before, fallback))) {
    return [[path.join('.'), { value: after, before }]];
  }
  return Objects.getCombinedKeys(before, after)
    .filter((key) => path.length || key !== 'updated')
    .flatMap((key) =>
      listChanges(before?.[key], after[key], Objects.get(fallback, key), [...path, key]),
    );
}

/** Ranges, places and currencies are one setting each: a mixture of two would be neither. */
function isGroup(value: unknown, fallback: unknown): value is Record<string, unknown> {
  const isOneSetting = (record: object) => 'lower' in record || 'latitude' in record;
  return Objects.isObject(value) && fallback !== null && !isOneSetting(value);
}

/** The account's tags, with those that were added, changed or removed here. */
function mergeTags(theirs: NamedEntry[], ours: NamedEntry[], before: unknown): NamedEntry[] {
  const byName = (list: NamedEntry[]) => new Map(list.map((entry) => [entry.name, entry]));
  const [others, own, known] = [theirs, ours, isNamedList(before) ? before : []].map(byName);
  const names = new Set([...others!.keys(), ...own!.keys()]);
  return [...names]
    .sort((a, b) => a.localeCompare(b))
    .flatMap((name) => {
      const [other, mine] = [others!.get(name), own!.get(name)];
      if (equal(mine, known!.get(name))) return other ?? [];
      return (mine && other ? joinEntries(mine, other) : mine) ?? [];
    });
}

function isNamedList(value: unknown): value is NamedEntry[] {
  return Array.isArray(value) && value.every((entry) => typeof entry?.name === 'string');
}

function joinEntries(mine: NamedEntry, other: NamedEntry): NamedEntry {
  const isOtherLater = timeOf(other.updated) > timeOf(mine.updated);
  const [later, earlier] = isOtherLater ? [other, mine] : [mine, other];
  const { enabled, switched } = earlier;
  const isSwitchLater = timeOf(switched) > Math.max(timeOf(later.updated), timeOf(later.switched));
  return isSwitchLater ? { ...later, enabled, switched } : later;
}

function timeOf(time: string | undefined): number {
  return time ? new Date(time).getTime() : 0;
}
