import type { Card } from '#cards/core/pure';
import type { CardLookup } from '../card-lookup';
import { comparable, readCollectorNumber, readSetCode } from '../import-texts';
import { BASIC_LAND } from '../leaders';
import { NameIndex } from '../name-index';
import { isOfSet } from '../set-names';
import type { CsvRow } from './csv-reader';
import { readName } from './csv-rows';

const SAMPLE = 30;
/** So many cards share a number with a column of other small numbers by mere chance. */
const CHANCE_HITS = 2;
const FIELDS = [
  ...['name', 'layout', 'set_code', 'set_name', 'collector_number', 'cmc'],
  ...['rarity', 'colors', 'released_at', 'card_faces'],
];
/** Where more cards differ, a column holds no fact about them. */
const MOST = 0.9;

export const SET_AND_NUMBER = /^([A-Z\d]{3,5})\W+(\d+\w?)$/;

export interface PrintingColumns {
  set_code: number;
  set_name: number;
  collector_number: number;
  /** Columns of other facts about the cards, whose numbers count no copies. */
  facts: number[];
}

type Test = (card: Card, cell: string) => boolean;

/** Finds the columns that hold the sets and numbers of the very cards beside them. */
export async function findPrintingColumns(
  rows: readonly CsvRow[],
  nameColumn: number,
  lookup: CardLookup,
): Promise<PrintingColumns> {
  const named = rows.flatMap((row) => {
    const name = readName(row[nameColumn]);
    return /\p{L}/u.test(name) && !BASIC_LAND.test(comparable(name)) ? { row, name } : [];
  });
  const sample = named.slice(0, SAMPLE);
  const index = new NameIndex(
    await lookup.findTexts(
      '~:^name',
      sample.map(({ name }) => name),
      { unique: false, select: FIELDS },
    ),
  );
  const known = sample
    .map(({ row, name }) => ({ row, cards: index.best(name) }))
    .filter(({ cards }) => cards.length);

  const others = (rows[0] ?? []).map((_, at) => at).filter((at) => at !== nameColumn);
  const columnsOf = (says: Test, byChance: number, share = 0.5) =>
    others
      .map((at) => {
        const filled = known.filter(({ row }) => row[at]);
        const hits = filled.filter(({ row, cards }) =>
          cards.some((card) => says(card, row[at] ?? '')),
        );
        return { at, hits: hits.length, isMost: hits.length > filled.length * share };
      })
      .filter(({ hits, isMost }) => isMost && hits > byChance)
      .sort((one, other) => other.hits - one.hits)
      .map(({ at }) => at);
  const numbers = columnsOf(
    (card, cell) => comparable(card.collector_number) === readCollectorNumber(cell),
    CHANCE_HITS,
  );
  // "XLN #65"
  const isPrinting = (card: Card, cell: string) => {
    const [, set, number] = SET_AND_NUMBER.exec(cell) ?? [];
    return (
      comparable(card.set_code) === readSetCode(set) &&
      card.collector_number === readCollectorNumber(number)
    );
  };
  return {
    set_code:
      columnsOf((card, cell) => comparable(card.set_code) === readSetCode(cell), 0)[0] ?? -1,
    set_name: columnsOf(isOfSet, 0)[0] ?? columnsOf(isPrinting, CHANCE_HITS)[0] ?? -1,
    collector_number: numbers[0] ?? -1,
    facts: columnsOf((card, cell) => factsOf(card).includes(comparable(cell)), CHANCE_HITS, MOST),
  };
}

/** What further columns may say of a card: its rarity, type, artist and the like. */
function factsOf({ cmc, rarity = '', colors = [], released_at = '', card_faces = [] }: Card) {
  const faces = card_faces.flatMap(({ mana_cost, type_line, artist }) => [
    mana_cost,
    type_line,
    artist,
  ]);
  const facts = [String(cmc), rarity, rarity.slice(0, 1), colors.join(''), released_at.slice(0, 4)];
  return [...facts, ...faces].map(comparable);
}
