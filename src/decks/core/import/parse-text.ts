import {
  addCardTo,
  type Card,
  cardIsToken,
  cardIsType,
  type CardListCard,
  isSamePrintingAndDetails,
  type SearchOptions,
} from '#cards/core/pure';
import { Arrays } from '#util';
import { isBackground } from '../rules/command-zone';
import type { CardLookup } from './card-lookup';
import { addWarning, preferFinish, setResult, warnOfSubstitute } from './card-matches';
import {
  createImportResult,
  type ImportLine,
  type ImportLineParsed,
  type ImportResult,
  isParsedLine,
  type ParsedLine,
} from './import-result';
import { comparable } from './import-texts';
import { isArtCard, letterKey, NameIndex, namesIn } from './name-index';
import { cardsApart, readTextList } from './read-text-list';
import { isPrinting, searchNames, searchTextsOf } from './search-names';
import { searchSideBySide } from './search-side-by-side';

/** More than any deck has. All names travel again with each page, so a collection goes in parts. */
const NAMES_PER_SEARCH = 250;
/** Beyond this, and with fewer hits than misses, the text is hardly a list of cards. */
const TOLERATED_MISSES = 5;
/** A longer text is a sentence. */
const MOST_WORDS = 10;
/** A number that may count copies: no price, date, printing, variant or part of a word. */
const SMALL_NUMBER = /(?<![^\s(,]|\(\d*(?=\d+\)))\d{1,2}(?![^\s),])/g;

