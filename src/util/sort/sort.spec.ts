/*
 * Checks the order, the copying and the errors of `Sort`. Row ids are joined into one text, so
 * 'bdcae' is a whole expected order. Rows a and e lack a score and b and d share one, which brings
 * nil keys, ties and stability into play.
 */
import { Sort, type SortCriterion } from './sort';

describe('Sort', () => {
  interface Row {
    id: string;
    score?: number;
    name: string;
  }
  const rows: Row[] = [
    { id: 'a', name: 'x10' },
    { id: 'b', score: 1, name: 'x9' },
    { id: 'c', score: 2, name: 'X1' },
    { id: 'd', score: 1, name: 'y' },
    { id: 'e', name: 'z' },
  ];
  const ids = (list: Row[]) => list.map((row) => row.id).join('');
  const natural = new Intl.Collator('en', { numeric: true }).compare;

  it('keeps kinds apart, and nil last in both directions', () => {
    // Kinds rank by their `typeof` names, boolean before number before string, and descending
    // reverses that. Undefined items are set aside and appended after the sort, hence null before
    // undefined both times.
    const values = [2, undefined, 'b', null, true, 'B', NaN, 1];
    expect(Sort.asc(values)).toEqual([true, 1, 2, NaN, 'B', 'b', null, undefined]);
    expect(Sort.desc(values)).toEqual(['b', 'B', 2, 1, NaN, true, null, undefined]);
    expect(Sort.asc(undefined)).toBeUndefined();
  });

  // Where 'name' inherits descending, the tie at score 1 puts d (y) before b (x9), and the
  // scoreless e (z) comes before a (x10).
  it.each<[string, SortCriterion<Row>, string]>([
    ['stably', 'score', 'bdcae'],
    ['stably downwards', [{ desc: 'score' }], 'cbdae'],
    ['in turn', [{ desc: 'score' }, { asc: 'name' }], 'cbdae'],
    ['with an inherited direction', [{ desc: 'score' }, 'name'], 'cdbea'],
    ['by a directed list', { desc: ['score', (row) => row.name] }, 'cdbea'],
    ['with its own comparer', { desc: 'name', comparer: natural }, 'edabc'],
  ])('sorts a copy %s', (_, criterion, expected) => {
    expect(ids(Sort.by(rows, criterion))).toBe(expected);
    expect(ids(rows)).toBe('abcde');
  });

  it('sorts in place when asked to', () => {
    const list = [...rows];
    expect(Sort.instance({ comparer: natural, inPlaceSorting: true })(list).asc('name')).toBe(list);
    expect(ids(list)).toBe('cbade');
  });

  it('works out each key once, and later keys only for ties', () => {
    // The names all differ, so no tie ever asks for the second key.
    const first = vi.fn((row: Row) => row.name);
    const second = vi.fn();
    Sort.by(rows, [first, second]);
    expect([first.mock.calls.length, second.mock.calls.length]).toEqual([rows.length, 0]);
  });

  it.each([
    ['a.b', 'String syntax not allowed for nested properties.'],
    [{}, 'Expected `asc` or `desc` property'],
    [{ asc: 'id', desc: 'id' }, 'Ambiguous object with `asc` and `desc` config properties'],
  ])('rejects %o', (criterion, reason) => {
    expect(() => Sort.by(rows, criterion as never)).toThrow(`Invalid sort config: ${reason}`);
  });
});
