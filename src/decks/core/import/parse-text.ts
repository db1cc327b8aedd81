import {
  addCardTo,
  cardIsToken,
  type CardListCard,
  isSamePrintingAndDetails,
  type SearchOptions,
} from '#cards/core/pure';
import { Arrays } from '#util';
import type { CardLookup } from './card-lookup';
import { type CopyDetails, readCopyDetails } from './copy-details';
import {
  createImportResult,
  type ImportLine,
  type ImportResult,
  isParsedLine,
  type ParsedLine,
} from './import-result';
import { readCondition, readLanguage } from './import-texts';
import { markCommanders, markSideboard } from './leaders';
import { LineCardFinder } from './line-card-finder';
import { readAroundNames } from './read-around-names';
import { COPIES_BELOW, readTextList } from './read-text-list';
import { NAMES_PER_SEARCH, searchNames, searchTextsOf } from './search-names';
import { readSetsBeside, readSetTitles } from './set-titles';
import { searchSideBySide } from './search-side-by-side';
import { findHeadings, findMentions } from './text-headings';
import { warnOfUnreadMarks } from './unread-marks';

/** Reads a list of one card per line. The options choose among the printings of a bare name. */
export async function parseText(
  text: string,
  lookup: CardLookup,
  options?: SearchOptions,
): Promise<ImportResult> {
  const { lines, alternates } = readTextList(text);
  const parsedLines = lines.filter(isParsedLine);
  const linesByName = Arrays.toDictionaryTable(parsedLines, ({ parsed }) => parsed.name);
  const search = (names: string[]) => {
    const usable = [...new Set(names)].filter((name) => searchTextsOf(name).length);
    return searchSideBySide(Arrays.chunk(usable, NAMES_PER_SEARCH), (part) => {
      const asking = part.flatMap((name) => linesByName[name] ?? []);
      return searchNames(part, asking, lookup, options);
    });
  };

  const finder = new LineCardFinder(await search(Object.keys(linesByName)), lookup);
  const headings = new Set<ImportLine>(await findHeadings(lines, alternates, finder));
  const isCard = (line: ParsedLine) => !headings.has(line) && finder.knows(line);
  finder.add(await readSetTitles(lines, isCard, lookup));
  // What bears a number is rather a card in a form that we don't know than a heading.
  const unread = parsedLines.filter(
    (line) =>
      !line.card && !finder.knows(line) && (!headings.has(line) || /\d/.test(line.text.join(''))),
  );
  finder.add(await readAroundNames(unread, lookup));
  for (const line of unread) if (line.isUnsure || finder.knows(line)) headings.delete(line);
  const lacking = parsedLines.filter((line) => !headings.has(line) && finder.lacksNamedSet(line));
  finder.add(await readSetsBeside(lacking, lookup));
  const unmatched = await finder.match(
    parsedLines.filter((line) => !line.card && !headings.has(line)),
  );
  await findMentions(
    parsedLines.filter((line) => headings.has(line)),
    lines,
    search,
  );
  readCopiesBelow(lines);
  const cardLines = lines.filter(isParsedLine);
  // Cards that make tokens may stand under such a heading too.
  const listsTokens = lines.some(
    ({ parsed, text }) => !parsed && /^\W*tokens?\b/i.test(text.join('')),
  );
  for (const line of cardLines) {
    const isToken = !!line.card && cardIsToken(line.card);
    if (listsTokens && isToken) line.zone = line.parsed.zone = 'maybe';
  }
  markCommanders(lines);
  markSideboard(lines);
  warnOfUnreadMarks(cardLines);
  readRemarks(lines);
  const cards = addUp(cardLines);
  return createImportResult({
    type: cards.length ? 'text' : 'unknown',
    lines,
    cards,
    failures: unmatched.map(({ parsed }) => parsed.name),
    warnings: cardLines.filter(({ isGuess }) => isGuess).map(({ parsed }) => parsed.name),
  });
}

/** Gives the details in a remark above or below all cards to those that name none: "All NM, English". */
function readRemarks(lines: readonly ImportLine[]): void {
  const cards = lines.filter(isParsedLine);
  const [first = 0, last = 0] = [cards[0]?.number, cards.at(-1)?.number];
  const remarks = lines.filter(
    ({ number, parsed }) => !parsed && (number < first || number > last),
  );
  const { condition, language }: CopyDetails = Object.assign(
    {},
    ...remarks.map(({ text }) => readCopyDetails(text.join('')).details),
  );
  // A language alone may belong to the title: "German Highlander".
  if (!condition) return;
  for (const { parsed } of cards) {
    parsed.details.condition ??= readCondition(condition);
    if (language) parsed.details.language ??= readLanguage(language);
  }
}

/** Gives the copies that a line of its own counts to the card above it. */
function readCopiesBelow(lines: readonly ImportLine[]): void {
  let above: ImportLine | undefined;
  for (const line of lines) {
    if (line.card) above = line;
    const copies = Number(COPIES_BELOW.exec(line.text.join(''))?.[1]);
    if (copies && above?.card && above.parsed) above.parsed.quantity = above.card.quantity = copies;
  }
}

/** One entry for each printing and finish. Each printing has a list of its own to be searched. */
function addUp(lines: ParsedLine[]): CardListCard[] {
  const byPrinting = new Map<string, CardListCard[]>();
  for (const { card, zone, parsed } of lines) {
    if (!card) continue;
    const entries = byPrinting.get(card.id) ?? [];
    byPrinting.set(card.id, entries);
    addCardTo(entries, { ...card, zone, details: parsed.details }, parsed.quantity, {
      comparator: isSamePrintingAndDetails,
    });
  }
  return [...byPrinting.values()].flat();
}
