/*
 * Checks that the incremental sorter and tally give the results of full work while doing far less
 * of it. Random edits compare the sorter with sortRows, and call counts on a list of 2000 rows
 * show how little is looked at again.
 */
import * as fc from 'fast-check';
import { type CardLike, emptyCardStats, type PriceResult } from '#cards/core';
import { buildCard } from '#cards/core/testing';
import { BINDER_CARD_SORT_MODES, type PopulatedBinderEntry, sumQuantities } from '#collection/core';
import { RowSorter } from './row-sorter';
import { RowTally } from './row-tally';
import { sortRows } from './sort-rows';

type Row = PopulatedBinderEntry;

const priceOf = ({ cmc = 0 }: CardLike): Pick<PriceResult, 'price'> => ({ price: cmc });
/**
 * The remainders make many rows tie: printing 7 is "Card 2" with cmc 1 in foil, and shares its
 * name with printing 2. The price is the cmc, so prices tie as well.
 */
const rowOf = (printing: number, refId: string, quantity = 1): Row => ({
  ...buildCard({ name: `Card ${printing % 5}`, id: `id-${printing}`, cmc: printing % 3 }),
  refId,
  quantity,
  details: { finish: printing % 2 ? 'foil' : 'nonfoil' },
});
const large = Array.from({ length: 2000 }, (_, number) => rowOf(number, String(number)));

describe('RowSorter', () => {
  it('gives the order of a full sort after any edits, ties included', async () => {
    const edits = fc.array(fc.tuple(fc.nat(20), fc.option(fc.nat(7), { freq: 4 })), {
      size: 'medium',
    });
    await fc.assert(
      fc.property(fc.constantFrom(...BINDER_CARD_SORT_MODES), edits, (mode, edits) => {
        const sorter = new RowSorter<Row>(mode, priceOf);
        const refIds = (rows: Row[]) => rows.map(({ refId }) => refId);
        let rows: Row[] = [];
        // Null removes the row at the position and a number replaces it; a position past the end
        // appends or removes nothing. The step serves as refId, so that swapped ties show up in
        // the comparison.
        for (const [step, [position, printing]] of edits.entries()) {
          rows = rows.toSpliced(
            position,
            1,
            ...(printing === null ? [] : [rowOf(printing, `${step}`)]),
          );
          expect(refIds(sorter.sort(rows))).toEqual(refIds(sortRows(rows, mode, priceOf)));
        }
      }),
      { numRuns: 50 },
    );
  });

  it('looks at few rows after an edit, and at none when a search ends', () => {
    const getPrice = vi.fn(priceOf);
    const sorter = new RowSorter<Row>('price: high to low', getPrice);
    sorter.sort(large);
    getPrice.mockClear();
    // The shorter list has no new rows, so the sorter still knows all 2000 when the full list
    // returns and needs no price for either.
    sorter.sort(large.slice(0, 500));
    sorter.sort(large);
    expect(getPrice).not.toHaveBeenCalled();
    // One replaced row is placed by halving 1999 others, about 11 steps of at most two small sorts
    // each.
    sorter.sort(large.with(7, rowOf(7, '7', 2)));
    expect(getPrice.mock.calls.length).toBeLessThan(100);
  });
});

describe('RowTally', () => {
  it('values only the neighbours of an edited row again', async () => {
    let valued = 0;
    const tally = new RowTally(async (rows) => {
      valued += rows.length;
      return { ...emptyCardStats(), total: sumQuantities(rows) };
    });
    await tally.count(large);
    valued = 0;
    const edited = large.with(17, rowOf(17, '17', 5)).toSpliced(30, 1);
    // 2000 rows of one, with one raised to 5 and another removed, make 2000 + 4 - 1 = 2003.
    expect(await tally.count(edited)).toMatchObject({ total: 2003 });
    // Groups go by the last two characters of the id: "17" has 20 rows and "30" has 19 left, so 39
    // are valued again.
    expect(valued).toBeLessThan(100);
  });
});
