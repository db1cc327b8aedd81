import { type Card, cardIsType } from '#cards/core/pure';
import { Arrays } from '#util';
import { addWarning, setResult } from './card-matches';
import type { ImportLine, ParsedLine } from './import-result';
import { type LineCardFinder, TOLERATED_MISSES } from './line-card-finder';
import { letterKey, NameIndex, namesIn } from './name-index';

/** A longer text is a sentence. */
const MOST_WORDS = 10;

const isLegend = (card?: Card) => cardIsType(card, 'legendary', { prop: 'supertypes' });

/**
 * Among counted cards, tells the lines without a count that are headings from those that are cards,
 * or should be.
 */
export async function findHeadings(
  lines: readonly ImportLine[],
  alternates: readonly ParsedLine[],
  finder: LineCardFinder,
): Promise<ParsedLine[]> {
  const isText = (at: number) => !!lines[at]?.text.join('').trim();
  const counting = alternates.filter((line) => countsCards(line, lines));
  const isNamed = (line: ParsedLine) => !counting.includes(line) && finder.matchExactly(line);
  const named = alternates.filter(isNamed);
  const unnamed = alternates.filter((line) => !counting.includes(line) && !named.includes(line));
  // "Sacrifice" is also a card. Above counted cards it is rather a heading, like the others.
  const isTitle = ({ number }: ParsedLine) =>
    !!lines[number + 1]?.parsed && !alternates.some((other) => other.number === number + 1);
  const areTitles = unnamed.length >= named.length && unnamed.every(isTitle);
  for (const line of named) {
    if (!isTitle(line) || line.role || isLegend(line.card)) continue;
    const isBelow = isText(line.number - 1);
    if (areTitles && !isBelow) counting.push(line);
    else if (areTitles || !isBelow) {
      line.isUnsure = true;
      addWarning(line, 'Is this a card or a heading?');
    }
  }
  await finder.learnSpellings(unnamed);
  // Beside names without a count, one that bears a remark is a card too.
  const hasNames = unnamed.length < alternates.length;
  const unknown = unnamed.filter(
    (line) => !finder.matchExactly(line, hasNames ? namesIn(line.parsed.name) : undefined),
  );
  for (const line of counting) delete line.card;
  // Among names without a count, one that is no card is a mistake; among headings it is one more.
  const cards = alternates.filter((line) => line.card && !isLegend(line.card));
  if (unknown.length + counting.length <= cards.length) return [];

  const others = new Set<ImportLine | undefined>(unknown);
  const isCard = (at: number) => !!lines[at]?.parsed && !others.has(lines[at]);
  const between = lines.filter(
    (_, at) => isText(at) && !isCard(at) && isCard(at - 1) && isCard(at + 1),
  );
  const headings = unknown.filter(({ number, parsed, role, text }) => {
    const isMarked =
      role ||
      parsed.set_code ||
      parsed.collector_number ||
      /^\W*\d+(?!\d|st|nd|rd|th)/i.test(text.join(''));
    // What ends a block of cards is no heading, nor what alone stands between two.
    const isMistake =
      isCard(number - 1) && (isCard(number + 1) ? between.length < 2 : !isText(number + 1));
    return !isMarked && !isMistake;
  });
  return [...counting, ...headings];
}

/** Whether the line says how many cards stand below it, as "Fog (2)" may do. */
function countsCards({ number, text }: ParsedLine, lines: readonly ImportLine[]): boolean {
  const count = Number(/\((\d+)\)\W*$/.exec(text.join(''))?.[1]);
  const end = lines.findIndex((line, at) => at > number && !line.parsed);
  const below = lines.slice(number + 1, end < 0 ? undefined : end);
  return (
    count > 0 &&
    Arrays.sum(
      below.flatMap(({ parsed }) => parsed ?? []),
      'quantity',
    ) === count
  );
}

/** The first or last words of a text, which may be a card's name: "Playset of Lightning Bolt". */
function fragmentsOf(text: string): string[] {
  const words = text.split(/\s+/);
  if (words.length > MOST_WORDS) return [];
  const ends = words.map((_, at) => words.slice(at).join(' '));
  const starts = words.map((_, at) => words.slice(0, at).join(' '));
  return [...ends.filter(({ length }) => length > 4), ...starts.filter((start) => / /.test(start))];
}

/**
 * What seems to be a heading may be a card in a form that we don't know. It is one to be checked if
 * it names a card that no other line brought, and else it is a heading.
 */
export async function findMentions(
  headings: readonly ParsedLine[],
  lines: readonly ImportLine[],
  search: (names: string[]) => Promise<Card[]>,
): Promise<void> {
  const listed = new Set(lines.flatMap(({ card }) => card?.oracle_id ?? []));
  // With far more headings than cards, the text is hardly a list of cards.
  const isList = headings.length < listed.size + TOLERATED_MISSES;
  const fragments = isList ? headings.flatMap(({ parsed }) => fragmentsOf(parsed.name)) : [];
  const found = (await search(fragments)).filter(({ name }) => !name.includes(' // '));
  const index = new NameIndex(found);
  for (const line of headings) {
    const named = fragmentsOf(line.parsed.name).map((text) => index.best(text)[0]);
    const card = named.find(Boolean);
    const isHeading = !!card && letterKey(card.name) === letterKey(line.parsed.name);
    if (card && !isHeading && !listed.has(card.oracle_id)) {
      setResult(line, card);
      line.isGuess = true;
      line.warning = `Found: '${card.name}'`;
    } else Object.assign(line, { parsed: null, warning: undefined });
  }
}
