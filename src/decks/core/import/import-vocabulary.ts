import { LANGUAGE_NAMES } from '#cards/core/pure';

export const IMPORT_NOTE_MARKER = '** NOTE **';
/** The values that one request looks up. */
export const IMPORT_LOOKUP_CHUNK = 50;
/** The share of a column's values that must be exceeded for it to be taken for a field. */
export const IMPORT_COLUMN_MATCH_RATIO = 0.7;

/** The applications whose files are rewritten before they are read. */
export const IMPORT_SOURCE_NAMES = {
  DECKED_BUILDER: 'Decked Builder',
  DRAGON_SHIELD: 'Dragon Shield',
  ECHO_MTG: 'EchoMTG',
  HELVAULT: 'Helvault',
  TCGPLAYER: 'TCGplayer',
} as const;

export const LABELS_REQUIRED = {
  LABELS_NAME: ['name', 'names', 'card', 'cards', 'card name', 'simple name'],
  LABELS_QUANTITY: ['quantity', 'qty', 'copies', 'amount', 'total', 'count'],
  LABELS_SET_CODE: ['code', 'edition code', 'expansion code', 'setcode', 'set code', 'set id'],
  LABELS_SET_NAME: ['edition', 'expansion', 'set', 'version', 'setname', 'set name'],
} as const;

export const LABELS_OPTIONAL = {
  LABELS_OPTIONAL_ARENA_ID: ['arena', 'arena id', 'arena number'],
  LABELS_OPTIONAL_COLLECTOR_NO: [
    'number',
    'collector number',
    'collectors number',
    "collector's number",
    'card number',
    'set number',
  ],
  LABELS_OPTIONAL_ID: ['id', 'scryfall id', 'scryfall', 'quivane id'],
  LABELS_OPTIONAL_MTGO_ID: ['mtgo', 'mtgo id', 'mtgo number'],
  LABELS_OPTIONAL_MULTIVERSE_ID: ['multiverse', 'multiverse id', 'mvid'],
  LABELS_OPTIONAL_TCGPLAYER_ID: ['product id'],
} as const;

export const LABELS_ZONE_MAIN: readonly string[] = ['main', 'maindeck'];
export const LABELS_ZONE_SIDEBOARD: readonly string[] = ['sb', 'side', 'sideboard'];
export const LABELS_ZONE: readonly string[] = [
  'zone',
  ...LABELS_ZONE_MAIN,
  ...LABELS_ZONE_SIDEBOARD,
];

/** An export heads each detail with its first label. */
export const LABELS_DETAILS = {
  LABELS_DETAILS_FOIL: ['foil', 'is foil', 'foiled'],
  LABELS_DETAILS_ETCHED: ['etched', 'is etched'],
  LABELS_DETAILS_ACQUIRED_PRICE: ['acquired price', 'purchase price', 'purchase amount'],
  LABELS_DETAILS_ACQUIRED_DATE: ['acquired date', 'purchase date', 'purchased on'],
  LABELS_DETAILS_ALTERATION: ['alteration', 'altered', 'alter', 'is altered'],
  LABELS_DETAILS_CONDITION: ['condition', 'quality'],
  LABELS_DETAILS_FINISH: ['finish', 'treatment'],
  LABELS_DETAILS_LANGUAGE: ['lang', 'language'],
  LABELS_DETAILS_NOTES: ['notes', 'description', 'memo'],
  LABELS_DETAILS_SALE_PRICE: ['price sale', 'sale price', 'sell price'],
  LABELS_DETAILS_SIGNING: ['signing', 'signed', 'is signed'],
  LABELS_DETAILS_TAGS: ['tags', 'labels'],
} as const;

export const VALUES_DETAILS = {
  VALUES_DETAILS_ALTERATION: ['Altered', 'Not Altered', 'Sent', 'Received'],
  VALUES_DETAILS_CONDITION: [
    'Mint',
    'Near Mint',
    'Slightly Played',
    'Moderately Played',
    'Heavily Played',
    'Damaged',
  ],
  VALUES_DETAILS_FINISH: ['foil', 'nonfoil', 'etched', 'e', 'f', 'n'],
  VALUES_DETAILS_LANGUAGE: Object.keys(LANGUAGE_NAMES),
  VALUES_DETAILS_SIGNING: ['Signed', 'Not Signed', 'Sent', 'Received'],
} as const;
