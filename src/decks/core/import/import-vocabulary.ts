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

/** What an entry's details can be, as the guide of the import lists it. */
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
  VALUES_DETAILS_LANGUAGE: Object.keys(LANGUAGE_NAMES),
  VALUES_DETAILS_SIGNING: ['Signed', 'Not Signed', 'Sent', 'Received'],
} as const;
