import type { Nil } from '#util';

/** The words that stand for each field in a search. `is` and `not` ask for traits instead. */
export const KEYWORDS_BY_PATH: Record<string, string> = {
  'tags.name': 'ta tag',
  'tags.group': 'tg',
  'tags.id': 'ti',
  colors: 'c color',
  color_identity: 'ci i identity',
  collector_number: 'cn num number',
  'card_faces.cmc': 'cmc mv mana_value',
  foil: 'f',
  full_art: 'fa',
  frame_effects: 'fe',
  frame: 'fr',
  finishes: 'finish',
  games: 'g',
  legalities: 'l legal legality format formats',
  lang: 'lang language',
  layout: 'la',
  is: 'is',
  not: 'not',
  mana_cost: 'm mc mana',
  name: 'n',
  nonfoil: 'nf',
  story_spotlight: 'ss',
  textless: 'tl',
  variation: 'v',
  'card_faces.artist': 'a artist artists',
  'card_faces.loyalty': 'lo loy loyalty',
  'card_faces.power': 'po pow power',
  'card_faces.toughness': 'to tou toughness',
  rarity: 'r rarity rarities',
  reserved: 'rl',
  reprint: 'rp',
  set_code: 'e ed edition s set sets sc code',
  set_name: 'sn setname',
  'card_faces.type_line': 't type',
  'card_faces.types': 'types',
  'card_faces.supertypes': 'sup super supertype supertypes',
  'card_faces.subtypes': 'sub subtype subtypes',
  keywords: 'k keyword keywords',
  'card_faces.oracle_text': 'o oracle_text text',
  'card_faces.watermark': 'w watermark',
  'prices.tcgplayer.prices.directlow': 'direct',
  'prices.tcgplayer.prices.low': 'low',
  'prices.tcgplayer.prices.market': 'market pr price',
  'prices.tcgplayer.prices.mid': 'mid',
  'prices.tcgplayer.prices.high': 'high',
  'prices.tcgplayer.prices_foil.directlow': 'fdirect',
  'prices.tcgplayer.prices_foil.low': 'flow',
  'prices.tcgplayer.prices_foil.market': 'fmarket fpr fprice',
  'prices.tcgplayer.prices_foil.mid': 'fmid',
  'prices.tcgplayer.prices_foil.high': 'fhigh',
  'prices.scryfall.eur': 'eur euro',
  'prices.scryfall.tix': 'tix',
  'prices.scryfall.tix_foil': 'ftix',
};

const PATHS = new Map(
  Object.entries(KEYWORDS_BY_PATH).flatMap(([path, keywords]) =>
    keywords.split(' ').map((keyword) => [keyword, path]),
  ),
);

/** Whether a word in front of a colon names a field, by its keyword or its path. */
export function isSearchProperty(word: string): boolean {
  const name = word.trim().toLowerCase();
  return PATHS.has(name.replace(/[^\w-]/g, '')) || Object.hasOwn(KEYWORDS_BY_PATH, name);
}

/** Puts the field path in place of a keyword, behind any modifiers: "!t" is "!card_faces.type_line". */
export function expandSearchProperty(property: string | Nil): string {
  const text = property?.trim().toLowerCase() ?? '';
  const start = text.search(/\w/);
  const path = PATHS.get(text.slice(start).replace(/[^\w-]/g, ''));
  return path ? text.slice(0, start) + path : text;
}
