/*
 * Checks that diffs lead from an old value to a new one and back, for texts, JSON values, records
 * and lists. Arguments run new before old when a diff is made, while a patch starts from the old
 * value and an unpatch from the new one. Generated values cover the general round trip; the fixed
 * cases pin the stored form, empty values, drifted texts and failures.
 */
import * as fc from 'fast-check';
import { Diffs } from './diffs';

describe('Diffs', () => {
  it('writes diffs in the form that histories store', () => {
    expect(JSON.stringify(Diffs.diffString('Red deck', 'Blue deck'))).toBe(
      '[[-1,"Blue"],[1,"Red"],[0," deck"]]',
    );
    expect(Diffs.diffString('a', null)).toEqual([[1, 'a']]);
    // Null is read as the empty text, so both sides are equal and the unchanged run is reduced to
    // [].
    expect(Diffs.diffProp({ name: null }, { name: '' }, 'name')).toEqual([]);
    expect(
      Diffs.reverse([
        [-1, 'x'],
        [0, 'y'],
      ]),
    ).toEqual([
      [1, 'x'],
      [0, 'y'],
    ]);
  });

  it('leads from any value to any other and back', async () => {
    // JSON text may hold -0, which is written back as 0. The extra round trip removes it, since a
    // diff of JSON texts cannot carry it.
    const values = fc.json().map((text): unknown => JSON.parse(JSON.stringify(JSON.parse(text))));
    await fc.assert(
      fc.property(values, values, (before, after) => {
        const diff = Diffs.diffAny(after, before);
        expect(Diffs.patchAny(before, diff)).toEqual(after);
        expect(Diffs.unpatchAny(after, diff)).toEqual(before);
      }),
    );
  });

  it.each(['2024', 'say "hi"\nC:\\decks', 'true', 7, true])(
    'fills an empty property with %j, and empties it',
    (value) => {
      // The diff was made from the text `""`, and patching takes its start from the diff, so each
      // of these empty values works in place of the others.
      for (const empty of [undefined, null, '']) {
        const filling = Diffs.diffProp<{ v: unknown }>({ v: value }, { v: empty }, 'v');
        const emptying = Diffs.diffProp<{ v: unknown }>({ v: empty }, { v: value }, 'v');
        expect(Diffs.patchAny<unknown>(empty, filling)).toBe(value);
        expect(Diffs.unpatchAny<unknown>(empty, emptying)).toBe(value);
        expect(Diffs.unpatchAny(value, filling)).toBe('');
      }
    },
  );

  it('undoes a change that lies behind a long insertion', () => {
    const middle = 'Keep two lands and a threat against every control deck in the format. ';
    const before = `Plan: ${middle}Board in burn.`;
    // The 2,000 inserted characters push the second change far from its old place, so the undo
    // depends on hunks made from the reversed diff.
    const after = `Plan: ${'0123456789'.repeat(200)}${middle}Board in counters.`;
    expect(Diffs.unpatchAny(after, Diffs.diffAny(after, before))).toBe(before);
  });

  it('patches a text that has drifted, and fails on one that does not fit', () => {
    const diff = Diffs.diffString('the quick red fox', 'the quick brown fox');
    expect(Diffs.patchString('see the quick brown fox', diff)).toBe('see the quick red fox');
    // With no hunks left there is nothing to place, so the text comes back unchanged instead of
    // failing.
    expect(Diffs.patchString('as it is', diff, { interceptor: () => [] })).toBe('as it is');
    expect(() => Diffs.patchString('0123456789', diff)).toThrow(
      `Failed to apply patch: ${JSON.stringify(diff)} ["0123456789",[false]]`,
    );
  });

  it('keeps a text that no longer parses, but no other value', () => {
    expect(Diffs.parseSafe('"cut', 'text')).toBe('"cut');
    expect(() => Diffs.parseSafe('[1', [])).toThrow('Failed to parse patch result');
  });

  it('patches records both ways, dropping what becomes empty', () => {
    const before: object = { finish: 'foil', face: 0, foil: false, tags: ['a'] };
    // `constructor` is a name that plain objects inherit, so this covers a key that must be read
    // as an own property.
    const after: object = { face: 1, foil: false, tags: [], constructor: 'x' };
    const diff = Diffs.diffObject(after, before);
    // Only empty values are dropped: `finish` and the empty `tags` go, while `foil: false` stays.
    expect(Diffs.patchObject(before, diff)).toEqual({ face: 1, foil: false, constructor: 'x' });
    expect(Diffs.patchObject(before, diff, { retainEmpty: true })).toEqual({
      ...after,
      finish: '',
    });
    expect(Diffs.unpatchObject(after, diff)).toEqual(before);
    // The patch turns `[1]` into `[1`, which does not parse, and a list has no raw text to fall
    // back on.
    expect(() =>
      Diffs.patchObject(
        { tags: [1] },
        {
          tags: [
            [0, '[1'],
            [-1, ']'],
          ],
        },
      ),
    ).toThrow("Failed to parse patch result (Patching property 'tags'). Is the diff reversed?");
  });

  it('patches lists both ways', () => {
    const diff = Diffs.diffArrayProp({ tags: ['c', 'a'] }, { tags: ['a', 'b'] }, 'tags');
    expect(diff).toEqual([
      [-1, 'b'],
      [1, 'c'],
    ]);
    expect(Diffs.patchArray(['a', 'b'], diff)).toEqual(['a', 'c']);
    expect(Diffs.unpatchArray(['a', 'c'], diff)).toEqual(['a', 'b']);
    // Removing the absent `b` does nothing, so only the addition remains.
    expect(Diffs.patchArray(null, diff)).toEqual(['c']);
  });

  it('tells changes from what is common', () => {
    const common = { name: [], type: [[0, 'x']], tier: null };
    expect(Diffs.isDifferent(common)).toBe(false);
    for (const change of [
      [
        [0, 'x'],
        [1, 'y'],
      ],
      [{ id: 1 }],
      'card',
    ]) {
      // A fresh copy for each case, because `removeCommon` deletes from the record it is given.
      const diff = { ...common, change };
      expect(Diffs.isDifferent(diff)).toBe(true);
      Diffs.removeCommon(diff);
      expect(diff).toEqual({ change });
    }
  });
});
