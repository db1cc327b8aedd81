import {
  addCardTo,
  type Card,
  type CardListCard,
  isSamePrintingAndDetails,
  type SearchOptions,
} from '#cards/core/pure';
import { Arrays } from '#util';
import { type CardLookup, joinCodes, NO_TOKENS_OR_ART } from './card-lookup';
import { addWarning, fallbackWarning, setResult } from './card-matches';
import {
  createImportResult,
  type ImportResult,
  isParsedLine,
  type ParsedLine,
} from './import-result';
import { comparable } from './import-texts';
import { isArtCard, NameIndex, nameKey } from './name-index';
import { readTextList } from './read-text-list';
import { searchSideBySide } from './search-side-by-side';

const NAME_KEY = '~:^name';
/** More than any deck has. All names travel again with each page, so a collection goes in parts. */
const NAMES_PER_SEARCH = 250;
const PRINTINGS_PER_LINE = 5;
const LONG_NAME = 50;
const MAX_COMMAS = 3;
/** Beyond this, and with fewer hits than misses, the text is hardly a list of cards. */
const TOLERATED_MISSES = 5;

/** Reads a list of one card per line. The options choose among the printings of a bare name. */
export async function parseText(
  text: string,
  lookup: CardLookup,
  options?: SearchOptions,
): Promise<ImportResult> {
  const { lines, alternates } = readTextList(text);
  const cardLines = lines.filter(isParsedLine);
  const names = [...new Set([...cardLines.map(({ parsed }) => parsed.name), ...alternates])];

  const linesByName = Arrays.toDictionaryTable(cardLines, ({ parsed }) => parsed.name);
  const parts = Arrays.chunk(names.filter(searchTextOf), NAMES_PER_SEARCH);
  const found = await searchSideBySide(parts, (part) => {
    const asking = part.flatMap((name) => linesByName[name] ?? []);
    const lineCount = asking.length + lines.length - cardLines.length;
    return searchNames(part, asking, lineCount, lookup, options);
  });

  const finder = new LineCardFinder(found, lookup);
  const unmatched = await finder.match(cardLines);
  const standAlone = new Set(alternates);
  const retried = await finder.match(unmatched.filter(({ parsed }) => standAlone.has(parsed.name)));
  const cards = addUp(cardLines);
  return createImportResult({
    type: cards.length ? 'text' : 'unknown',
    lines,
    cards,
    failures: unmatched.filter(({ card }) => !card).map(({ parsed }) => parsed.name),
    warnings: retried.map(({ parsed }) => parsed.name),
  });
}

/** What to search for a name; nothing for what looks like a sentence or a rule. */
function searchTextOf(name: string): string {
  // The two faces of a card together can be as long as a sentence.
  const [text = ''] = name.length < LONG_NAME ? [name] : name.split(' // ');
  const looksLikeName =
    text.length < LONG_NAME && text.split(',').length <= MAX_COMMAS + 1 && /\w/.test(text);
  return looksLikeName ? text : '';
}

/** The printings that the lines ask for, then one for each name that is left, then tokens. */
async function searchNames(
  names: string[],
  lines: ParsedLine[],
  lineCount: number,
  lookup: CardLookup,
  options?: SearchOptions,
): Promise<Card[]> {
  const search = (some: string[], conditions: SearchOptions) =>
    lookup.findTexts(NAME_KEY, some.map(searchTextOf), conditions);
  const asked = lines.map(({ parsed }) => parsed);
  const printing = {
    set_code: joinCodes(asked.map(({ set_code }) => set_code)),
    collector_number: joinCodes(asked.map(({ collector_number }) => collector_number)),
    multiverse_ids: joinCodes(asked.flatMap(({ multiverse_ids }) => multiverse_ids)) || undefined,
  };
  const allPrintings = { unique: false, limit: PRINTINGS_PER_LINE * lineCount };
  const base = {
    games: 'paper',
    oversized: 'no',
    ...options,
    unique: true,
    limit: lineCount,
    select: lookup.cache.fields,
  };

  // Bare names ask for no printing, and every printing of each would be several times the reply.
  const asksForPrintings = Object.values(printing).some(Boolean);
  const printings = asksForPrintings ? await search(names, { ...printing, ...allPrintings }) : [];
  const left = namesWithout(printings, names);
  const cards = await search(left, { ...base, ...NO_TOKENS_OR_ART });
  const tokens = await search(names, { ...base, layout: 'token' });
  const found = [...printings, ...cards, ...tokens];
  // Some cards exist only in digital games, or in no printing that the options allow.
  if (!asksForPrintings) found.push(...(await search(namesWithout(found, names), allPrintings)));
  lookup.cache.put(found);
  return found;
}

function namesWithout(cards: Card[], names: string[]): string[] {
  const found = new Set(
    cards.filter((card) => !isArtCard(card)).map(({ name }) => comparable(name)),
  );
  return names.filter((name) => !found.has(name));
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

  /** Gives back the lines that found no card. */
  async match(lines: ParsedLine[]): Promise<ParsedLine[]> {
    const misses: ParsedLine[] = [];
    let hits = 0;
    let hopeless = false;
    for (const line of lines) {
      const card = this.choosePrinting(line) ?? (await this.lookUp(line.parsed.name, hopeless));
      if (card) {
        setResult(line, card);
        if (!bearsName(card, line.parsed.name)) addWarning(line, `Found: '${card.name}'`);
        hits++;
      } else misses.push(line);
      hopeless ||= misses.length > TOLERATED_MISSES && misses.length > hits;
    }
    return misses;
  }

  private choosePrinting(line: ParsedLine): Card | undefined {
    const { name, set_code, collector_number, multiverse_ids = [] } = line.parsed;
    const printings = this.byName.all(name);
    const namesPrinting = !!set_code || multiverse_ids.length > 0;
    const inSet = (card: Card) => comparable(card.set_code) === set_code;
    const hasNumber = (card: Card) => comparable(card.collector_number) === collector_number;
    const fallBack = (using: string, fits: (card: Card) => boolean) => {
      line.warning = fallbackWarning(using);
      return printings.find((card) => !isArtCard(card) && fits(card));
    };
    return (
      printings.find(
        (card) =>
          (namesPrinting || !isArtCard(card)) &&
          (!set_code || inSet(card)) &&
          (!collector_number || hasNumber(card)) &&
          multiverse_ids.every((id) => card.multiverse_ids?.includes(id)),
      ) ??
      (collector_number ? fallBack('name and collector number', hasNumber) : undefined) ??
      (set_code ? fallBack('name and set code', inSet) : undefined) ??
      fallBack('name only', () => true)
    );
  }

  private async lookUp(name: string, withoutAsking: boolean): Promise<Card | null | undefined> {
    if (!withoutAsking && !this.lookedUp.has(name)) {
      const { doc } = await this.lookup.getCard(searchTextOf(name), { games: 'paper' });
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

function bearsName(card: Card, name: string): boolean {
  return [card.name, ...card.name.split(' // ')].map(nameKey).includes(nameKey(name));
}
