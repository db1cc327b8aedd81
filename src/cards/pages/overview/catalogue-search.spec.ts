/*
 * Checks how the filters, owned cards and collection of a scope merge with the preferred options
 * into one search. Each row of the table adds its scope to an empty `owned` and names the options
 * that must come out, apart from the sort order.
 */
import { catalogueSearchOptions } from './catalogue-search';

const ORIGINALS = { reprint: false, variation: false, lang: 'en' };

describe('the options of a catalogue search', () => {
  it.each([
    ['without filters', { filters: {} }, { unique: false }],
    [
      'with the unique filter, which prefers originals unless a filter says otherwise',
      { filters: { unique: true, lang: 'de' } },
      { ...ORIGINALS, unique: true, lang: 'de' },
    ],
    [
      'among owned cards, which need not be originals',
      { filters: { unique: true }, owned: { oracle_id: 'a' }, collection: { unique: true } },
      { unique: true, oracle_id: 'a' },
    ],
    [
      'with the collection search switched off by the toggle',
      { filters: {}, collection: { unique: true } },
      { unique: true },
    ],
  ])('%s', (_, scope, expected) => {
    // `select` is taken out so that the rest can be compared exactly.
    const { select, ...options } = catalogueSearchOptions({ owned: {}, ...scope }, ORIGINALS, [
      'cmc',
    ]);
    expect(options).toEqual({ ...expected, sort: ['cmc'] });
    expect(select).toContain('prices');
  });
});
