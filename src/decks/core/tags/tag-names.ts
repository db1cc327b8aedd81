import type { Nil } from '#util';

/**
 * The archive tag. When it is on the filter shows only archived items; when off, only the others.
 */
export const ARCHIVED = 'archived';
export const INVENTORY = 'inventory only';
export const NOT_TAGGED = 'not tagged';
export const MODE_REQUIRE_ALL = 'require all selected';

export const META_TAGS: readonly string[] = [ARCHIVED, INVENTORY, MODE_REQUIRE_ALL, NOT_TAGGED];
export const BINARY_TAGS: readonly string[] = [ARCHIVED, INVENTORY];
export const MODE_TAGS: readonly string[] = [MODE_REQUIRE_ALL, NOT_TAGGED];

/** The tags that narrow the list when they are on. Every other tag widens it. */
export const NARROWING_TAGS: readonly string[] = [ARCHIVED, INVENTORY, MODE_REQUIRE_ALL];

export function formatTagName(name: string | Nil): string {
  return name?.trim().toLowerCase() ?? '';
}

/**
 * Cleans tag names: drops blank names and repeats. Passes over what is no list, which a deck from
 * elsewhere may hold.
 */
export function formatTagNames(names: readonly (string | Nil)[] | Nil): string[] {
  return [...new Set(Array.isArray(names) ? names.map(formatTagName) : [])].filter(Boolean);
}

export function isMetaTag(name: string | Nil): boolean {
  return META_TAGS.includes(formatTagName(name));
}
