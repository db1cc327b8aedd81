import { equal, Objects } from '#util';
import { defaultPreferences } from './default-preferences';
import type { Preferences } from './preferences';

export type UnstampedPreferences = Omit<Preferences, 'updated'> & { updated?: string };

/** Whether the incoming copy is stamped, newer and different. No current copy is always older. */
export function isUpdateRequired(
  current: UnstampedPreferences | null | undefined,
  incoming: UnstampedPreferences | null | undefined,
): boolean {
  return isLater(incoming, current) && !(current && holdSameSettings(current, incoming));
}

export function isLater<Copy extends UnstampedPreferences>(
  one: Copy | null | undefined,
  other: UnstampedPreferences | null | undefined,
): one is Copy {
  return timeOf(one) > timeOf(other);
}

export function holdSameSettings(one: UnstampedPreferences, other: UnstampedPreferences): boolean {
  return equal({ ...one, updated: '' }, { ...other, updated: '' });
}

/** An account's copy may predate some of the settings, and readers count on all being there. */
export function withDefaults(preferences: Preferences): Preferences {
  return fillIn(preferences, defaultPreferences()) as Preferences;
}

function fillIn(value: unknown, fallback: unknown): unknown {
  if (!Objects.isObject(fallback)) return value === undefined ? fallback : value;
  if (!Objects.isObject(value)) return fallback;
  const filled = Object.keys(fallback).map((key) => [key, fillIn(value[key], fallback[key])]);
  return { ...value, ...Object.fromEntries(filled) };
}

function timeOf(preferences: UnstampedPreferences | null | undefined): number {
  const time = Date.parse(preferences?.updated ?? '');
  return Number.isNaN(time) ? -Infinity : time;
}
