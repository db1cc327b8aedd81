import { LABELS_DETAILS as LABELS, LABELS_OPTIONAL, VALUES_DETAILS as VALUES } from '#decks/core';

/** A row of the guide's tables: the column, the labels that head it, and what it holds. */
export type ImportColumn = readonly [name: string, labels: string, description: string];

const list = (items: readonly string[]) => items.join(', ');
const valid = (subject: string, values: readonly string[]) =>
  `${subject} (Valid values: ${list(values)})`;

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
      list(LABELS_OPTIONAL.LABELS_OPTIONAL_ID),
      'The Scryfall ID or the Quivane ID of the printing, a UUID.',
    ],
    [
      'MTGO ID',
      list(LABELS_OPTIONAL.LABELS_OPTIONAL_MTGO_ID),
      "The Magic Online card ID (E.g. '54323').",
    ],
    [
      'Multiverse ID',
      list(LABELS_OPTIONAL.LABELS_OPTIONAL_MULTIVERSE_ID),
      "The Gatherer card ID (E.g. '485575').",
    ],
    [
      'Arena ID',
      list(LABELS_OPTIONAL.LABELS_OPTIONAL_ARENA_ID),
      "The Magic Arena card ID (E.g. '26483').",
    ],
  ],
};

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

export const DETAIL_COLUMNS: readonly ImportColumn[] = [
  [
    'Acquired Price',
    list(LABELS.LABELS_DETAILS_ACQUIRED_PRICE),
    'The price an individual card was or would be purchased at (Valid values: decimal or integer / numeric)',
  ],
  [
    'Acquired Date',
    list(LABELS.LABELS_DETAILS_ACQUIRED_DATE),
    'The date an individual card was or would be purchased at (Valid values: YYYY/MM/DD or ISO Date)',
  ],
  [
    'Altered',
    list(LABELS.LABELS_DETAILS_ALTERATION),
    valid('Whether or not a card is altered', VALUES.VALUES_DETAILS_ALTERATION),
  ],
  [
    'Condition',
    list(LABELS.LABELS_DETAILS_CONDITION),
    valid('The condition of an individual card', VALUES.VALUES_DETAILS_CONDITION),
  ],
  [
    'Language',
    list(LABELS.LABELS_DETAILS_LANGUAGE),
    valid('The language code of an individual card', VALUES.VALUES_DETAILS_LANGUAGE),
  ],
  ['Notes', list(LABELS.LABELS_DETAILS_NOTES), 'A text field for individual card notes'],
  [
    'Signed',
    list(LABELS.LABELS_DETAILS_SIGNING),
    valid('Whether or not a card is signed', VALUES.VALUES_DETAILS_SIGNING),
  ],
  [
    'Tags',
    list(LABELS.LABELS_DETAILS_TAGS),
    'A comma-separated list of tags for one card, the whole value in quotes (E.g. "ramp,draw,removal")',
  ],
];
