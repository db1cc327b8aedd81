import type { Card } from '#cards/core/pure';
import { Arrays } from '#util';
import type { CardLookup } from './card-lookup';
import { type ImportLine, isParsedLine, type ParsedLine } from './import-result';
import { comparable, setNamesOf } from './import-texts';
import { NameIndex } from './name-index';
import { NAMES_PER_SEARCH, PRINTINGS_PER_NAME, searchTextsOf } from './search-names';
import { searchSideBySide } from './search-side-by-side';
import { cardsOfSet, isOfSet } from './set-names';
import { readSection } from './sections';

/**
 * Below the name of a set, as in a list of boxes, stand its printings. Gives the lines that set where
 * it has their cards, and gives back these. Names of sets that stand behind their cards are no titles.
 */
export async function readSetTitles(
  lines: readonly ImportLine[],
  isCard: (line: ParsedLine) => boolean,
  lookup: CardLookup,
): Promise<Card[]> {
  const titled: [line: ParsedLine, title: string][] = [];
  const titles = new Set<string>();
  let title = '';
  for (const line of lines) {
    if (isParsedLine(line) && isCard(line)) {
      if (!titles.size) return [];
      if (title && !asksPrinting(line)) titled.push([line, title]);
    } else if (line.text.join('').trim()) {
      title = titleOf(line);
      if (title) titles.add(title);
    }
  }
  const names = [...new Set(titled.map(([{ parsed }]) => parsed.name))];
  const sets = [...titles].flatMap(namesInTitle).flatMap(setNamesOf);
  if (!names.length || !(await lookup.findTexts('set_name', sets, { limit: 1 })).length) return [];

  const found = await searchSideBySide(Arrays.chunk(names, NAMES_PER_SEARCH), (part) =>
    lookup.findTexts('~:^name', part.flatMap(searchTextsOf), {
      set_name: lookup.quote(sets),
      unique: false,
      limit: PRINTINGS_PER_NAME * part.length,
    }),
  );
  const index = new NameIndex(found, { firstFaceOnly: true });
  const isIn = (set: string, { parsed }: ParsedLine) =>
    index.best(parsed.name).some((card) => isOfSet(card, set));
  const byTitle = Arrays.toDictionaryTable(titled, ([, name]) => name);
  for (const [name, group] of Object.entries(byTitle)) {
    const below = group.map(([line]) => line);
    // "Blue legends" are rarely all from "Legends".
    const set = namesInTitle(name).find((part) => below.every((line) => isIn(part, line))) ?? name;
    for (const line of below) if (isIn(set, line)) line.parsed.set_name = set;
  }
  return found;
}

/** Gives lines the set that they name in words of their own: "Opt [Ixalan 2017]", "Opt (foil) - Ixalan". */
export async function readSetsBeside(
  lines: readonly ParsedLine[],
  lookup: CardLookup,
): Promise<Card[]> {
  const names = [...new Set(lines.map(({ parsed }) => parsed.name))];
  const found = await searchSideBySide(Arrays.chunk(names, NAMES_PER_SEARCH), (part) =>
    lookup.findTexts('~:^name', part.flatMap(searchTextsOf), { unique: false }),
  );
  const index = new NameIndex(found, { firstFaceOnly: true });
  for (const { parsed, text } of lines) {
    const cards = index.best(parsed.name);
    const written = text.join('');
    const name = comparable(cards[0]?.name);
    const at = written.toLowerCase().indexOf(name);
    // Codes are told by their capitals.
    const beside = at < 0 ? written : `${written.slice(0, at)} ${written.slice(at + name.length)}`;
    const [card] = cardsOfSet(cards, [beside]);
    if (card) parsed.set_name = comparable(card.set_name);
  }
  return found;
}

function asksPrinting({ parsed }: ParsedLine): boolean {
  const { set_code, set_name, multiverse_ids } = parsed;
  return !!(set_code || set_name || multiverse_ids?.length);
}

/** What a title may name: "Cards from Bloomburrow", "from Bloomburrow" or "Bloomburrow". */
function namesInTitle(title: string): string[] {
  return [title, title.replace(/^\p{L}+ /u, ''), title.replace(/^(?:\p{L}+ ){2}/u, '')];
}

/** "=== Bloomburrow (BLB) ===" gives "Bloomburrow", and "Creatures" nothing. */
function titleOf({ text }: ImportLine): string {
  const title = text.join('').replace(/^[^\p{L}\d]+|\s*[([].*$|[^\p{L}\d]+$/gu, '');
  return readSection(title) || !searchTextsOf(title).length ? '' : title;
}
