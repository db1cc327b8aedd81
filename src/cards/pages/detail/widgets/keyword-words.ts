import { CARD_SYMBOL_PATTERN } from '#cards/components';
import { getKeywordDefinition, isRuleLink, type RulesGlossary } from '#cards/core';
import type { Nil } from '#util';

export interface KeywordWord {
  /** The word as it is written in the rules text. */
  word: string;
  keyword: string;
  definition: readonly string[];
}

export interface PlainWord {
  word: string;
  /** Whether it holds a symbol code in braces. */
  symbol: boolean;
}

export type TextWord = KeywordWord | PlainWord;

export interface KeywordOptions {
  /** Texts inside which nothing is linked, such as the card's own name. */
  exclude?: readonly (string | Nil)[];
  /** Also links the terms whose definition only points to other entries. */
  links?: boolean;
}

interface TermMatch {
  start: number;
  end: number;
}

const RULE_REFERENCE = /\b\d{3,}(?:\.[a-z\d]+)?\b/gi;

const patterns = new Map<string, RegExp>();

/** Cuts a text into the terms of the glossary, each at its first place, and what lies between. */
export function toKeywordWords(
  text: string,
  glossary: RulesGlossary | Nil,
  { exclude = [], links = false }: KeywordOptions = {},
): TextWord[] {
  if (!text || !glossary) return [{ word: text, symbol: true }];
  const lowered = text.toLowerCase();
  const matches = Object.keys(glossary)
    // Of some seven hundred terms, only the few that occur at all are worth a pattern.
    .filter((term) => lowered.includes(term.toLowerCase()))
    .flatMap((term) => findTerm(text, term) ?? [])
    .sort((a, b) => b.start - a.start);

  const words: TextWord[] = [];
  let head = text;
  for (const [index, match] of matches.entries()) {
    if (isExcluded(match, head, exclude) || isOverlapTerm(matches, index)) continue;
    const word = text.slice(match.start, match.end);
    const definition = /^\d\d/.test(word) ? null : getKeywordDefinition(glossary, word);
    const isLinked = definition?.some((line) => links || !isRuleLink(line));
    words.unshift(
      definition && isLinked ? { word, keyword: word, definition } : plain(word),
      plain(head.slice(match.end)),
    );
    head = head.slice(0, match.start);
  }
  return [plain(head), ...words];
}

/** The numbers of the rules that a definition refers to. */
export function getRuleReferences({ definition }: KeywordWord): string[] {
  return [...new Set(definition.flatMap((line) => line.match(RULE_REFERENCE) ?? []))].sort();
}

function findTerm(text: string, term: string): TermMatch | null {
  let pattern = patterns.get(term);
  if (!pattern) {
    const literal = term.replace(/[\\^$.*+?()[\]{}|]/g, '\\$&');
    patterns.set(term, (pattern = new RegExp(`(?!\\{)\\b${literal}\\b(?!\\})`, 'i')));
  }
  const found = pattern.exec(text);
  return found && { start: found.index, end: found.index + found[0].length };
}

/** The matches run from the end of the text to its start: those further on begin earlier. */
function isOverlapTerm(matches: readonly TermMatch[], index: number): boolean {
  const { start } = matches[index]!;
  return matches.slice(index + 1).some(({ end }) => end > start);
}

function isExcluded(match: TermMatch, head: string, exclude: readonly (string | Nil)[]): boolean {
  return exclude.some((text) => {
    const from = text ? head.lastIndexOf(text) : -1;
    if (!text || from < 0) return false;
    return [match.start, match.end].some((edge) => edge > from && edge < from + text.length);
  });
}

function plain(word: string): PlainWord {
  return { word, symbol: word.search(CARD_SYMBOL_PATTERN) >= 0 };
}
