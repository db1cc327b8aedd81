import type { Card } from '#cards/core/pure';
import { Arrays } from '#util';
import { addWarning } from './card-matches';
import type { ParsedLine } from './import-result';
import {
  comparable,
  readCollectorNumber,
  readCondition,
  readFinish,
  readLanguage,
} from './import-texts';
import { withoutPrices } from './line-matchers';
import { letterKey } from './name-index';
import { readSection } from './sections';
import { cardsOfSet } from './set-names';

/** What more lines have is a bullet, a category or the like, and tells nothing of the copies. */
const MOST_MARKED = 0.5;
/** "(signed)", "[jouée]", or a sign such as a star. A tick says that one has the card. */
const MARKS = /[([]([^()[\]]+)[)\]]|(?![✓✔✅☑])(?:[*★☆]|\p{Extended_Pictographic}|\p{RI}{2})/gu;
/** A number that may count copies: no price, date, printing, variant or part of a word. */
const SMALL_NUMBER = /(?<![^\s(,x×]|\d[,x×]|\p{L}[x×]|\(\d*(?=\d+\)))\d{1,2}(?![^\s),]|,\d)/gu;

/** Warns of each line with a number or a mark that was not read, and may say something of its copies. */
export function warnOfUnreadMarks(lines: readonly ParsedLine[]): void {
  const cards = lines.filter(({ card, isGuess }) => card && !isGuess);
  const marks = cards.map(unreadMarksOf);
  const usual = Arrays.toDictionaryTable(marks.flat(), String);
  const isMarked = marks.filter(({ length }) => length).length < cards.length * MOST_MARKED;
  for (const [at, line] of cards.entries()) {
    const mark = marks[at]?.find((text) => (usual[text]?.length ?? 0) < cards.length * MOST_MARKED);
    const unread = unreadNumberOf(line) ?? (isMarked ? mark : undefined);
    if (!unread) continue;
    line.isUnsure = true;
    addWarning(line, `Please check the copies: '${unread}' was not read.`);
  }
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

function unreadMarksOf({ text, card, parsed, role }: ParsedLine): string[] {
  const { finish, condition, language } = parsed.details;
  // A star may stand for what was read, or belong to the number.
  const isRead = finish !== 'nonfoil' || !!role || /\*.+\*|\d[★☆]/.test(text.join(''));
  return [...text.join('').matchAll(MARKS)].flatMap(([mark, words]) => {
    const isKnown = words ? !!card && isExplained(words, card) : isRead || condition || language;
    return isKnown ? [] : comparable(mark);
  });
}

/** Whether the words in a bracket are about the printing, the name, a detail or the place. */
function isExplained(words: string, card: Card): boolean {
  return (
    !/\p{L}{2}/u.test(words) ||
    [readFinish, readCondition, readLanguage, readSection].some((read) => read(words)) ||
    letterKey(card.name).includes(letterKey(words)) ||
    cardsOfSet([card], [words]).length > 0
  );
}
