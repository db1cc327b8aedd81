import { getAllColorIdentities, getPropDistribution, getTypeDistribution } from '#cards/core/pure';
import { getDeckAverageCMC, type PopulatedDeckCard } from '#decks/core/pure';
import { Arrays } from '#util';

export interface Tally {
  name: string;
  count: number;
}

/** The figures in the header and the footer of the deck graphic. */
export interface GraphicStats {
  /** "0" if there is one, "1" to "5", and "6+" if there is one; each with its percentage of all. */
  manaValues: (Tally & { percent: number })[];
  /** The mean mana value, as the deck's header has it: without lands. */
  average: number;
  rarities: Tally[];
  types: Tally[];
  colors: string[];
}

const RARITIES = ['Common', 'Uncommon', 'Rare', 'Mythic'];
const TYPES = ['Creature', 'Instant', 'Sorcery', 'Artifact', 'Enchantment', 'Planeswalker', 'Land'];
const TOP_VALUE = 6;

export function graphicStats(main: PopulatedDeckCard[]): GraphicStats {
  const counts = new Array<number>(TOP_VALUE + 1).fill(0);
  for (const [value, count] of Object.entries(getPropDistribution(main, { faceprop: 'cmc' }))) {
    counts[Math.min(Math.max(Math.floor(Number(value)) || 0, 0), TOP_VALUE)]! += count;
  }
  const total = Arrays.sum(counts) || 1;
  const colors = getAllColorIdentities(main, { fallbackToColorless: true });
  return {
    manaValues: counts.flatMap((count, value) => {
      if (!count && (value === 0 || value === TOP_VALUE)) return [];
      const name = value === TOP_VALUE ? `${value}+` : `${value}`;
      return { name, count, percent: (100 * count) / total };
    }),
    average: getDeckAverageCMC({ main }),
    rarities: talliesOf(RARITIES, getPropDistribution(main, { prop: 'rarity' })),
    types: talliesOf(TYPES, getTypeDistribution(main, 'types')),
    colors: colors.map(({ code }) => code),
  };
}

function talliesOf(names: string[], counts: Record<string, number>): Tally[] {
  return names.map((name) => ({ name, count: counts[name] ?? 0 })).filter(({ count }) => count > 0);
}
