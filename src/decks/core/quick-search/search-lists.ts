import { MOD_GROUPS, MOD_ONLY, type Nil, type RegexExerpt, Sort, Strings } from '#util';
import type { SyncItem } from '#core';
import { updatedTimeOf } from '../stored-lists';

/** Where a term was found. The match that only names fields has no text behind it. */
export type ListMatch = Omit<RegexExerpt, 'suffixFull' | 'suffixTruncated'> & Partial<RegexExerpt>;

/** A card of a deck or binder that the card search found for the same term. */
export interface HeldCard {
  name: string | undefined;
  /** The `location` of its matches. */
  location: string | undefined;
}

export interface ListSearchRules<List, Held extends HeldCard> {
  /** The texts of each field, in the order in which they are searched. */
  fieldsOf(list: List): Record<string, readonly (string | Nil)[]>;
  /** The one card that decides for a list whose fields don't hold the term. */
  findHeld(list: List): Held | undefined;
  limit?: number | Nil;
}

export interface ListHit<List, Held> {
  list: List;
  matches: ListMatch[];
  /** Present where the list was found through a card. */
  held?: Held;
}

/**
 * The quick search of decks and of binders, latest first. A list is found by the words of the term
 * in their order within one text, else through a card, else by all parts of the term in any fields.
 */
export function searchLists<List extends SyncItem, Held extends HeldCard>(
  term: string | Nil,
  lists: readonly List[],
  { fieldsOf, findHeld, limit }: ListSearchRules<List, Held>,
): ListHit<List, Held>[] {
  if (!term?.trim()) return [];
  const ordered = Strings.generateFuzzyRegex(term, MOD_ONLY, MOD_GROUPS);
  const parts = Strings.splitQuoted(term).map((part) => Strings.generateFuzzyRegex(part));

  const search = (list: List): Omit<ListHit<List, Held>, 'list'> => {
    const fields = Object.entries(fieldsOf(list));
    for (const [location, texts] of fields) {
      for (const text of texts) {
        const matches = Strings.getRegexExerpts(ordered, text, { location });
        if (matches.length) return { matches };
      }
    }
    const held = findHeld(list);
    if (!held) return { matches: matchParts(parts, fields) };
    const { name, location } = held;
    return { held, matches: Strings.getRegexExerpts(ordered, name, { location }) };
  };

  const hits: ListHit<List, Held>[] = [];
  for (const list of Sort.desc(lists, updatedTimeOf)) {
    if (hits.length >= (limit ?? Infinity)) break;
    const found = search(list);
    if (found.matches.length) hits.push({ list, ...found });
  }
  return hits;
}

function matchParts(parts: RegExp[], fields: [string, readonly (string | Nil)[]][]): ListMatch[] {
  const joined = fields.map(([name, texts]) => ({ name, text: texts.filter(Boolean).join(' ') }));
  const found = parts.map((part) => joined.filter(({ text }) => part.test(text)));
  if (!found.length || found.some((matching) => !matching.length)) return [];
  return [
    {
      location: 'matched',
      exerpt: [...new Set(found.flat().map(({ name }) => name))].join(', '),
      index: -1,
      length: 0,
      value: '',
      prefix: '',
      prefixFull: '',
      prefixTruncated: false,
      suffix: '',
    },
  ];
}
