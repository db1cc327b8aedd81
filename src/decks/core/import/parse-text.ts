import {
  addCardTo,
  type Card,
  cardIsType,
  type CardListCard,
  isSamePrintingAndDetails,
  type SearchOptions,
} from '#cards/core/pure';
import { Arrays } from '#util';
import { isBackground } from '../rules/command-zone';
import { type CardLookup, joinCodes, NO_TOKENS_OR_ART } from './card-lookup';
import { addWarning, fallbackWarning, preferFinish, setResult } from './card-matches';
import {
  createImportResult,
  type ImportLine,
  type ImportLineParsed,
  type ImportResult,
  isParsedLine,
  type ParsedLine,
} from './import-result';
import { comparable } from './import-texts';
import { isArtCard, NameIndex, nameKey, namesIn } from './name-index';
import { readTextList } from './read-text-list';
import { searchSideBySide } from './search-side-by-side';

const NAME_KEY = '~:^name';
/** More than any deck has. All names travel again with each page, so a collection goes in parts. */
const NAMES_PER_SEARCH = 250;
const PRINTINGS_PER_NAME = 5;
const LONG_NAME = 50;
const MAX_COMMAS = 3;
/** Beyond this, and with fewer hits than misses, the text is hardly a list of cards. */
const TOLERATED_MISSES = 5;

type PrintingKey = 'set_code' | 'collector_number' | 'multiverse_ids';

/** Reads a list of one card per line. The options choose among the printings of a bare name. */
export async function parseText(
  text: string,
  lookup: CardLookup,
  options?: SearchOptions,
): Promise<ImportResult> {
  const { lines, alternates, apart } = readTextList(text);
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
  const others = alternates.filter((line) => !finder.matchExactly(line));
  // Among names without a count, one that is no card is a mistake; among headings it is one more.
  const areNames = others.length <= alternates.length / 2;
  const remarks: ImportLine[] = others.filter((line) => !areNames && !endsBlock(line, lines));
  for (const line of remarks) line.parsed = null;
  const cardLines = lines.filter(isParsedLine);
  const unmatched = await finder.match(cardLines.filter(({ card }) => !card));
  markCommanders(lines, apart);
  const cards = addUp(cardLines);
  return createImportResult({
    type: cards.length ? 'text' : 'unknown',
    lines,
    cards,
    failures: unmatched.map(({ parsed }) => parsed.name),
    warnings: cardLines.filter(({ isGuess }) => isGuess).map(({ parsed }) => parsed.name),
  });
}

/** A heading has cards below it. */
function endsBlock({ number }: ImportLine, lines: readonly ImportLine[]): boolean {
  return !!lines[number - 1]?.parsed && !lines[number + 1]?.text.join('').trim();
}

function markCommanders(lines: readonly ImportLine[], apart: readonly ParsedLine[][]): void {
  if (lines.some(({ role }) => role === 'commander')) return;
  // Some formats take commanders that aren't legendary.
  const canLead = (card?: Card) =>
    cardIsType(card, ['creature', 'planeswalker']) || isBackground(card);
  const leaders = apart.find((some) => some.every(({ card }) => canLead(card)));
  for (const line of leaders ?? []) line.role = 'commander';
}

/** What to search for a name; nothing for what looks like a sentence or a rule. */
function searchTextsOf(written: string): string[] {
  return namesIn(written).flatMap((name) => {
    // The two faces of a card together can be as long as a sentence.
    const [text = ''] = name.length < LONG_NAME ? [name] : name.split(' // ');
    const looksLikeName =
      text.length < LONG_NAME && text.split(',').length <= MAX_COMMAS + 1 && /\w/.test(text);
    return looksLikeName ? text : [];
  });
}

