import { type Card, QueryParser, type SearchOptions } from '#cards/core/pure';
import { type CardLookup, joinCodes } from '../card-lookup';
import type { ImportLineParsed } from '../import-result';
import { comparable } from '../import-texts';
import { IMPORT_LOOKUP_CHUNK } from '../import-vocabulary';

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
  let cards: Card[] = [];
  const fetch = async (...request: Parameters<CardLookup['getPopulation']>) => {
    cards = cards.concat(await lookup.getPopulation(...request));
  };
  const missing = <Value>(values: (Value | undefined)[], valuesOf: (card: Card) => Value[]) => {
    const found = new Set(cards.flatMap(valuesOf));
    return [...new Set(values)].filter((value): value is Value => !!value && !found.has(value));
  };

  const ids = rows.map(({ id = '' }) => sanitizeValue(id));
  await fetch([...new Set(ids)].filter(Boolean), 'id', { options });

  const names = rows.map(({ name }) => name);
  const missingNames = () => missing(names, ({ name }) => [name, ...name.split(' // ', 1)]);
  const set_code = joinCodes(rows.map((row) => comparable(row.set_code)));
  if (set_code) {
    await fetch(missingNames(), NAME_KEY, { type: 'string', options: { ...options, set_code } });
  }
  await fetch(missingNames(), NAME_KEY, { type: 'string', options });

  const multiverseIds = missing(
    rows.flatMap((row) => row.multiverse_ids ?? []),
    (card) => card.multiverse_ids ?? [],
  );
  await fetch(multiverseIds, 'multiverse_ids', { type: 'string', options }, MULTIVERSE_LIMIT);

  const nameless = rows.filter(({ name }) => !name);
  for (const key of ['mtgo_id', 'arena_id'] as const) {
    await fetch([...new Set(nameless.map((row) => row[key]))], key, { options });
  }
  lookup.cache.put(cards);
  return cards;
}
