/*
 * Checks reading, writing, merging and reshaping of records by path or key, and then deep
 * equality. Keys that also name inherited members run through several of the functions, as a write
 * that reached a prototype would show up in unrelated objects. Equality is tested on a table of
 * kinds, on generated JSON, and on how much it reads.
 */
import * as fc from 'fast-check';
import { equal } from './equal';
import { Objects } from './objects';
import { createDictionary } from './own-keys';

describe('Objects', () => {
  it.each([
    [{ a: { b: 1 } }, 1],
    [{ a: 5 }, 5],
    [{ a: null }, null],
    [{ a: {} }, undefined],
    [{ a: [{ b: 1 }, { c: 2 }, { b: 3 }] }, [{ b: 1 }, { b: 3 }]],
    [{ a: [{ c: 2 }] }, undefined],
  ])('reads "a.b" of %j', (value, expected) => {
    expect(Objects.get(value, 'a.b')).toEqual(expected);
    // Both paths must be found for true, so a record with only "a" gives false; a null at the end
    // still counts as found.
    expect(Objects.exists(value, ['a', 'a.b'])).toBe(expected !== undefined);
  });

  it('writes below records only, creating the missing ones', () => {
    expect(Objects.set({}, 'a.b.c', [1])).toEqual({ a: { b: { c: [1] } } });
    expect(Objects.set({ a: 5 }, 'a.b', 1)).toEqual({ a: 5 });
  });

  it('picks paths, also through lists', () => {
    // A null on the way yields a record with a null leaf, while a path whose first key is missing
    // leaves no trace.
    const value = { a: 0, b: { c: 2, d: 3 }, e: [{ f: 1, g: 2 }], h: null };
    expect(Objects.pick(value, ['a', 'b.c', 'e.f', 'h.i', 'x.y'])).toEqual({
      a: 0,
      b: { c: 2 },
      e: [{ f: 1 }],
      h: { i: null },
    });
  });

  it('merges without touching its inputs, and shares nothing when it clones', () => {
    const target = { a: { b: 1, list: [1] }, only: { c: 1 } };
    const source = { a: { list: [2] }, date: new Date(0) };
    const merged = Objects.merge(target, source, {
      clone: true,
      arrayMerge: (a, b) => [...a, ...b],
    });
    expect(merged).toEqual({ a: { b: 1, list: [1, 2] }, only: { c: 1 }, date: new Date(0) });
    expect(merged.only).not.toBe(target.only);
    expect(target.a.list).toEqual([1]);
    // Without `arrayMerge` the source's list replaces the target's.
    expect(Objects.merge(target, source).a.list).toEqual([2]);
  });

  it('reshapes records', () => {
    const record = { a: null, b: 0, c: undefined };
    // Compares key lists because `toEqual` would treat an undefined field as absent.
    expect(Object.keys(Objects.deleteNils(record, { clone: true }))).toEqual(['b']);
    expect(Object.keys(record)).toHaveLength(3);
    expect(Objects.clone({ at: new Date(0), c: undefined })).toStrictEqual({
      at: '1970-01-01T00:00:00.000Z',
    });
    expect(Objects.flip({ x: 'a', y: 'a' })).toEqual({ a: 'y' });
    // The renamed "a" and the old "b" meet under one key, where the later value wins; the empty
    // key is dropped.
    expect(Objects.renameKeys({ a: 1, b: 2, '': 3 }, { a: 'b' })).toEqual({ b: 2 });
    expect(Objects.map({ a: 1, b: 2 }, (n) => n * 2, { filter: (key) => key > 'a' })).toEqual({
      b: 4,
    });
    expect(() => Objects.map({}, undefined as never)).toThrow('Map function is required.');
  });

  it.each(['constructor', '__proto__', 'toString', 'valueOf'])(
    'takes "%s" as an ordinary key',
    (key) => {
      // A computed key makes even "__proto__" an own property, where a literal one would set the
      // prototype.
      const record = () => ({ [key]: { polluted: true } });
      expect(Objects.get({}, key)).toBeUndefined();
      const results = [
        Objects.set({}, `${key}.polluted`, true),
        Objects.merge({}, record(), { clone: true }),
        Objects.pick(record(), `${key}.polluted`),
        Objects.renameKeys(record(), {}),
        Objects.filter(record()),
      ];
      for (const result of results)
        expect(Object.entries(result)).toEqual([[key, { polluted: true }]]);
      // Looks for a leak into `Object.prototype` and, by way of "constructor", into `Object`
      // itself.
      expect('polluted' in {} || 'polluted' in Object).toBe(false);
      expect(equal(record(), record())).toBe(true);
      expect(equal(record(), { [key]: 1 })).toBe(false);
    },
  );
});

describe('equal', () => {
  class Point {
    x = 1;
  }

  // Set members are matched by identity, so two sets with equal lists differ; invalid dates differ
  // because their time values are NaN.
  it.each([
    [NaN, NaN, true],
    [null, undefined, false],
    [new Date(5), new Date(5), true],
    [new Date(NaN), new Date(NaN), false],
    [[1], { 0: 1 }, false],
    [{ a: 1, b: 2 }, { b: 2, a: 1 }, true],
    [{ a: undefined }, { b: undefined }, false],
    [new Point(), { x: 1 }, false],
    [new Point(), new Point(), true],
    [createDictionary(), {}, true],
    [new Map([[1, [2]]]), new Map([[1, [2]]]), true],
    [new Map([[1, undefined]]), new Map([[2, undefined]]), false],
    [new Set([[1]]), new Set([[1]]), false],
    [Uint8Array.of(1, 2), Uint8Array.of(1, 3), false],
    [/a/i, /a/i, true],
    [/a/i, /a/g, false],
    [() => 1, () => 1, false],
  ])('of %o and %o is %s', (a, b, expected) => {
    // Both directions are tried, as the checks start from the first argument.
    expect([equal(a, b), equal(b, a)]).toEqual([expected, expected]);
  });

  it('finds any stored value equal to its copy', async () => {
    // Parsing twice gives two values without shared records or lists, so the comparison has to go
    // through their contents.
    await fc.assert(fc.property(fc.json(), (text) => equal(JSON.parse(text), JSON.parse(text))));
  });

  // Above 1000 keys the counts are compared only after the fields. All 2000 fields of `large`
  // match in `larger`, so only that last count tells them apart; the other way round, the missing
  // key does.
  it('notices a key that only one of two large records has', () => {
    const large = Object.fromEntries(Array.from({ length: 2000 }, (_, n) => [`key${n}`, n]));
    const larger = { ...large, extra: undefined };
    expect([equal(large, { ...large }), equal(large, larger), equal(larger, large)]).toEqual([
      true,
      false,
      false,
    ]);
  });

  it('does not look into parts that are shared', () => {
    const read = vi.fn();
    // The getter is enumerable, so a comparison that went into the record would call it.
    const shared = Object.defineProperty({}, 'a', { get: read, enumerable: true });
    expect(equal({ shared }, { shared })).toBe(true);
    expect(read).not.toHaveBeenCalled();
  });

  it('minds the order of keys only when comparing texts', () => {
    expect(Objects.areDeeplyEqual({ a: 1, b: 2 }, { b: 2, a: 1 }, { mode: 'stringify' })).toBe(
      false,
    );
  });
});
