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
import { readTextList } from './read-text-list';
import { isPrinting, searchNames, searchTextsOf } from './search-names';
import { searchSideBySide } from './search-side-by-side';

/** More than any deck has. All names travel again with each page, so a collection goes in parts. */
const NAMES_PER_SEARCH = 250;
/** Beyond this, and with fewer hits than misses, the text is hardly a list of cards. */
const TOLERATED_MISSES = 5;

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
  const others = new Set<ImportLine>(alternates.filter((line) => !finder.matchExactly(line)));
  // Among names without a count, one that is no card is a mistake; among headings it is one more.
  // What ends a block of cards is no heading either.
  const areNames = others.size <= alternates.length / 2;
  const isCard = (line?: ImportLine) => !!line?.parsed && !others.has(line);
  for (const line of areNames ? [] : others) {
    const endsBlock =
      isCard(lines[line.number - 1]) && !lines[line.number + 1]?.text.join('').trim();
    if (!endsBlock) line.parsed = null;
  }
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

function markCommanders(lines: readonly ImportLine[], apart: readonly ParsedLine[][]): void {
  if (lines.some(({ role }) => role === 'commander')) return;
  // Some formats take commanders that aren't legendary.
  const canLead = (card?: Card) =>
    cardIsType(card, ['creature', 'planeswalker']) || isBackground(card);
  const leaders = apart.find((some) => some.every(({ card }) => canLead(card)));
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
