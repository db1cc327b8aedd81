/*
 * Runs updateCatalogue against real files in a temporary folder and an in-memory database, then
 * reads the result back through Catalogue and searchRows. The tests share one file path but get a
 * new database each, so a test starts without a former catalogue. The longest test loads several
 * files in a row, because what it checks is how cards of earlier loads live on. A property test at
 * the end checks JsonArraySplitter by itself.
 */
import * as fc from 'fast-check';
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { gzipSync } from 'node:zlib';
import { buildBulkCard } from '#backend/testing';
import { Database } from '../database';
import { searchRows } from '../search/search-rows';
import { Catalogue } from './catalogue';
import { JsonArraySplitter } from './json-array-splitter';
import { updateCatalogue } from './update-catalogue';

describe('updateCatalogue', () => {
  const folder = mkdtempSync(path.join(tmpdir(), 'quivane-'));
  const file = path.join(folder, 'cards.json');
  // The tests below count on these cards being printings of one card, with the same oracle_id.
  // `more` is spread last, so it can override any field.
  const bolt = (set: string, usd: string | null, more = {}) =>
    buildBulkCard({ name: 'Bolt', set, prices: { usd }, ...more });
  let database: Database;

  // Without content the file stays untouched, with the same size and time of change. An empty
  // string is still written, as the check is for undefined alone.
  async function load(content?: string | Buffer): Promise<string> {
    if (content !== undefined) writeFileSync(file, content);
    const lines: string[] = [];
    await updateCatalogue(database, file, (line) => lines.push(line));
    return lines.join('\n');
  }
  const catalogue = () => new Catalogue(database, 'drawn');

  beforeEach(() => void (database = new Database(':memory:')));
  afterAll(() => rmSync(folder, { recursive: true }));

  it('loads a gzipped file once, and counts what it cannot use', async () => {
    // Five entries that must be skipped; the third repeats the card that is loaded. With the
    // broken literal added below, that makes the expected 6.
    const unusable = [
      7,
      { name: 'No id' },
      bolt('a', '1'),
      bolt('b', '1', { oracle_id: null }),
      bolt('c', '1', { card_faces: [null] }),
    ];
    // Puts an item that is no valid JSON before the closing bracket. It must cost that one item,
    // not the whole file.
    const text = JSON.stringify([bolt('a', '1'), ...unusable], null, 2).replace(
      /]$/,
      ', {"id": oops}]',
    );
    expect(await load(gzipSync(text))).toMatch(/100 %\nLoaded 1 printings .* skipped 6/);
    // The fingerprint is the same as before, so updateCatalogue returns before it reports
    // anything.
    expect(await load()).toBe('');
  });

  it('mends letters that were read in the wrong encoding, and no others', async () => {
    // The first part holds UTF-8 bytes that were read as Windows-1252: “ is E2 80 9C, which became
    // â, € and œ. The last two words are right already, though they hold accents and signs that
    // also occur in garbled text.
    const flavor_text = 'â€œOneâ€\u009d âˆ’ â€¢ “Pâté…” À…';
    await load(JSON.stringify([bolt('ltr', '1', { name: 'NazgÃ»l', flavor_text })]));
    const [face] = catalogue().cardAt(0).card_faces;
    expect([face?.name, face?.flavor_text]).toEqual(['Nazgûl', '“One” − • “Pâté…” À…']);
  });

  it('derives sets and price summaries, and invents no prices', async () => {
    // The gold-bordered 0.10 must not become the lowest price, and the missing price must not
    // count as 0. The average of 1.5 is that of 1 and 2: the 90 counts for the highest price but
    // not here.
    const cards = [
      bolt('one', '1.00'),
      bolt('two', '2.00'),
      bolt('old', '90'),
      bolt('wc', '0.10', { border_color: 'gold' }),
      bolt('tone', null, { set_type: 'token' }),
    ];
    await load(JSON.stringify(cards));
    expect(catalogue().cardAt(0).prices).toEqual({
      scryfall: { usd: 1 },
      tcgplayer: { prices: { market: 1 } },
      summary: {
        lowest: { usd: 1 },
        budget: { usd: 1 },
        average: { usd: 1.5 },
        highest: { usd: 90 },
        updated: expect.stringMatching(/^\d{4}-\d\d-\d\d$/),
      },
    });
    // No parent is given for the token set "tone"; "one" has to be found for it.
    expect(catalogue().facts.sets).toContainEqual(
      expect.objectContaining({ code: 'tone', parent_set_code: 'one', card_count: 1 }),
    );
  });

  it('keeps the cards that a new file lacks, for lists that name their ids', async () => {
    const find = (...q: string[]) => searchRows(catalogue().index, { q });
    const legal = (modern: string) => ({ legalities: { modern } });
    // Without a file this loads the sample, whose cards the next load then replaces.
    await updateCatalogue(database, undefined, () => undefined);
    const [sampled, unknown] = ['Lightning Bolt', 'Serra Angel'].map((name) =>
      catalogue().byName(name)!,
    );
    const [merged, renumbered, dropped] = [
      bolt('one', '1', { id: 'merged' }),
      bolt('two', '2', { id: 'renumbered', ...legal('legal') }),
      bolt('three', '3', { id: 'dropped', ...legal('legal') }),
    ];
    const gone = buildBulkCard({ name: 'Gone', id: 'gone', set: 'two', prices: { usd: '4' } });
    await load(JSON.stringify([merged, renumbered, dropped, gone]));
    // Set "one" still has a Bolt, now under another id and oracle_id; set "two" has a different
    // card; set "three" is gone. The Bolt in "four" carries on the old oracle_id.
    const next = [
      bolt('one', '7', { id: 'kept', oracle_id: 'corrected' }),
      buildBulkCard({ name: 'Bear', set: 'two' }),
      bolt('four', '9', legal('banned')),
      buildBulkCard({ name: 'Lightning Bolt', prices: { usd: '5' } }),
    ];
    // The space added in the second load changes the file's size and so its fingerprint. Without
    // it that load would be skipped, and would not show that kept cards outlast a further one.
    await load(JSON.stringify(next));
    // Once more, as from the next day's file.
    await load(`${JSON.stringify(next)} `);

    const known = (id = '') => {
      const { set_code, oracle_id, prices, legalities } = catalogue().byId(id)!;
      const usd = [prices.scryfall, prices.summary?.average].map((one) => one?.usd);
      return [set_code, oracle_id, ...usd, legalities['modern']];
    };
    const oracleId = dropped.oracle_id;
    const ids = ['merged', 'renumbered', 'dropped', 'gone', sampled?.id, unknown?.id];
    // A lost card keeps its own oracle_id. "merged" takes the price 7 of the printing now in its
    // place, while "renumbered" and "dropped" keep their last prices, 2 and 3. The averages of 9
    // and the ban come from the Bolt in "four".
    expect(ids.map(known)).toEqual([
      ['one', oracleId, 7, 9, undefined],
      ['two', oracleId, 2, 9, 'banned'],
      ['three', oracleId, 3, 9, 'banned'],
      ['two', gone.oracle_id, 4, 4, undefined],
      ['tst', sampled?.oracle_id, 5, 5, undefined],
      [unknown?.set_code, unknown?.oracle_id, undefined, undefined, unknown?.legalities['modern']],
    ]);
    // Kept cards stay out of ordinary searches and out of the sets: four rows for the four new
    // cards, and the sets one, two, four and tst.
    expect(
      [find(), find('name=Serra Angel'), catalogue().facts.sets].map((all) => all.length),
    ).toEqual([4, 0, 4]);
    // Naming its id does find a kept card: "dropped" still costs 3, whereas "kept" costs 7.
    expect(find('id=dropped,kept', 'prices=3')).toHaveLength(1);
    expect(find(`oracle_id=${sampled?.oracle_id}`)).toEqual(find('name=Lightning Bolt'));
    const present = catalogue().byName('Lightning Bolt');
    expect(present?.all_oracle_ids).toEqual([present?.oracle_id, sampled?.oracle_id]);
    expect(catalogue().byId(sampled!.id)?.all_oracle_ids).toEqual(present?.all_oracle_ids);
    expect(find(`oracle_id=${oracleId}`)).toEqual(find('set_code=four'));
  });

  const whole = JSON.stringify([bolt('new', '1'), bolt('newer', '1')]);
  // The first case still holds a complete first card, so reading must reach the end before the
  // file counts as good. Cutting 12 bytes removes the 8-byte gzip trailer and some of the
  // compressed data.
  it.each([
    ['cut off', whole.slice(0, -20)],
    ['cut off within its compression', gzipSync(whole).subarray(0, -12)],
    ['no list', `{"data": ${whole}}`],
    ['without cards', '[]'],
    ['empty', ''],
  ])('keeps the former catalogue when the file is %s', async (_, content) => {
    // The database is still empty here, so there is nothing to fall back on and the error is
    // thrown. After a good load the same content is merely reported.
    await expect(load(content)).rejects.toThrow('Could not load');
    await load(JSON.stringify([bolt('old', '1')]));
    expect(await load(content)).toContain('The former catalogue stays');
    expect(catalogue().byNumber('OLD', '1')?.name).toBe('Bolt');
    expect(catalogue().index.rows).toHaveLength(1);
  });
});

describe('JsonArraySplitter', () => {
  it('finds the same items wherever the chunks end', async () => {
    await fc.assert(
      fc.property(
        fc.array(fc.jsonValue({ stringUnit: 'binary' })),
        fc.integer({ min: 1, max: 9 }),
        (values, size) => {
          // Ends the list with a string full of quotes, brackets and backslashes, which must not
          // be taken for structure. Its last backslash is escaped, so the quote after it does
          // close the string.
          const items = [...values, 'a\\"],{\\'];
          const bytes = Buffer.from(JSON.stringify(items));
          const splitter = new JsonArraySplitter();
          const found: string[] = [];
          // Chunks of 1 to 9 bytes also cut through escapes and multi-byte characters.
          for (let at = 0; at < bytes.length; at += size)
            found.push(...splitter.push(bytes.subarray(at, at + size)));
          splitter.end();
          expect(found).toEqual(items.map((item) => JSON.stringify(item)));
        },
      ),
      { seed: 1 },
    );
  });
});