/** The printings that the lines ask for, then one for each name that is left, then tokens. */
async function searchNames(
  names: string[],
  lines: ParsedLine[],
  lookup: CardLookup,
  options?: SearchOptions,
): Promise<Card[]> {
  const found: Card[] = [];
  const search = async (some: string[], conditions: SearchOptions) => {
    const texts = some.flatMap(searchTextsOf);
    found.push(...(await lookup.findTexts(NAME_KEY, texts, conditions)));
  };
  const limit = names.flatMap(searchTextsOf).length;
  const allPrintings = { unique: false, limit: PRINTINGS_PER_NAME * limit };
  const searchPrintings = async (asked: ParsedLine[], ...keys: PrintingKey[]) => {
    const codesOf = (key: PrintingKey) =>
      joinCodes(asked.flatMap(({ parsed }) => [parsed[key]].flat()));
    const printing = Object.fromEntries(keys.map((key) => [key, codesOf(key)]));
    const namesAsked = [...new Set(asked.map(({ parsed }) => parsed.name))];
    await search(namesAsked, { ...printing, ...allPrintings });
  };
  const asking = (key: PrintingKey) => lines.filter(({ parsed }) => parsed[key]?.length);
  await searchPrintings(asking('multiverse_ids'), 'multiverse_ids');
  await searchPrintings(asking('collector_number'), 'set_code', 'collector_number');
  const numbered = new NameIndex(found);
  const isFound = ({ parsed }: ParsedLine) =>
    numbered.all(parsed.name).some((card) => isPrinting(card, parsed));
  await searchPrintings(
    asking('set_code').filter((line) => !isFound(line)),
    'set_code',
  );

  const base = { games: 'paper', oversized: 'no', ...options, unique: true, limit };
  const ofCards = { ...base, select: lookup.cache.fields };
  for (const finishes of ['foil', 'etched']) {
    const shiny = lines.filter(({ parsed }) => parsed.details.finish === finishes);
    const open = shiny.map(({ parsed }) => parsed.name);
    await search(namesWithout(found, open), { ...ofCards, ...NO_TOKENS_OR_ART, finishes });
  }
  await search(namesWithout(found, names), { ...ofCards, ...NO_TOKENS_OR_ART });
  await search(names, { ...ofCards, layout: 'token' });
  // Some cards exist only in digital games, or in no printing that the options allow.
  await search(namesWithout(found, names), allPrintings);
  lookup.cache.put(found);
  return found;
}

function namesWithout(cards: Card[], names: string[]): string[] {
  const found = new NameIndex(cards, { firstFaceOnly: true });
  return names.filter((name) => !found.best(name).length);
}

/** Whether the card is the printing that a line asks for, as far as it says. */
function isPrinting(card: Card, asked: Partial<ImportLineParsed>): boolean {
  const { set_code, collector_number, multiverse_ids = [] } = asked;
  return (
    (!set_code || comparable(card.set_code) === set_code) &&
    (!collector_number || comparable(card.collector_number) === collector_number) &&
    multiverse_ids.every((id) => card.multiverse_ids?.includes(id))
  );
}

/** Gives lines their cards: from what the searches brought, else by a lookup of the one name. */
class LineCardFinder {
  private readonly byName: NameIndex;
  private readonly lookedUp = new Map<string, Card | null>();

  constructor(
    found: Card[],
    private readonly lookup: CardLookup,
  ) {
    this.byName = new NameIndex(found, { firstFaceOnly: true });
  }

  /** Whether the line, as a whole, is a card's name. */
  matchExactly(line: ParsedLine): boolean {
    const { name } = line.parsed;
    const card = this.choosePrinting(line);
    const isName = !!card && bearsName(card, [name]);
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
    const { name, set_code, collector_number, multiverse_ids = [], details } = line.parsed;
    const printings = this.byName.all(name);
    const namesPrinting = !!set_code || multiverse_ids.length > 0;
    const fallBack = (using: string, asked: Partial<ImportLineParsed>) => {
      line.warning = fallbackWarning(using);
      return printings.find((card) => !isArtCard(card) && isPrinting(card, asked));
    };
    return (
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
  const own = [card.name, ...card.name.split(' // ')].map(nameKey);
  return names.some((name) => own.includes(nameKey(name)));
}
