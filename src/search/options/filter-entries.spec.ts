/*
 * Pins down what the entry functions return for lists, sets, ranges and free texts. They are pure,
 * so a test passes the current entry in and compares the new one, where null means that the filter
 * goes.
 */
import type { SearchFilter } from '#cards/core';
import {
  collectorNumberValidator,
  isValidText,
  withoutValue,
  withRange,
  withSets,
  withText,
  withTextToggled,
  withValues,
} from './filter-entries';

/**
 * The combinator comes first so that the values can follow as loose arguments.
 */
const list = (combinator: SearchFilter['combinator'], ...value: string[]): SearchFilter => ({
  group: 'general',
  type: 'list',
  combinator,
  value,
});

describe('the entry of a list', () => {
  // A first value gets "any"; later edits keep what was chosen, such as "not".
  it('keeps its combinator while it has values, and goes with the last', () => {
    expect(withValues('general', ['R'], null)).toEqual(list('any', 'R'));
    expect(withValues('general', ['G'], list('not', 'R'))).toEqual(list('not', 'G'));
    expect(withoutValue('general', 'R', list('all', 'R', 'G'))).toEqual(list('all', 'G'));
    expect(withoutValue('general', 'R', list('all', 'R'))).toBeNull();
    expect(withValues('general', undefined, list('all', 'R'))).toBeNull();
  });

  // The card_count of 81 must not reach the stored value.
  it('stores no more of a set than names it', () => {
    const set = { code: 'vsp', name: 'Vesper Rising', type: 'core' };
    const chosen = [{ ...set, card_count: 81 }];
    expect(withSets('general', chosen, null)?.value).toEqual([set]);
  });
});

it('writes a range unless it is the full one', () => {
  const value = { lower: 2, upper: 15, min: 0, max: 15 };
  expect(withRange('advanced', value)).toMatchObject({ type: 'slider', value });
  expect(withRange('advanced', { ...value, lower: 0 })).toBeNull();
});

describe('the entry of free texts', () => {
  // A null combinator counts as none chosen, so "draw" gets "all" and is still held once. The
  // trailing space of "draw " is kept.
  it('begins with the default combinator, and takes a text once', () => {
    expect(withText('general', 'draw ', null)).toEqual(list('all', 'draw '));
    expect(withText('general', '42', null, 'any')).toEqual(list('any', '42'));
    expect(withText('general', 'draw', list(null, 'draw'))).toEqual(list('all', 'draw'));
    expect(withText('general', 'b', list('not', 'a'))).toEqual(list('not', 'a', 'b'));
  });

  // Turning "!a" back into "a" meets the "a" already there, and the two become one.
  it('toggles a text in its place, never into a double, and drops the combinator', () => {
    expect(withTextToggled('general', 'a', list('all', 'a', 'b'))).toEqual(list(null, '!a', 'b'));
    expect(withTextToggled('general', '!a', list('all', '!a', 'a'))).toEqual(list(null, 'a'));
  });

  it('takes no blank text, excluded or not', () => {
    expect(['', '  ', '!', '! ', '!a'].filter((text) => isValidText(text))).toEqual(['!a']);
  });

  // A sign alone, a sign after the number and a doubled sign all fail; the empty text is refused
  // as blank before the validator runs.
  it('takes collector numbers with one comparison at most', () => {
    const valid = ['42', '<100', '>=200', '=7', '12a'];
    const texts = [...valid, '<', '100<', '<<5', ''];
    expect(texts.filter((text) => isValidText(text, collectorNumberValidator))).toEqual(valid);
  });
});
