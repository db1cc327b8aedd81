/*
 * Compares the exporter's output with exact strings. The tables and the checklist use one card
 * whose name holds both a comma and double quotes, and whose price depends on the finish, so
 * `$3.00` also shows that foil was chosen. The exporter is injected anew for each test.
 */
import { TestBed } from '@angular/core/testing';
import { type CardListCard, EMPTY_PRICE } from '#cards/core';
import { buildCard } from '#cards/core/testing';
import { provideTestCore } from '#core/testing';
import { CardListExporter } from './card-list-exporter';
import type { ExportOptions } from './card-list-formats';

describe('CardListExporter', () => {
  const HEADER =
    'QUANTITY,"NAME",SETCODE,"SETNAME","COLLECTOR NUMBER",FINISH,PRICE,RARITY,ID,' +
    'ACQUIRED DATE,ACQUIRED PRICE,LANG,PRICE SALE,SIGNING,ALTERATION,CONDITION,NOTES,TAGS';
  const promo: CardListCard = {
    ...buildCard({ name: 'Kongming, "Sleeping Dragon"' }),
    id: 'a',
    set_code: 'ptk',
    set_name: 'Portal',
    collector_number: '9',
    rarity: 'rare',
    finishes: ['foil'],
    quantity: 2,
  };
  const CARD_CELLS = '2,"Kongming, ""Sleeping Dragon""",ptk,"Portal",9,foil';
  const options: ExportOptions = {
    defaultFinish: 'nonfoil',
    getPriceFn: (_, { variation }) => ({ ...EMPTY_PRICE, price: variation === 'foil' ? 3 : 1 }),
  };
  const withZone: ExportOptions = {
    ...options,
    getCustomColumnsFn: (entry) => [{ key: 'zone', value: entry?.zone ?? 'main' }],
  };
  let exporter: CardListExporter;

  beforeEach(() => {
    TestBed.configureTestingModule({ providers: provideTestCore() });
    exporter = TestBed.inject(CardListExporter);
  });

  it('ends a row at its last value, priced for a finish that the printing has', async () => {
    // The null entry leaves no row, and the nine detail cells, all empty, are cut off behind the
    // id.
    expect(await exporter.convertToCSV([null, promo], options)).toBe(
      `${HEADER}\n${CARD_CELLS},$3.00,rare,a\n`,
    );
    // The zone fills the last column, so the nine empty cells before it have to stay: ten commas
    // stand between `a` and `main`.
    expect(await exporter.convertToCSV([promo], withZone)).toBe(
      `${HEADER},"ZONE"\n${CARD_CELLS},$3.00,rare,a,,,,,,,,,,main\n`,
    );
  });

  it('quotes every cell that would shift the columns', async () => {
    const details = {
      added: new Date(0),
      priceSale: 0,
      signing: 'Ada, twice',
      alteration: '5" tall',
    };
    const text = await exporter.convertToCSV([{ ...promo, details }], {
      formatPriceFn: () => '1,50 €',
    });
    // A sale price of 0 is written as `$0`, while the missing acquired price and language leave
    // empty cells.
    expect(text.split('\n')[1]).toBe(
      `${CARD_CELLS},"1,50 €",rare,a,1970-01-01T00:00:00.000Z,,,$0,"Ada, twice","5"" tall"`,
    );
  });

  it('writes a checklist, and a simple list by entry or by card', async () => {
    expect(await exporter.convertToChecklist([promo], withZone)).toBe(
      'Name [Set] Finish - Price,"ZONE"\n2 "Kongming, ""Sleeping Dragon""" [ptk] foil - $3.00 main\n',
    );
    const opt = { name: 'Opt', oracle_id: 'opt', quantity: 1 };
    const entries = [opt, { name: 'Fog', oracle_id: 'fog', quantity: 4 }, opt];
    expect(await exporter.convertToText(entries)).toBe('1 Opt\n4 Fog\n1 Opt\n');
    // The two entries of `opt` stand apart, but 1 + 1 copies are counted in the place of the
    // first.
    expect(await exporter.convertToText(entries, { mergeEntries: true })).toBe('2 Opt\n4 Fog\n');
    expect(await exporter.convertToText([])).toBe('');
  });
});
