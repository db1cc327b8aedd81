import type { Nil } from '#util';
import { KEYWORDS_BY_PATH } from './keywords-by-path';

const PATHS = new Map(
  Object.entries(KEYWORDS_BY_PATH).flatMap(([path, keywords]) =>
    keywords.split(' ').map((keyword) => [keyword, path]),
  ),
);

/** Whether a word in front of a colon names a field, by its keyword or its path. */
export function isSearchProperty(word: string): boolean {
  const name = word.trim().toLowerCase();
  return PATHS.has(name.replace(/[^\w-]/g, '')) || Object.hasOwn(KEYWORDS_BY_PATH, name);
}

/** Puts the field path in place of a keyword, behind any modifiers: "!t" is "!card_faces.type_line". */
export function expandSearchProperty(property: string | Nil): string {
  const text = property?.trim().toLowerCase() ?? '';
  const start = text.search(/\w/);
  const path = PATHS.get(text.slice(start).replace(/[^\w-]/g, ''));
  return path ? text.slice(0, start) + path : text;
}
