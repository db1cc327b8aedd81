/*
 * Holds the fixed lookup data on mana colours and lands: the colour codes, the basic land name for
 * each, and tables keyed by card name that tell which colours a card can fetch or make. It is all
 * built once, as the module loads, so the order of declarations counts: the code lists come first
 * and later tables draw on them. Importers share the same instances, which the read-only types
 * keep them from changing.
 */
import type { ColorCode } from '../records';

export const FIVE_COLORS: readonly ColorCode[] = ['W', 'U', 'B', 'R', 'G'];
export const ALL_CODES: readonly ColorCode[] = ['C', ...FIVE_COLORS];

/**
 * The Record type makes the compiler demand a land name for each ColorCode.
 */
export const BASIC_LAND_TYPES: Readonly<Record<ColorCode, string>> = {
  C: 'Wastes',
  U: 'Island',
  W: 'Plains',
  G: 'Forest',
  R: 'Mountain',
  B: 'Swamp',
};

export interface Fetcher {
  /** The basic land types that it finds, by their colours. */
  codes: readonly ColorCode[];
  /** Whether it passes over lands that have the type without being basic. */
  basicOnly: boolean;
}

/**
 * The string "CWUBRG", so that a row with every code has the same one-letter form as "WR".
 */
const ANY = ALL_CODES.join('');

/**
 * Spreading the string gives one code per character: 'WR' becomes ['W', 'R']. The cast means that
 * the compiler won't notice a mistyped letter.
 */
function fetchers(basicOnly: boolean, table: Record<string, string>): [string, Fetcher][] {
  return Object.entries(table).map(([name, codes]) => [
    name,
    { codes: [...codes] as ColorCode[], basicOnly },
  ]);
}

/**
 * Keys are exact card names, capitals and punctuation included. A name listed in both groups would
 * keep just the later, `basicOnly` entry.
 */
export const FETCHERS: ReadonlyMap<string, Fetcher> = new Map([
  ...fetchers(false, {
    'Arid Mesa': 'WR',
    'Bad River': 'UB',
    'Bloodstained Mire': 'BR',
    'Burnished Hart': ANY,
    'Flood Plain': 'WU',
    'Flooded Strand': 'WU',
    Grasslands: 'GW',
    'Marsh Flats': 'WB',
    'Misty Rainforest': 'GU',
    'Mountain Valley': 'RG',
    'Polluted Delta': 'UB',
    'Rocky Tar Pit': 'BR',
    'Scalding Tarn': 'UR',
    'Verdant Catacombs': 'GB',
    'Windswept Heath': 'GW',
    'Wooded Foothills': 'GR',
  }),
  ...fetchers(true, {
    'Bant Panorama': 'GWU',
    'Esper Panorama': 'BWU',
    'Grixis Panorama': 'BRU',
    'Jund Panorama': 'BRG',
    'Naya Panorama': 'GRW',
    'Bountiful Landscape': 'GUR',
    'Contaminated Landscape': 'WUB',
    'Deceptive Landscape': 'WBG',
    'Foreboding Landscape': 'BUG',
    'Perilous Landscape': 'URW',
    'Seething Landscape': 'UBR',
    'Shattered Landscape': 'RWB',
    'Sheltering Landscape': 'RGW',
    'Tranquil Landscape': 'GWU',
    'Twisted Landscape': 'BRG',
    'Ash Barrens': ANY,
    'Escape Tunnel': ANY,
    'Evolving Wilds': ANY,
    'Fabled Passage': ANY,
    'Khalni Heart Expedition': ANY,
    'Myriad Landscape': ANY,
    'Prismatic Vista': ANY,
    'Sakura-Tribe Elder': ANY,
    'Terramorphic Expanse': ANY,
    'Thawing Glaciers': ANY,
  }),
]);

/** Lands that make any colour, but only for creatures. */
export const CREATURE_TYPE_LANDS: ReadonlySet<string> = new Set([
  'Ally Encampment',
  'Cavern of Souls',
  'Crucible of the Spirit Dragon',
  'Eldrazi Temple',
  'Haven of the Spirit Dragon',
  'Primal Beyond',
  'Sliver Hive',
  'Unclaimed Territory',
]);

const FIVE_COLOR_LANDS = [
  'City of Brass',
  'Forbidden Orchard',
  'Forsaken City',
  'Gemstone Mine',
  'Glimmervoid',
  'Grand Coliseum',
  'Mana Confluence',
  'Rainbow Vale',
  'Rupture Spire',
  'Spire of Industry',
  'Thran Quarry',
  'Transguild Promenade',
  'Undiscovered Paradise',
];

/**
 * `as const` keeps each row a pair, which the Map constructor needs.
 */
export const FIXED_COLOR_LANDS: ReadonlyMap<string, readonly ColorCode[]> = new Map([
  ['Urborg, Tomb of Yawgmoth', ['B']],
  ...FIVE_COLOR_LANDS.map((name) => [name, FIVE_COLORS] as const),
]);
