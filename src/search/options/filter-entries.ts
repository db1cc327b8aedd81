// What each action on a widget makes of its filter's entry. Null removes the filter.

import type { FilterCombinator, SearchFilter, SetFilterValue, SliderValue } from '#cards/core';
import { MOD_NEGATE, type Nil } from '#util';

type Group = SearchFilter['group'];
type Current = SearchFilter | Nil;

/** The values of a list entry. */
export function valuesOf<T extends string | SetFilterValue = string>(entry: Current): readonly T[] {
  return Array.isArray(entry?.value) ? entry.value : [];
}

/** An entry without values goes, and its combinator with it. */
export function withValues(
  group: Group,
  value: string | readonly string[] | readonly SetFilterValue[] | Nil,
  current?: Current,
): SearchFilter | null {
  if (!value?.length) return null;
  return { group, type: 'list', combinator: current?.combinator ?? 'any', value };
}

export function withoutValue(group: Group, value: string, current: Current): SearchFilter | null {
  const rest = valuesOf(current).filter((other) => other !== value);
  return withValues(group, rest, current);
}

export function withSets(
  group: Group,
  sets: readonly SetFilterValue[],
  current: Current,
): SearchFilter | null {
  const values = sets.map(({ name, type, code }) => ({ name, type, code }));
  return withValues(group, values, current);
}

export function withCombinator(
  group: Group,
  combinator: FilterCombinator | null,
  current: Current,
): SearchFilter {
  return { group, type: current?.type, combinator, value: current?.value };
}

export function withBoolean(group: Group, value: boolean, current: Current): SearchFilter {
  return { group, type: 'boolean', combinator: current?.combinator, value };
}

/** The full range asks for nothing. */
export function withRange(group: Group, value: SliderValue): SearchFilter | null {
  const isFull = value.lower === value.min && value.upper === value.max;
  return isFull ? null : { group, type: 'slider', combinator: null, value };
}

export function withText(
  group: Group,
  text: string,
  current: Current,
  combinatorDefault: FilterCombinator = 'all',
): SearchFilter {
  const value = [...new Set([...valuesOf(current), text])];
  return { group, type: 'list', combinator: current?.combinator ?? combinatorDefault, value };
}

/** Excludes a text or includes it again, in its place. The combinator is dropped. */
export function withTextToggled(group: Group, text: string, current: Current): SearchFilter {
  const toggled = negate(text, !isNegated(text));
  const value = [...new Set(valuesOf(current).map((one) => (one === text ? toggled : one)))];
  return { group, type: 'list', combinator: null, value };
}

export function isNegated(text: string): boolean {
  return text.startsWith(MOD_NEGATE);
}

export function negate(text: string, on: boolean): string {
  if (on === isNegated(text)) return text;
  return on ? MOD_NEGATE + text : text.slice(1);
}

/** The sign of exclusion alone is no text yet. */
export function isBlankText(text: string): boolean {
  return !negate(text, false).trim();
}

export function isValidText(text: string, validator?: (text: string) => boolean): boolean {
  return !isBlankText(text) && (validator?.(text) ?? true);
}

/** A number such as "12a", with or without a comparison before it. */
export function collectorNumberValidator(text: string): boolean {
  return /^[<>]?=?[^<>=]+$/.test(text);
}
