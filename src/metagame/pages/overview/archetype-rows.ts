import { type CardLike, type CardStats, isBasicLand, sortColors } from '#cards/core/pure';
import { zoneOf } from '#decks/core/pure';
import type { MetagameArchetype } from '#metagame/core/pure';
import { Sort, Strings } from '#util';
import { dominantCards } from '../shared/dominant-cards';

export const SORT_MODES = [
  'name: a-z',
  'percent',
  'price: high to low',
  'price: low to high',
  'my price: high to low',
  'my price: low to high',
];

const SIGNATURE_CARDS = 3;

export interface ArchetypeRow extends MetagameArchetype {
  /** Its signature cards, as entries of the example deck. */
  topCards: CardLike[];
  /** Its name and those of its cards, on one line. */
  searchText: string;
  priceStats?: CardStats;
}

/** By archetype id. */
export type ArchetypePrices = ReadonlyMap<string, CardStats>;

/** Works out, once for each format, all that depends on neither filter nor order. Sorted by name. */
export function toArchetypeRows(archetypes: readonly MetagameArchetype[]): ArchetypeRow[] {
  const dominant = dominantCards(archetypes, 'name');
  const rows = archetypes.map((archetype) => {
    const colors = sortColors(archetype.colors).filter((color) => color !== 'C');
    return {
      ...archetype,
      colors: colors.length ? colors : ['C'],
      topCards: getTopCards(archetype, dominant),
      searchText: [archetype, ...(archetype.cards ?? [])].map(({ name }) => name).join(' '),
    };
  });
  return Sort.asc(rows, ({ name }) => name);
}

/** The rows that match the term, with their prices, in the order of the mode. */
export function visibleRows(
  rows: readonly ArchetypeRow[],
  term: string,
  mode: string,
  prices: ArchetypePrices | undefined,
): ArchetypeRow[] {
  const pattern = Strings.generateFuzzyRegex(term);
  const matching = rows
    .filter(({ searchText }) => !term || searchText.search(pattern) >= 0)
    .map((row) => ({ ...row, priceStats: prices?.get(row.id) }));
  const priceOf = ({ priceStats }: ArchetypeRow) => priceStats?.prices.low;
  if (mode.endsWith('price: high to low')) return Sort.desc(matching, priceOf);
  if (mode.endsWith('price: low to high')) return Sort.asc(matching, priceOf);
  return mode === 'percent' ? Sort.desc(matching, ({ percentage }) => percentage) : matching;
}

function getTopCards(
  { example, cards = [] }: MetagameArchetype,
  dominant: ReadonlySet<string | undefined>,
): CardLike[] {
  const main = new Map(zoneOf(example, 'main').map((entry: CardLike) => [entry.name, entry]));
  return cards
    .filter((card) => card.name && !isBasicLand(card) && !dominant.has(card.name))
    .sort((a, b) => b.percent - a.percent || b.quantity - a.quantity)
    .flatMap(({ name }) => main.get(name) ?? [])
    .slice(0, SIGNATURE_CARDS);
}
