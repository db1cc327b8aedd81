/*
 * Pins down what the list helpers do with ordinary and awkward input, such as nil, NaN, missing
 * fields and keys that plain objects inherit. Drawing and shuffling run on generated input with
 * Math.random replaced, so mocks are restored after each test. The other cases are fixed examples.
 */
import * as fc from 'fast-check';
import { Arrays } from './arrays';

describe('Arrays', () => {
  afterEach(() => vi.restoreAllMocks());

  it('builds lists from whatever it is given', () => {
    const list = [1];
    expect(Arrays.arrayify(list)).toBe(list);
    expect(Arrays.arrayify(null)).toEqual([null]);
    expect(Arrays.nonNullValues([0, '', 'a', null, false, 3])).toEqual(['a', 3]);
    expect(Arrays.toUpperCase(Arrays.trim([' a ', 1]))).toEqual(['A', 1]);
    expect(Arrays.toLowerCase('AB')).toBe('AB');
    expect(Arrays.concat([1, [2]], 3)).toEqual([1, [2], 3]);
    expect(Arrays.chunk([1, 2, 3], 2)).toEqual([[1, 2], [3]]);
    expect(Arrays.chunk([1, 2, 3])).toEqual([[1, 2, 3]]);
    expect(Arrays.range('3', { startFrom: 1 })).toEqual([1, 2, 3]);
    expect(Arrays.range(-2)).toEqual([]);
    expect(Arrays.sum([{ q: '2' }, { q: 3 }, {}], 'q')).toBe(5);
    // Each item joins copies of all subsets so far, hence a, b, ab before c; the empty set at the
    // front is dropped.
    expect(Arrays.unpowerSet([...'abc']).map((set) => set.join(''))).toEqual(
      'a b ab c ac bc abc'.split(' '),
    );
  });

  // A separator follows each item, and the last element is popped unless trailing is set. For an
  // empty list that pop takes the leading separator, so only both options together leave one.
  it.each([
    ['ab', {}, 'a,b'],
    ['ab', { leading: true }, ',a,b'],
    ['ab', { trailing: true }, 'a,b,'],
    ['', { trailing: true }, ''],
    ['', { leading: true }, ''],
    ['', { leading: true, trailing: true }, ','],
  ])('interleaves "%s" with %o', (items, options, expected) => {
    expect(Arrays.interleave([...items], ',', options).join('')).toBe(expected);
  });

  // An undefined count takes the rest of the list, where the native splice would take nothing; a
  // negative count removes none but still inserts.
  it.each([
    [5, 1, '', 'bc', 'a'],
    [-5, 1, 'x', 'xbc', 'a'],
    [-1, 1, '', 'ab', 'c'],
    [3, 0, 'd', 'abcd', ''],
    [1, undefined, 'xy', 'axy', 'bc'],
    [1, -1, 'x', 'axbc', ''],
  ])('splices at %i, removing %s', (start, count, items, left, removed) => {
    const list = [...'abc'];
    expect(Arrays.splice(list, start, count, ...items).join('')).toBe(removed);
    expect(list.join('')).toBe(left);
  });

  it('appends a batch that is too long for an argument list', () => {
    const list = [-1];
    Arrays.spliceArray(list, 1, 0, Arrays.range(300_000));
    expect([list.length, list.at(-1)]).toEqual([300_001, 299_999]);
  });

  it('edits lists in place', () => {
    const list = [1, 3, 2, 4, 1];
    expect(Arrays.removeArrayItem(list, 1)).toBe(list);
    // The callback gets the position: given the item, it would have dropped the 3.
    expect(Arrays.filterInPlace(list, (index) => index !== 3)).toEqual([3, 2, 4]);
    // 3 and 4 come back as removed, 2 stays, and 1 is added once although the source has it twice.
    expect(Arrays.sync([1, 1, 2], list)).toEqual([3, 4]);
    expect(list).toEqual([2, 1]);

    const kept = { id: 1, held: true };
    const target = [kept, { id: 2, held: true }];
    // The target keeps its own object for id 1; the source's would show held as false.
    Arrays.syncByProperty([{ id: 1, held: false }], target, 'id');
    expect(target).toEqual([kept]);
  });

  it('keeps the first or the last of equal items, as each operation promises', () => {
    const items = [
      { id: 1, n: 1 },
      { id: 2, n: 2 },
      { id: 1, n: 4 },
    ];
    expect(Arrays.uniqueValues([1, NaN, 2, 1])).toEqual([1, 2]);
    expect(Arrays.uniqueValues(items, { indexProp: 'id' })).toEqual([items[2], items[1]]);
    expect(Arrays.uniqueValuesByKey([null, ...items], 'id')).toEqual([items[0], items[1]]);
    expect(Arrays.toDictionary(items, 'id')[1]).toBe(items[2]);
    // The callback writes 1 + 4 = 5 into sum, yet the first item must keep its n of 1, so sum has
    // to be a copy.
    const summed = Arrays.mergeObjectsByKey(items, 'id', (sum, { n }) =>
      Object.assign(sum, { n: sum.n + n }),
    );
    expect(summed.map(({ n }) => n)).toEqual([5, 2]);
    expect(items[0]?.n).toBe(1);
  });

  it.each(['constructor', '__proto__', 'toString'])('takes "%s" as an ordinary key', (tag) => {
    const items = [{ tag }, { tag }, {}];
    // On a plain object these names would find inherited members even when it is empty.
    expect(Arrays.toDictionary([], undefined)[tag]).toBeUndefined();
    expect(Object.keys(Arrays.toDictionary([{ tag }], 'tag'))).toEqual([tag]);
    expect(Object.entries(Arrays.toDictionaryTable(items, 'tag'))).toEqual([
      [tag, [{ tag }, { tag }]],
    ]);
    expect(Arrays.diffValues([tag, 'a'], ['a'])).toEqual([tag]);
  });

  it('finds what lists do not share', () => {
    expect(Arrays.diff([1, 2, 2, 3], [3, 4])).toEqual([1, 2, 2, 4]);
    expect(Arrays.diffObject('id', [{ id: 1 }, { id: 2 }], [{ id: 2 }])).toEqual([{ id: 1 }]);
    expect(Arrays.diffObject((a, b) => a % 10 === b % 10, [1, 2], [12, 13])).toEqual([1, 13]);
    // Three copies held by two lists leave 3 % 2 = 1; four leave none.
    expect(Arrays.diffValues(['a', 'a'], ['a'])).toEqual(['a']);
    expect(Arrays.diffValues(['a', 'a'], ['a', 'a'])).toEqual([]);
    // Integer-like keys of an object are listed first and in ascending order, so the result does
    // not follow the input.
    expect(Arrays.diffValues(['b', '10'], ['2'])).toEqual(['2', '10', 'b']);
    expect(Arrays.arrayContainsAny([NaN, 1], [NaN, 2])).toBe(false);
  });

  it('compares structures, but dates only by identity', () => {
    expect(Arrays.areEqual({ a: undefined, b: [1] }, { b: [1], c: 2 })).toBe(true);
    expect(Arrays.areEqual([[1]], [[1]], { shallow: true })).toBe(false);
    // To areEqual a date is neither a list nor a record, so two distinct ones differ even at the
    // same time.
    expect(Arrays.areEqual([new Date(0)], [new Date(0)])).toBe(false);
    expect(Arrays.areEqual([() => 1], [() => 1])).toBe(true);
  });

  it('draws and shuffles without losing or repeating an item', async () => {
    const permilles = fc.array(fc.nat(999), { minLength: 40, maxLength: 40 });
    await fc.assert(
      fc.property(fc.nat(20), fc.nat(25), permilles, (size, n, draws) => {
        // Generated thousandths stand in for chance, so a failing case can be repeated. They run
        // from 0 to 0.999, below 1 like the real function, and 0 follows once they are used up.
        vi.spyOn(Math, 'random').mockImplementation(() => (draws.pop() ?? 0) / 1000);
        const values = Arrays.range(size);
        const drawn = Arrays.random(values, n);
        expect(drawn).toHaveLength(Math.min(size, n));
        expect(new Set(drawn).size).toBe(drawn.length);
        expect(Arrays.shuffle(values).sort((a, b) => a - b)).toEqual(values);
      }),
    );
  });

  it('asks one item after another until one answers', async () => {
    const ask = vi.fn(async (n: number) => n === 2 && 'found');
    expect(await Arrays.someAsync([1, 2, 3], ask)).toBe('found');
    expect(ask).toHaveBeenCalledTimes(2);
    expect(await Arrays.someAsync([], ask)).toBe(false);
  });
});
