import { type Card, QueryParser, type SearchOptions } from '#cards/core/pure';
import { Arrays } from '#util';
import { type CardLookup, joinCodes } from '../card-lookup';
import type { ImportLineParsed } from '../import-result';
import { readSetCode } from '../import-texts';
import { IMPORT_LOOKUP_CHUNK } from '../import-vocabulary';
import { NameIndex, namesIn } from '../name-index';
import { searchSideBySide } from '../search-side-by-side';

const NAME_KEY = ':^~name';
const MULTIVERSE_LIMIT = 50 * IMPORT_LOOKUP_CHUNK;

const { sanitizeValue } = new QueryParser();

/** The printings that the rows may mean. Each step asks only for what the earlier ones left open. */
export async function fetchRowCards(
  rows: ImportLineParsed[],
  lookup: CardLookup,
  conditions: SearchOptions,
): Promise<Card[]> {
  const options = { ...conditions, select: lookup.cache.fields };
  const byTexts = { type: 'string', options } as const;
  const idOf = ({ id = '' }: ImportLineParsed) => sanitizeValue(id);

  const byId = await lookup.getPopulation(distinct(rows.map(idOf)), 'id', { options });
  const foundIds = new Set(byId.map(({ id }) => id));
  // The printing that one row's id has brought says nothing about another row of the same name.
  const open = rows.filter((row) => !foundIds.has(idOf(row)));

  const names = distinct(open.map(({ name }) => name));
  const rowsByName = Arrays.toDictionaryTable(open, ({ name }) => name);
  // The sets of these very names: those of a whole collection would bring every printing.
  const inSets = await searchSideBySide(Arrays.chunk(names, IMPORT_LOOKUP_CHUNK), async (group) => {
    const asking = group.flatMap((name) => rowsByName[name] ?? []);
    const set_code = joinCodes(asking.map((row) => readSetCode(row.set_code)));
    if (!set_code) return [];
    const inTheirSets = { ...byTexts, options: { ...options, set_code } };
    return lookup.getPopulation(group.flatMap(namesIn), NAME_KEY, inTheirSets);
  });
  const byName = new NameIndex(inSets);
  const left = names.filter((name) => !byName.best(name).length);
  const anywhere = await lookup.getPopulation(left.flatMap(namesIn), NAME_KEY, byTexts);
  let cards = [...byId, ...inSets, ...anywhere];

  const multiverseIds = distinct(
    open.flatMap((row) => row.multiverse_ids ?? []),
    cards.flatMap((card) => card.multiverse_ids ?? []),
  );
  cards = cards.concat(
    await lookup.getPopulation(multiverseIds, 'multiverse_ids', byTexts, MULTIVERSE_LIMIT),
  );

  const nameless = open.filter(({ name }) => !name);
  for (const key of ['mtgo_id', 'arena_id'] as const) {
    const numbers = distinct(nameless.map((row) => row[key]));
    cards = cards.concat(await lookup.getPopulation(numbers, key, { options }));
  }
  lookup.cache.put(cards);
  return cards;
}

/** Each value once, without the empty ones and those already found. */
function distinct<Value>(values: Value[], found: Value[] = []): Value[] {
  const known = new Set(found);
  return [...new Set(values)].filter((value) => value && !known.has(value));
}