/** Reads a list of one card per line. The options choose among the printings of a bare name. */
export async function parseText(
  text: string,
  lookup: CardLookup,
  options?: SearchOptions,
): Promise<ImportResult> {
  const { lines, alternates } = readTextList(text);
  const parsedLines = lines.filter(isParsedLine);
  const names = [...new Set(parsedLines.map(({ parsed }) => parsed.name))];

  const linesByName = Arrays.toDictionaryTable(parsedLines, ({ parsed }) => parsed.name);
  const parts = Arrays.chunk(
    names.filter((name) => searchTextsOf(name).length),
    NAMES_PER_SEARCH,
  );
  const found = await searchSideBySide(parts, (part) => {
    const asking = part.flatMap((name) => linesByName[name] ?? []);
    return searchNames(part, asking, lookup, options);
  });

  const finder = new LineCardFinder(found, lookup);
  const unsure = alternates.filter((line) => !finder.matchExactly(line));
  // Beside names without a count, one that bears a remark is a card too.
  const hasNames = unsure.length < alternates.length;
  const others = new Set<ImportLine>(
    unsure.filter((line) => !hasNames || !finder.matchExactly(line, namesIn(line.parsed.name))),
  );
  // Among names without a count, one that is no card is a mistake; among headings it is one more.
  // What ends a block of cards is no heading either.
  const areNames = others.size <= alternates.length / 2;
  const isCard = (line?: ImportLine) => !!line?.parsed && !others.has(line);
  const headings = alternates.filter((line) => {
    const endsBlock =
      isCard(lines[line.number - 1]) && !lines[line.number + 1]?.text.join('').trim();
    return others.has(line) && !areNames && !endsBlock && !/^\W*\d/.test(line.text.join(''));
  });
  const isHeading = new Set<ImportLine>(headings);
  const unmatched = await finder.match(
    lines.filter(isParsedLine).filter((line) => !line.card && !isHeading.has(line)),
  );
  // With far more headings than cards, the text is hardly a list of cards.
  const isList = headings.length < lines.filter(({ card }) => card).length + TOLERATED_MISSES;
  const fragments = isList ? headings.flatMap(({ parsed }) => fragmentsOf(parsed.name)) : [];
  const mentioned = await searchSideBySide(
    Arrays.chunk([...new Set(fragments)], NAMES_PER_SEARCH),
    (part) => searchNames(part, [], lookup, options),
  );
  findMentions(headings, mentioned, lines);
  const cardLines = lines.filter(isParsedLine);
  // Cards that make tokens may stand under such a heading too.
  const listsTokens = lines.some(
    ({ parsed, text }) => !parsed && /^\W*tokens?\b/i.test(text.join('')),
  );
  for (const line of cardLines) {
    warnOfUnreadNumber(line);
    const isToken = !!line.card && cardIsToken(line.card) && line.zone === 'main';
    if (listsTokens && isToken) line.zone = line.parsed.zone = 'maybe';
  }
  markCommanders(lines);
  const cards = addUp(cardLines);
  return createImportResult({
    type: cards.length ? 'text' : 'unknown',
    lines,
    cards,
    failures: unmatched.map(({ parsed }) => parsed.name),
    warnings: cardLines.filter(({ isGuess }) => isGuess).map(({ parsed }) => parsed.name),
  });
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
function findMentions(headings: ParsedLine[], found: Card[], lines: readonly ImportLine[]): void {
  const index = new NameIndex(found.filter(({ name }) => !name.includes(' // ')));
  const listed = new Set(lines.map(({ card }) => card?.oracle_id));
  for (const line of headings) {
    const named = fragmentsOf(line.parsed.name).map((text) => index.best(text)[0]);
    const card = named.find(Boolean);
    if (card && !listed.has(card.oracle_id)) {
      setResult(line, card);
      line.isGuess = true;
      line.warning = `Found: '${card.name}'`;
    } else Object.assign(line, { parsed: null, warning: undefined });
  }
}

/** "4 Opt (2 foil)" says more of the copies than we read. */
function warnOfUnreadNumber(line: ParsedLine): void {
  const { quantity, collector_number } = line.parsed;
  const known = [String(quantity), collector_number, ...(line.card?.name.match(/\d+/g) ?? [])];
  const numbers = line.text.join('').match(SMALL_NUMBER) ?? [];
  const unread = numbers.find((number) => !known.includes(number));
  if (!line.card || line.isGuess || !unread) return;
  line.isUnsure = true;
  addWarning(line, `Please check the copies: '${unread}' was not read.`);
}

function markCommanders(lines: readonly ImportLine[]): void {
  if (lines.some(({ role }) => role === 'commander')) return;
  // Some formats take commanders that aren't legendary.
  const canLead = (card?: Card) =>
    cardIsType(card, ['creature', 'planeswalker']) || isBackground(card);
  const leaders = cardsApart(lines).find((some) => some.every(({ card }) => canLead(card)));
  for (const line of leaders ?? []) line.role = 'commander';
}

/** Gives lines their cards: from what the searches brought, else by a lookup of the one name. */
class LineCardFinder {
  private readonly byName: NameIndex;
  private readonly lookedUp = new Map<string, Card | null>();
  private readonly setNames = new Map<string, Promise<Card[]>>();

  constructor(
    found: Card[],
    private readonly lookup: CardLookup,
  ) {
    this.byName = new NameIndex(found, { firstFaceOnly: true });
  }

  /** Whether the line is a card's name, as a whole or in one of the given forms. */
  matchExactly(line: ParsedLine, names = [line.parsed.name]): boolean {
    const card = this.choosePrinting(line);
    // "Order #12345" is not one half of "Order // Chaos".
    const isNumbered = /#\d/.test(line.text.join('')) && !line.parsed.set_code;
    const isName = !!card && bearsName(card, names) && !(isNumbered && card.name.includes(' // '));
    if (isName) setResult(line, card);
    return isName;
  }

  /** Gives back the lines that found no card. */
  async match(lines: ParsedLine[]): Promise<ParsedLine[]> {
    const misses: ParsedLine[] = [];
    let hits = 0;
    let hopeless = false;
    for (const line of lines) {
      const { name } = line.parsed;
      const card = this.choosePrinting(line) ?? (await this.lookUp(name, hopeless));
      if (card) {
        if (await this.lacksSet(line.parsed, card)) warnOfSubstitute(line, 'name only');
        setResult(line, card);
        if (!bearsName(card, namesIn(name))) {
          line.isGuess = true;
          addWarning(line, `Found: '${card.name}'`);
        }
        hits++;
      } else misses.push(line);
      hopeless ||= misses.length > TOLERATED_MISSES && misses.length > hits;
    }
    return misses;
  }

  private choosePrinting(line: ParsedLine): Card | undefined {
    const {
      name,
      set_code,
      set_name,
      collector_number,
      multiverse_ids = [],
      details,
    } = line.parsed;
    const printings = this.byName.all(name);
    const namesPrinting = !!set_code || multiverse_ids.length > 0;
    const fallBack = (using: string, asked: Partial<ImportLineParsed>) => {
      warnOfSubstitute(line, using, namesPrinting || !!collector_number);
      return printings.find((card) => !isArtCard(card) && isPrinting(card, asked));
    };
    const ofSet = printings.filter((card) => comparable(card.set_name) === set_name);
    return (
      preferFinish(ofSet, details.finish) ??
      preferFinish(
        printings.filter(
          (card) => (namesPrinting || !isArtCard(card)) && isPrinting(card, line.parsed),
        ),
        details.finish,
      ) ??
      (collector_number
        ? fallBack('name and collector number', { collector_number })
        : undefined) ??
      (set_code ? fallBack('name and set code', { set_code }) : undefined) ??
      fallBack('name only', {})
    );
  }

  /** Whether the text beside the name, which may be a remark, names a set that the card isn't of. */
  private async lacksSet({ set_name }: ImportLineParsed, card: Card): Promise<boolean> {
    if (!set_name || comparable(card.set_name) === set_name) return false;
    const isSet =
      this.setNames.get(set_name) ?? this.lookup.findTexts('set_name', [set_name], { limit: 1 });
    this.setNames.set(set_name, isSet);
    return (await isSet).length > 0;
  }

  private async lookUp(name: string, withoutAsking: boolean): Promise<Card | null | undefined> {
    if (!withoutAsking && !this.lookedUp.has(name)) {
      const [text = ''] = searchTextsOf(name);
      const { doc } = await this.lookup.getCard(text, { games: 'paper' });
      if (doc) this.lookup.cache.put([doc]);
      this.lookedUp.set(name, doc);
    }
    return this.lookedUp.get(name);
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

function bearsName(card: Card, names: string[]): boolean {
  const own = [card.name, ...card.name.split(' // ')].map(letterKey);
  return names.some((name) => own.includes(letterKey(name)));
}
