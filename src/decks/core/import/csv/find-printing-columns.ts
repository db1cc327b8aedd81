import type { Card } from '#cards/core/pure';
import type { CardLookup } from '../card-lookup';
import { comparable, readCollectorNumber, readSetCode } from '../import-texts';
import { BASIC_LAND } from '../leaders';
import { NameIndex } from '../name-index';
import { isOfSet } from '../set-names';
import type { CsvRow } from './csv-reader';
import { sanitizeName } from './csv-rows';

const SAMPLE = 30;
/** So many cards share a number with a column of other small numbers by mere chance. */
const CHANCE_HITS = 2;
const FIELDS = ['name', 'layout', 'set_code', 'set_name', 'collector_number', 'cmc'];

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
    const name = sanitizeName(row[nameColumn]);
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
  const columnsOf = (says: Test, byChance: number) =>
    others
      .map((at) => {
        const filled = known.filter(({ row }) => row[at]);
        const hits = filled.filter(({ row, cards }) =>
          cards.some((card) => says(card, row[at] ?? '')),
        );
        return { at, hits: hits.length, isMost: hits.length > filled.length / 2 };
      })
      .filter(({ hits, isMost }) => isMost && hits > byChance)
      .sort((one, other) => other.hits - one.hits)
      .map(({ at }) => at);
  const numbers = columnsOf(
    (card, cell) => comparable(card.collector_number) === readCollectorNumber(cell),
    CHANCE_HITS,
  );
  return {
    set_code:
      columnsOf((card, cell) => comparable(card.set_code) === readSetCode(cell), 0)[0] ?? -1,
    set_name: columnsOf(isOfSet, 0)[0] ?? -1,
    collector_number: numbers[0] ?? -1,
    facts: columnsOf((card, cell) => String(card.cmc) === cell, CHANCE_HITS),
  };
}
