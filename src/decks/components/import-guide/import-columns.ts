/*
 * Holds the rows of the import guide as plain data, which the guide component renders and the spec
 * feeds to the CSV parser. The labels of a row are one string separated by a comma and a space,
 * because the spec splits on exactly that. A label added here therefore has to be one that the
 * parser maps to the same field as its neighbours.
 */
import { VALUES_DETAILS as VALUES } from '#decks/core';

/** A row of the guide's tables: the column, the labels that head it, and what it holds. */
export type ImportColumn = readonly [name: string, labels: string, description: string];

/**
 * Appends the accepted values to a description: a subject `Condition` with `a` and `b` gives
 * `Condition (Valid values: a, b)`. It is a `const` that runs while the module loads, so it must
 * stay above `DETAIL_COLUMNS`.
 */
const valid = (subject: string, values: readonly string[]) =>
  `${subject} (Valid values: ${values.join(', ')})`;

/**
 * Quantity and Name have to remain the first two rows, since the spec cuts them off by position
 * and tests the rest.
 */
export const REQUIRED_COLUMNS: readonly ImportColumn[] = [
  [
    'Quantity',
    'quantity, copies, amount, total, count',
    "The number of cards on the current line / entry. (E.g. '4' or '1')",
  ],
  ['Name', 'name, names, card, cards, card name', 'The name of the card (in English).'],
  [
    'Set / Version',
    'set, version, setname, set name, edition, expansion',
    'The expansion of the card (E.g. \'Limited Edition Alpha\'). A "Set Code" column is accepted in its place.',
  ],
];

/**
 * Shared by both kinds of list. Decks show these two rows after Zone, binders show them first.
 */
const PRINTING_COLUMNS: readonly ImportColumn[] = [
  [
    'Collector Number',
    'number, collector number, card number, set number',
    "The collector ID displayed at the bottom of each card (E.g. '356').",
  ],
  [
    'Set Code / Version Code',
    'code, setcode, set code, set id, edition code, expansion code',
    "The printing / expansion edition shortcode. (E.g. 'stx' for 'Strixhaven')",
  ],
];

/**
 * A deck gets 3 rows, Zone and the two shared ones. A binder gets 6, the shared ones and four
 * kinds of id. The `Record` type makes the compiler ask for an entry for both kinds.
 */
export const IDENTIFYING_COLUMNS: Record<'deck' | 'binder', readonly ImportColumn[]> = {
  deck: [
    [
      'Zone',
      'zone, main, maindeck, sb, side, sideboard',
      "Whether or not the card is in the specified zone. (Valid values: 'main', 'sb', 'side', 'true', 'false', 1, 0, yes, no, y, n)",
    ],
    ...PRINTING_COLUMNS,
  ],
  binder: [
    ...PRINTING_COLUMNS,
    [
      'ID / Scryfall Id',
      'id, scryfall id, scryfall, quivane id',
      'The Scryfall ID or the Quivane ID of the printing, a UUID.',
    ],
    ['MTGO ID', 'mtgo, mtgo id, mtgo number', "The Magic Online card ID (E.g. '54323')."],
    ['Multiverse ID', 'multiverse, multiverse id, mvid', "The Gatherer card ID (E.g. '485575')."],
    ['Arena ID', 'arena, arena id, arena number', "The Magic Arena card ID (E.g. '26483')."],
  ],
};

/**
 * Kept apart from `DETAIL_COLUMNS` because the guide shows these rows to everyone, whatever their
 * access.
 */
export const FINISH_COLUMNS: readonly ImportColumn[] = [
  [
    'Finish',
    'finish',
    "The card finish: foil, nonfoil, or etched. (Valid values: 'foil', 'f', 'etched', 'e' -- 'nonfoil', 'no', 'n', _blank_)",
  ],
  [
    'Foil',
    'foil, is foil',
    "Whether or not the card is foil. (Valid values: 'f', 'true', yes, y, 1 -- 'false', no, n, 0, _blank_)",
  ],
  [
    'Etched',
    'etched, is etched',
    "Whether or not the card is etched foil. (Valid values: 'e', 'true', yes, y, 1 -- 'false', no, n, 0, _blank_)",
  ],
];

/**
 * The guide adds these rows only for users who may edit card details. Where a description is built
 * with `valid`, its values come from the shared constants, so the text follows when a value is
 * added there. The remaining descriptions are written by hand and need changing here.
 */
export const DETAIL_COLUMNS: readonly ImportColumn[] = [
  [
    'Acquired Price',
    'acquired price, purchase price, purchase amount',
    'The price an individual card was or would be purchased at (Valid values: decimal or integer / numeric)',
  ],
  [
    'Acquired Date',
    'acquired date, purchase date, purchased on',
    'The date an individual card was or would be purchased at (Valid values: YYYY/MM/DD or ISO Date)',
  ],
  [
    'Altered',
    'alteration, altered, alter, is altered',
    valid('Whether or not a card is altered', VALUES.VALUES_DETAILS_ALTERATION),
  ],
  [
    'Condition',
    'condition, quality',
    valid('The condition of an individual card', VALUES.VALUES_DETAILS_CONDITION),
  ],
  [
    'Language',
    'lang, language',
    valid('The language code of an individual card', VALUES.VALUES_DETAILS_LANGUAGE),
  ],
  ['Notes', 'notes, description, memo', 'A text field for individual card notes'],
  [
    'Signed',
    'signing, signed, is signed',
    valid('Whether or not a card is signed', VALUES.VALUES_DETAILS_SIGNING),
  ],
  [
    'Tags',
    'tags, labels',
    'A comma-separated list of tags for one card, the whole value in quotes (E.g. "ramp,draw,removal")',
  ],
];
