import type { Card, SearchOptions } from '#cards/core/pure';
import { type CardLookup, joinCodes, NO_TOKENS_OR_ART } from './card-lookup';
import type { ImportLineParsed, ParsedLine } from './import-result';
import { comparable, setNamesOf } from './import-texts';
import { BASIC_LAND } from './leaders';
import { NameIndex, namesIn } from './name-index';

const NAME_KEY = '~:^name';
/** More than any deck has. All names travel again with each page, so a collection goes in parts. */
export const NAMES_PER_SEARCH = 250;
export const PRINTINGS_PER_NAME = 5;
const LONG_NAME = 50;
const MAX_COMMAS = 3;

type PrintingKey = 'set_code' | 'set_name' | 'collector_number' | 'multiverse_ids';

/** What to search for a name; nothing for what looks like a sentence or a rule. */
export function searchTextsOf(written: string): string[] {
  return namesIn(written).flatMap((name) => {
    // The two faces of a card together can be as long as a sentence.
    const [text = ''] = name.length < LONG_NAME ? [name] : name.split(' // ');
    const looksLikeName =
      text.length < LONG_NAME && text.split(',').length <= MAX_COMMAS + 1 && /\w/.test(text);
    return looksLikeName ? text : [];
  });
}

/** The printings that the lines ask for, then one for each name that is left, then tokens. */
export async function searchNames(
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
  const searchGroup = async (asked: ParsedLine[], keys: PrintingKey[]) => {
    const valuesOf = (key: PrintingKey) =>
      key === 'set_name'
        ? lookup.quote(asked.flatMap(({ parsed }) => setNamesOf(parsed.set_name)))
        : joinCodes(asked.flatMap(({ parsed }) => [parsed[key]].flat()));
    const printing = Object.fromEntries(keys.map((key) => [key, valuesOf(key)]));
    const namesAsked = [...new Set(asked.map(({ parsed }) => parsed.name))];
    await search(namesAsked, { ...printing, ...allPrintings, force: true });
  };
  // Basic lands are in every set, so they are searched only in their own.
  const isLand = ({ parsed }: ParsedLine) => BASIC_LAND.test(parsed.name);
  const searchPrintings = async (asked: ParsedLine[], ...keys: PrintingKey[]) => {
    await searchGroup(
      asked.filter((line) => !isLand(line)),
      keys,
    );
    await searchGroup(asked.filter(isLand), keys);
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
  await searchPrintings(asking('set_name'), 'set_name');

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
export function isPrinting(card: Card, asked: Partial<ImportLineParsed>): boolean {
  const { set_code, collector_number, multiverse_ids = [] } = asked;
  return (
    (!set_code || comparable(card.set_code) === set_code) &&
    (!collector_number || comparable(card.collector_number) === collector_number) &&
    multiverse_ids.every((id) => card.multiverse_ids?.includes(id))
  );
}
