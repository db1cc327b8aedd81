import { type Card, getSupportedFinish } from '#cards/core/pure';
import { Arrays } from '#util';
import { addWarning, treatmentsOf } from './card-matches';
import type { ParsedLine } from './import-result';
import {
  comparable,
  readCollectorNumber,
  readCondition,
  readFinish,
  readLanguage,
} from './import-texts';
import { withoutPrices } from './line-matchers';
import { nameKey } from './name-index';
import { readSection } from './sections';
import { isOfSet } from './set-names';

/** A mark on a larger share of the lines is a bullet, a category or the like, and says nothing of the copies. */
const MOST_MARKED = 0.5;
/** A word, or a sign such as a star. A tick says that one has the card. */
const PARTS =
  /near mint|\p{L}+ played|[\p{L}\d][\p{L}\d'’]*|(?![✓✔✅☑])(?:[*★☆]|\p{Extended_Pictographic})/giu;
const SIGN = /^[^\p{L}\d]/u;
/** A number that may count copies: no price, date, printing, variant or part of a word. */
const SMALL_NUMBER = /(?<![^\s(,x×]|\d[,x×]|\p{L}[x×]|\(\d*(?=\d+\)))\d{1,2}(?![^\s),]|,\d)/gu;
/** A number behind a card and its set, as in "Opt (XLN) - 2 pcs." */
const COPIES_BEHIND = /^\D*\p{L}.*[-–—)\]] *([1-4])(?!\d)\D*$/u;

const wordsOf = (text: string): string[] => text.match(/[\p{L}\d]+/gu) ?? [];

/** The words and signs of a line that stand beside the card's name, and say nothing that was read. */
export function unreadPartsOf(line: ParsedLine, card: Card): string[] {
  const { text, parsed } = line;
  const written = text.join(' ');
  const known = [card.name, card.set_code, card.collector_number, card.set_name, parsed.set_code];
  if (isOfSet(card, parsed.set_name)) known.push(parsed.set_name);
  const about = comparable(known.join(' '));
  const isCount = (part: string) => /^x?\d+x?$/i.test(part);
  const words = new Set([...wordsOf(about), ...(about.match(PARTS) ?? [])]);
  const othersIn = (some: string) =>
    (some.match(PARTS) ?? []).filter((part) => !words.has(comparable(part)) && !isCount(part));
  // Most lines say nothing else.
  if (!othersIn(written).length) return [];
  for (const word of wordsOf(nameKey(about))) words.add(word);
  const isNamed = (part: string) => wordsOf(nameKey(part)).every((word) => words.has(word));
  // "XLN, No. 65"
  return othersIn(withoutPrices(written).replace(/\p{L}{1,3}\. ?(?=\d)/gu, ''))
    .filter((part) => (SIGN.test(part) || !isNamed(part)) && !isRead(part, line, card))
    .map(comparable);
}

/** Whether the line's details, place or printing hold what the word or sign says. */
function isRead(
  part: string,
  { text, parsed, role, lacksFinish }: ParsedLine,
  card: Card,
): boolean {
  const { finish, condition, language } = parsed.details;
  if (SIGN.test(part)) {
    // A star may stand for what was read, or belong to the number.
    const isStar = /\*.+\*|\d[★☆]/.test(text.join(' '));
    return isStar || finish !== 'nonfoil' || !!role || !!condition || !!language;
  }
  const said = readFinish(part);
  const section = readSection(part);
  const isPlaced =
    !!section &&
    (!section.role || section.role === role) &&
    (!section.zone || section.zone === parsed.zone);
  return (
    isPlaced ||
    (!!said && [finish, lacksFinish].includes(said)) ||
    (!!condition && readCondition(part) === condition) ||
    (!!language && readLanguage(part) === language) ||
    treatmentsOf(card).some((treatment) => treatment.includes(comparable(part)))
  );
}

/** Warns of each line with a number, a mark or a word that was not read, and may say something of its copies. */
export function warnOfUnreadMarks(lines: readonly ParsedLine[]): void {
  const cards = lines.filter(({ card, isGuess }) => card && !isGuess);
  const marks = cards.map((line) => (line.card ? unreadPartsOf(line, line.card) : []));
  const usual = Arrays.toDictionaryTable(
    marks.flatMap((some) => [...new Set(some)]),
    String,
  );
  const areWords = (some: string[]) => some.some((text) => !SIGN.test(text));
  const hasRemarks = marks.filter(areWords).length >= cards.length * MOST_MARKED;
  // A sign may stand for the finish, which most cards of a list can share.
  const isTelling = (text: string) =>
    SIGN.test(text)
      ? (usual[text]?.length ?? 0) < cards.length
      : !hasRemarks && (usual[text]?.length ?? 0) < cards.length * MOST_MARKED;
  for (const [at, line] of cards.entries()) {
    const number = readCopiesBehind(line) ? undefined : unreadNumberOf(line);
    const role = marks[at]?.map((text) => readSection(text)?.role).find(Boolean);
    // "(my commander)"
    if (role && !cards.some((card) => card.role)) line.role = role;
    const unread = number ?? marks[at]?.find(isTelling);
    if (!unread) continue;
    const isSign = SIGN.test(unread);
    // A word is rather a remark.
    if (number || isSign || role) line.isUnsure = true;
    const isFoil = isSign && getSupportedFinish(line.card, { finish: 'foil' }) === 'foil';
    if (isFoil) line.parsed.details.finish = 'foil';
    addWarning(
      line,
      isFoil ? `Taken for foil: '${unread}'` : `Please check the copies: '${unread}' was not read.`,
    );
  }
}

/** Takes the number behind a card that has no other count for its copies. */
function readCopiesBehind({ parsed, card, text }: ParsedLine): boolean {
  const written = withoutPrices(text.join(''));
  const [, copies] = COPIES_BEHIND.exec(written) ?? [];
  const isCounted = parsed.quantity > 1 || /(?<!\S)x?1x?(?!\S)/i.test(written);
  if (!copies || !card || isCounted || copies === parsed.collector_number) return false;
  parsed.quantity = card.quantity = Number(copies);
  return true;
}

/** "4 Opt (2 foil)" says more of the copies than we read. */
function unreadNumberOf({ text, card, parsed }: ParsedLine): string | undefined {
  const { name = '', set_name = '' } = card ?? {};
  const known = [
    String(parsed.quantity),
    parsed.collector_number,
    ...(`${name} ${set_name}`.match(/\d+/g) ?? []),
  ];
  const numbers = withoutPrices(text.join('')).match(SMALL_NUMBER) ?? [];
  return numbers.find(
    (number) => !known.includes(number) && !known.includes(readCollectorNumber(number)),
  );
}
