/*
 * Checks that packed tables survive the structured copy, that edits reuse the texts they leave
 * alone, and that the stored pieces use the packing. Packing remembers tables and rows by
 * identity, so the tests spread the shared `rows` into new objects and never change it.
 */
import * as fc from 'fast-check';
import { equal } from '#util';
import { packTables, unpackTables } from './pack-tables';
import { assemblePieces, changedPieces } from './state-layout';

/**
 * A thousand rows is the least that is packed for its size; it gives five texts of 200.
 */
const rows = Object.fromEntries(Array.from({ length: 1000 }, (_, n) => [`card ${n}`, { n }]));
/**
 * The clone and the empty map make unpacking parse the texts instead of finding known rows.
 */
const afterTravel = (value: unknown) => unpackTables(structuredClone(packTables(value)), new Map());

describe('packed tables', () => {
  it('come back as they were, whatever a row holds', async () => {
    // These clash with the packing's own marks: `~d0` is written as `~~d0`, or it would come back
    // as a date.
    const text = fc.oneof(
      fc.string({ unit: 'binary' }),
      fc.constantFrom('~', '~~', '~d0', 'a\nb', '"~', '$packedTable', '__proto__'),
    );
    const leaves = [text, fc.double(), fc.date({ noInvalidDate: true }), fc.boolean()];
    const row = fc.anything({ key: text, values: [...leaves, fc.constantFrom(null, undefined)] });
    await fc.assert(
      fc.property(text, row, (key, value) => {
        // A computed key makes even `__proto__` an ordinary field.
        const binder = { name: 'All', cards: { ...rows, [key]: value } };
        expect(equal(afterTravel(binder), binder)).toBe(true);
      }),
    );
  });

  it.each([
    ['a small table that looks packed', { $packedTable: [{ json: '[["a",1]]' }] }],
    ['what JSON cannot hold', { ...rows, odd: new Map([[1, 2]]) }],
    ['one row under two keys', { ...rows, twin: rows['card 0'] }],
  ])('keep %s', (_what, table) => {
    expect(afterTravel(table)).toEqual(table);
  });

  it('follow any run of changes and removals, and make only the texts that these touch', async () => {
    const partsOf = (table: object) =>
      (packTables(table) as { $packedTable: object[] }).$packedTable;
    // Numbers from 1200 on add a row. Eight removals still leave over 1000 rows, so the table
    // stays packed.
    const edits = fc.array(fc.tuple(fc.nat(1300), fc.boolean()), { maxLength: 8 });
    await fc.assert(
      fc.property(edits, (all) => {
        let table = Object.fromEntries(Array.from({ length: 1200 }, (_, n) => [`c${n}`, { n }]));
        for (const [n, isRemoved] of all) {
          const before = partsOf(table);
          table = { ...table, [`c${n}`]: { n: -1 } };
          if (isRemoved) delete table[`c${n}`];
          expect(JSON.stringify(afterTravel(table))).toBe(JSON.stringify(table));
          // Parts are compared by identity. Changing c5 remakes the text of c0 to c199 and keeps
          // the other five.
          expect(partsOf(table).filter((part) => !before.includes(part)).length).toBeLessThan(4);
        }
      }),
      { numRuns: 25 },
    );
  });

  it('are stored as texts, and read again with an edit of what was read', () => {
    const empty = { state: {}, loaded: false };
    const stored = (cards: object) =>
      changedPieces('binders', empty, { state: { entities: { a: { cards } } }, loaded: false });
    const read = (pieces: [string, unknown][]) =>
      (assemblePieces(pieces).get('binders')?.state as { entities: { a: { cards: object } } })
        .entities.a.cards;

    expect(stored(rows)[0]?.[1]).toEqual({ cards: { $packedTable: expect.any(Array) } });
    const edit = { 'card 7': { n: 8, added: new Date(5) } };
    // The spread keeps the row objects that were read, so their parts can be reused, except the
    // one with card 7.
    expect(read(stored({ ...read(stored(rows)), ...edit }))).toEqual({ ...rows, ...edit });
    // As versions before the packing stored it.
    expect(read([['state:["binders","entities","a"]', { cards: rows }]])).toEqual(rows);
  });
});
