import { LANGUAGE_NAMES } from '#cards/core/pure';
import { isTreatment } from './card-matches';
import { AMOUNT, MONEY, readCondition, readFinish, readLanguage } from './import-texts';
import { readSection } from './sections';

/** The parts of one line of a text list, as they were written. */
export interface LineMatch {
  /** A zone or a role, such as "SB:" or "Commander". */
  zone?: string;
  quantity?: string;
  name?: string;
  set_code?: string;
  set_name?: string;
  collector_number?: string;
  finish?: string;
  condition?: string;
  language?: string;
  multiverseId?: string;
}

/** What follows is a remark, and the patterns are made for short texts. */
const MAX_LENGTH = 300;

/** "SB: 4x Lightning Bolt", "- [ ] 4 - Lightning Bolt", but not "Vault 13: …", "No. 3 x4" or "2024 Cube" */
const COUNT_FIRST =
  /^((?:[^\d([|<]|\[.?\])*)(?:(?<!\p{L}-?)|(?<=\bx))((?!(?:19|20)\d\d\b)\d+)(?:[x×]| [x×]|(?<!\p{L}.*)[.):*,;-])?\s+(?:[-–—]\s+)?(?![x×]\d+$)(.*\p{L}.*)$/iu;
/** "Lightning Bolt x4", "Swamp: 18" */
const COUNT_LAST = /^(?=.*\p{L})(.*?)(?:\s*[:,–-]?\s+|:)(?:[x×]\s?)?(\d{1,3})(?:[x×]|\p{Lo})?$/iu;
/** "Commander: Krenko, Mob Boss" */
const LABEL_FIRST = /^(?:([\p{L} ]+):\s*(?=\S))?/u;
/** "// Creatures", "# 1 Opt", "~~4 Opt~~", "https://…", "Author: Ada" */
const COMMENT =
  /^(?:\/\/|#|~~.*~~$|https?:|www\.|(?:title|author|creator|player|format|event|date|source):)/i;
const RULE = /^(?:==|--)/;

/** Beside a name: "(M10)", "[M10#146]", "|M10", "*F*", "<146>", "{R}", "#146", "# !Commander" */
const MARK =
  /\(([^()]*)\)|\[([^[\]]*)\]|<([^<>]*)>|\*+([^*]+)\*+|\^[^^]*\^|\{[^{}]*\}|#(\d[^\s|#]*)|[|#]([^|#]*)/g;
/** "m10", but not "Theros" */
const SET_CODE = /^(?=\d*[a-z])(?![a-z]{6}$)([a-z\d]{3,6})(?:[:#](\S+))?$/i;
/** "M10 146", "M10/146" or "M10, No. 146", but not "Magic 2010" */
const SET_CODE_AND_NUMBER =
  /^(?=\d*[A-Z])([A-Z\d]{3,5})[^\p{L}\d]+(?:\p{L}{1,3}\W+)?(?!(?:19|20)\d\d$)(\d+[a-z]?)$/u;
/** "Magic 2010 #146" */
const SET_NAME_AND_NUMBER = /^(.*\p{L}.*?)[ ,]+(?:#|\p{L}{1,3}\. ?)(\d+[a-z]?)$/u;
/** Also "3枚" */
const COUNT = /^[x×]?\s?(\d{1,3})(?:[x×]|\p{Lo})?$/iu;
/** "[[Lightning Bolt]]" or "[Lightning Bolt](https://…)", as forums write it. */
const LINK = /\[\[?([^[\]]+)\](?:\]|\(http[^()]*\))/g;
/** "**Opt** (XLN)" */
const EMPHASIS = /^(\*+)([^*]+)\1/;
/** What stands before a number that counts copies. */
export const COPIES_LABEL =
  'qty|quantity|copies|count|menge|anzahl|qté|quantité|cantidad|quantità|quantidade|aantal';
/** "$25 each", "je 25€", ": 250 kr/st", but not "DFT 193" */
const PRICE = new RegExp(
  String.raw`[\s:=@/|–—-]*(?:(?<=\p{Lu}.*)\s(\p{Ll}{1,4})\s*)?(?:(?<!\p{L}(?=\p{L}))${MONEY} ?${AMOUNT}|${AMOUNT} ?${MONEY}(?!\p{L}| ?\d))((?:[\s,/–-]*[\p{L}.']+)*)`,
  'gu',
);
const LANGUAGES = Object.values(LANGUAGE_NAMES)
  .join('|')
  .replace(/ \([^)]*\)/g, '');
/** What stands behind a name without brackets. A lone letter is a finish only behind a printing. */
const ENDING = new RegExp(
  String.raw`[\s,@/–—-]+(?:((?:non-?)?foil|etched)|(nm|lp|sp|mp|hp|dmg|near mint|(?<=[-–—] *)(?:ex|gd|pl|po))|(?<=(?:,| [-–—]) *)(${LANGUAGES})|(?:${COPIES_LABEL})\W{1,2}(\d{1,3})|\d+[.,]\d\d)$`,
  'i',
);
/** What may be a language in any language: "Opt - NM, Deutsch", "Opt (Ixalan) NM EN" */
const LAST_WORD = /(?:,| [-–—]|\).*) *(?<!\p{L})([A-Z]{2}|\p{L}{3,})$/u;
const REMARK = / (?:[-–—]+|<-+) +(\p{L}+)$/u;
/** "Opt - Ixalan" */
const SET_BEHIND_DASH = / [-–—]+ +(\p{L}.*?)(?= [-–—]+ |$)/u;
/** The word with a digit that follows a set code, if it is neither a price nor a count. */
const NUMBER =
  /\0\s*(?:\p{L}{1,3}\.\s*)?(?![x×]\d|\d+\p{Lo})([^\s.,$€£\0]*?\d[^\s.,$€£\0]*?)(?=foil|etched|\s|$)/iu;

/** What ends a line behind its card and set: "NM German", "- LP - 3" */
const BEHIND_SET = /(?<=\p{L}.*\0)[^\0]+$/u;
const DETAIL = /\d+,\d\d|near mint|\p{L}+ (?:played|art)|[^\s,/–—-]+/giu;

/** One grammar of text lists. */
export abstract class LineMatcher {
  abstract parseLine(line: string): LineMatch | undefined;

  /** The number of lines that fit. */
  handles(lines: readonly string[]): number {
    return lines.filter((line) => this.parseLine(line)).length;
  }
}

/** "///mvid:191089 qty:4 name:Lightning Bolt loc:Deck" */
export class KeyedLineMatcher extends LineMatcher {
  parseLine(line: string): LineMatch | undefined {
    const multiverseId = /\bmvid:(\d+)\b/i.exec(line)?.[1];
    if (!multiverseId) return undefined;
    const quantity = /\bqty:(\d+)\b/i.exec(line)?.[1];
    const zone = /loc:(\w+)/i.exec(line)?.[1];
    const [untilNextKey = ''] = /\bname:(.*)/i.exec(line)?.[1]?.split(/\b\w+:/, 1) ?? [];
    const name = untilNextKey.trim();
    return quantity && zone && name ? { multiverseId, quantity, zone, name } : undefined;
  }
}

/** "SB: 4x Lightning Bolt (M10) 146 F", and keyed lines among such */
export class DecklistLineMatcher extends KeyedLineMatcher {
  override parseLine(line: string): LineMatch | undefined {
    const keyed = super.parseLine(line);
    const text = shorten(line);
    if (keyed || COMMENT.test(text)) return keyed;
    const [, zone, quantity, rest] = COUNT_FIRST.exec(text) ?? [];
    return rest === undefined ? undefined : readMarks(rest, { zone, quantity });
  }
}

/** "Lightning Bolt", "Commander: Krenko, Mob Boss", "Lightning Bolt (M10) x4" */
export class NameListLineMatcher extends LineMatcher {
  parseLine(line: string): LineMatch | undefined {
    const text = shorten(line).replace(/^[-*•–]\s+/, '');
    if (COMMENT.test(text) || RULE.test(text)) return undefined;
    const [label = '', zone] = LABEL_FIRST.exec(text) ?? [];
    const isZone = !zone || readSection(zone);
    const match = readMarks(text.slice(isZone ? label.length : 0), {
      zone: isZone && zone ? zone : undefined,
    });
    const [, name, quantity] =
      (match && !match.quantity && COUNT_LAST.exec(match.name ?? '')) || [];
    return match && { quantity: '1', ...match, ...(name && { name, quantity }) };
  }
}

/** Lines with counts are the cards of a list that has any; the others may be headings. */
export function findMatcher(lines: readonly string[]): LineMatcher | undefined {
  const matchers = [new DecklistLineMatcher(), new NameListLineMatcher()];
  return matchers.find((matcher) => lines.some((line) => matcher.parseLine(line)));
}

function shorten(line: string): string {
  return withoutPrices(line.trimStart().slice(0, MAX_LENGTH)).replace(/[\s,]+$/, '');
}

/** What stands behind a price is a unit, unless it says something of the copies: "25€ each, NM". */
export function withoutPrices(text: string): string {
  return text.replace(PRICE, (_, before = '', behind = '') => {
    const details = `${before} ${behind}`
      .split(/[\s,/]+/)
      .filter((word) => readFinish(word) ?? readCondition(word));
    return ['', ...details].join(' ');
  });
}

/** Takes the marks from a text, and gives the match with the name that is left, if there is one. */
function readMarks(text: string, match: LineMatch): LineMatch | undefined {
  const unmarked = text
    .replace(LINK, '$1')
    .replace(EMPHASIS, '$2')
    // "Opt+|M10" is a foil, and "Opt - M10" names its set too.
    .replace('+|', ' *F* |')
    .replace(/ [-–] (?=\d*[A-Z])([A-Z\d]{3,5})(?=\s|$)/, ' ($1)')
    .replace(/\t+/g, '|')
    .replace(MARK, (mark, ...contents: string[]) => readMark(mark, contents, match))
    .replace(NUMBER, (_, number: string) => {
      match.collector_number ??= number;
      return ' \0';
    })
    .replace(BEHIND_SET, (rest) => (readDetails(rest, match) ? '' : rest))
    .replace(/\0/g, ' ');
  let name = match.set_code
    ? unmarked.trim().replace(/ f$/i, ' foil').replace(/ e$/i, ' etched')
    : unmarked.trim();
  for (let rest: string | undefined = name; rest !== undefined; rest = readEnding(name, match)) {
    name = rest;
  }
  // "Krenko, Mob Boss - commander"
  const [remark = '', place] = REMARK.exec(name) ?? [];
  if (readSection(place)?.zone) {
    match.zone ||= place;
    name = name.slice(0, -remark.length);
  }
  match.set_name ??= SET_BEHIND_DASH.exec(name)?.[1];
  return /\p{L}/u.test(name) ? { ...match, name: withFaceSeparators(name) } : undefined;
}

/** Reads the last word beside a name if it says something of the copies, and gives what is left. */
function readEnding(name: string, match: LineMatch): string | undefined {
  const ending = ENDING.exec(name);
  if (ending) {
    match.finish = ending[1] ?? match.finish;
    match.condition = ending[2] ?? match.condition;
    match.language = ending[3] ?? match.language;
    match.quantity ??= ending[4];
    return name.slice(0, ending.index);
  }
  const [, word] = LAST_WORD.exec(name) ?? [];
  if (!word || !readLanguage(word)) return undefined;
  match.language = word;
  return name.slice(0, -word.length).replace(/[\s,–—-]+$/, '');
}

/** Gives back what stays of the mark in the text: a bracket that says something else is a name's. */
function readMark(mark: string, contents: string[], match: LineMatch): string {
  // "#foil" is a mark, and "# maybe in foil" a remark.
  if (/^# *\p{L}+ /u.test(mark)) return ' ';
  const content = contents.slice(0, 6).find(Boolean)?.trim() ?? '';
  // "Warhammer 40,000 Commander" is one name.
  const parts = content.split(/,(?!\d{3}) ?| [-–—]+ /);
  const others = parts.filter((text) => !readDetail(text, match));
  const hasDetails = others.length < parts.length;
  // Beside a section stand other categories, and beside the condition a set: "(Ice Age, played)".
  if (!others.length || (hasDetails && parts.some((text) => readSection(text)))) return ' ';
  const printing = hasDetails ? others.join(', ') : content;
  const [, count] = COUNT.exec(printing) ?? [];
  // "(NM, proxy)"
  const isRemark = hasDetails && !/[A-Z\d]$/.test(printing);
  const [, setCode, number] =
    (!isRemark && (SET_CODE.exec(printing) ?? SET_CODE_AND_NUMBER.exec(printing))) || [];
  if (/^[<#]\d/.test(mark)) {
    if (match.set_code || mark.startsWith('<')) match.collector_number = content;
  } else if (count) match.quantity ??= count;
  else if (setCode && !match.set_code) {
    match.set_code = setCode;
    match.collector_number ??= number;
    return '\0';
  } else if (/^[([]/.test(mark)) {
    const [, setName, setNumber] = SET_NAME_AND_NUMBER.exec(printing) ?? [];
    match.set_name = setName ?? printing;
    match.collector_number ??= setNumber;
    // "(Magic 2010)", or a part of the name
    if (mark.startsWith('(') && !hasDetails) return mark;
  } else if (mark.startsWith('|') && /\p{L}/u.test(printing)) match.set_name ??= printing;
  return ' ';
}

/** Reads the text if each of its words says something of the copies. A lone letter but "e" or "f" may be a rarity. */
function readDetails(text: string, match: LineMatch): boolean {
  const read: LineMatch = {};
  const isKnown = (text.match(DETAIL) ?? []).every((word) => {
    const [, count] = (!match.quantity && COUNT.exec(word)) || [];
    if (count) read.quantity = count;
    else if (/^[a-dg-z]$/i.test(word)) return false;
    else if (readFinish(word)) read.finish = word;
    else if (readCondition(word)) read.condition = word;
    else if (readLanguage(word)) read.language = word;
    // The printing is chosen by it later.
    else if (!isTreatment(word)) return false;
    return true;
  });
  if (isKnown) Object.assign(match, read);
  return isKnown;
}

/** Whether the text says something of the copies or their place. */
function readDetail(text: string, match: LineMatch): boolean {
  const section = readSection(text);
  if (readFinish(text)) match.finish = text;
  else if (section) match.zone = section.zone ? text : match.zone;
  else if (readCondition(text)) match.condition = text;
  else if (readLanguage(text)) match.language = text;
  else return false;
  return true;
}

function withFaceSeparators(name: string): string {
  return name
    .replace(/\s+/g, ' ')
    .replace(/^"(.*)"$/, (_, quoted: string) => quoted.replaceAll('""', '"'))
    .split(/\/+/)
    .map((face) => face.trim())
    .join(' // ');
}
