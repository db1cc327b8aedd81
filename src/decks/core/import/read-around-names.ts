import type { Card, SearchOptions } from '#cards/core/pure';
import { Arrays } from '#util';
import type { CardLookup } from './card-lookup';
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
import { letterKey, NameIndex } from './name-index';
import { NAMES_PER_SEARCH } from './search-names';
import { searchSideBySide } from './search-side-by-side';
import { cardsOfSet } from './set-names';

/** A name begins at one of the first words, and is no longer than this. */
const FIRST_WORDS = 4;
const MOST_WORDS = 9;
/** More lines in a form that no pattern reads are hardly a list of cards. */
const MOST_LINES = 1000;
const EDGES = /^[^\p{L}\d"]+|[^\p{L}\d!?"]+$/gu;

/** A line, cut around the longest card's name in it. */
interface CutLine {
  line: ParsedLine;
  name: string;
  before: string;
  after: string;
}

/**
 * Reads lines in forms that no pattern knows, such as "4 Stk. Opt" or "XLN 65 Opt x4": looks for the
 * names in them, and takes what stands around these for copies, printings and details. Gives back the
 * printings. A word that no other line has there may belong to the name, so such a line is left alone.
 */
export async function readAroundNames(
  lines: readonly ParsedLine[],
  lookup: CardLookup,
): Promise<Card[]> {
  if (lines.length > MOST_LINES) return [];
  const texts = lines.map(({ text }) => withoutPrices(text.join(' ')).trim());
  const parts = texts.map(partsOf);
  const search = (names: string[], options: SearchOptions) =>
    searchSideBySide(Arrays.chunk([...new Set(names)], NAMES_PER_SEARCH), (some) =>
      lookup.findTexts('~:^name', some, options),
    );
  const named = await search(parts.flat(), { unique: true, select: ['name'] });
  const names = new Set(named.flatMap(({ name }) => [name, ...name.split(' // ')].map(letterKey)));
  const cuts = lines.flatMap((line, at): CutLine[] => {
    const name = parts[at]?.find((part) => names.has(letterKey(part)));
    if (!name) return [];
    const [before = '', ...rest] = texts[at]?.split(name) ?? [];
    return [{ line, name, before, after: rest.join(name) }];
  });
  const found = await search(
    cuts.map(({ name }) => name),
    { unique: false },
  );
  const printings = new NameIndex(found, { firstFaceOnly: true });
  const units = cuts.map((cut) => unitsIn(cut, printings.best(cut.name)));
  const usual = Arrays.toDictionaryTable(
    units.flatMap((words) => [...new Set(words)]),
    String,
  );
  const isUsual = (word: string) => (usual[word]?.length ?? 0) > Math.max(1, cuts.length / 3);
  for (const [at, cut] of cuts.entries()) {
    const { line, before, after } = cut;
    const isRead = !!units[at]?.every(isUsual);
    if (isRead) readCut(cut, printings.best(cut.name));
    // "two Opt", "Opt x three"
    const [word] = /\d/.test(before + after) ? [] : (units[at] ?? []);
    if (isRead && word) addWarning(line, `Please check the copies: '${word}' was not read.`);
    if (!isRead || word) line.isUnsure = true;
  }
  return found;
}

/** The stretches of a line that may be a name, the longest first. */
function partsOf(text: string): string[] {
  const words = text.split(/\s+/);
  const starts = words.slice(0, FIRST_WORDS).flatMap((word, at) => (/\p{L}/u.test(word) ? at : []));
  const parts = starts.flatMap((start) =>
    words.slice(start, start + MOST_WORDS).map((_, length) =>
      words
        .slice(start, start + length + 1)
        .join(' ')
        .replace(EDGES, ''),
    ),
  );
  return [...new Set(parts)]
    .filter((part) => /\p{L}{2}/u.test(part))
    .sort((one, other) => other.length - one.length);
}

/** The words beside a name that say nothing of the copies or the set: "Stk.", "copies of". */
function unitsIn({ before, after }: CutLine, cards: readonly Card[]): string[] {
  const [ofSet] = cardsOfSet(cards, [`${before} ${after}`]);
  const setWords = comparable(`${ofSet?.set_name} ${ofSet?.set_code}`).split(/\P{L}+/u);
  const words = `${before} ${after}`.match(/\p{L}+/gu) ?? [];
  const others = words.filter((word) => !/^[A-Z]{1,5}$/.test(word) && !readFinish(word));
  return others.map(comparable).filter((word) => !setWords.includes(word));
}

function readCut({ line, name, before, after }: CutLine, cards: readonly Card[]): void {
  const beside = `${before} ${after}`;
  const ofSet = cardsOfSet(cards, [beside]);
  const code = ofSet[0]?.set_code ?? '#';
  const [, number = ''] = new RegExp(`(?:#|\\b${code})\\W{0,3}(\\d+)\\b`, 'i').exec(beside) ?? [];
  const ofNumber = ofSet.find((card) => card.collector_number === readCollectorNumber(number));
  // "Modern Horizons 3" counts nothing.
  const unnamed = beside.toLowerCase().replace(comparable(ofSet[0]?.set_name), '');
  const others = ofNumber ? unnamed.replace(new RegExp(`${number}\\b`), '') : unnamed;
  const count = /(?<![\p{L}\d]|\d[.,])(?:[x×]\s?)?([1-9]\d?)(?!\d)/iu.exec(others)?.[1] ?? 1;
  // A small letter alone is rather a unit: "6,52 e/kpl".
  const words = (beside.match(/(?<![\p{L}\d])\p{L}+(?![\p{L}\d])/gu) ?? []).filter(
    (word) => !/^\p{Ll}$/u.test(word),
  );
  const { parsed } = line;
  const condition = words.map(readCondition).find(Boolean);
  const language = words
    .filter((word) => /^[A-Z]{2}$|^\p{L}{3}/u.test(word))
    .map(readLanguage)
    .find(Boolean);
  // That was said of the name as it was read before.
  delete line.warning;
  Object.assign(parsed, {
    name: comparable(name),
    quantity: Number(count),
    set_code: comparable(ofSet[0]?.set_code) || parsed.set_code,
    set_name: '',
    collector_number: comparable(ofNumber?.collector_number),
    details: {
      finish: words.map(readFinish).find(Boolean) ?? 'nonfoil',
      ...(condition && { condition }),
      ...(language && { language }),
    },
  });
}
