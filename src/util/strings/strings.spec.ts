/*
 * Holds the helpers gathered in `Strings` to exact results, mostly through tables that pair an
 * input with its outcome. Patterns from `generateFuzzyRegex` go on to `test`, `replace`,
 * `execRegex` and `getRegexExerpts`, so one pattern object has to behave alike in all of them. Two
 * properties with random texts complement the tables: one compares such a pattern with a plain
 * `RegExp` of the same source and flags, the other undoes what the escaping functions did.
 */
import * as fc from 'fast-check';
import { MOD_ANCHOR, MOD_GROUPS, MOD_ONLY } from './search-modifiers';
import { Strings } from './strings';

afterEach(() => vi.restoreAllMocks());

describe('small edits', () => {
  it('tells blank values from falsy ones', () => {
    // `[]` is blank because `String([])` is empty, while 0 and false print as visible text.
    // `String({ toString: 1 })` would throw, so records must be recognised before the conversion.
    expect(['  ', null, [], 0, false, ' x ', { toString: 1 }].map(Strings.isNilOrEmpty)).toEqual([
      ...[true, true, true],
      ...[false, false, false, false],
    ]);
  });

  it('capitalises, cleans and cuts, and hands missing texts back', () => {
    // Each white-space character separates words on its own, so the blank, tab and blank come back
    // as three blanks.
    expect(Strings.capitalize('  serra \t angel ')).toBe('Serra   Angel');
    expect(Strings.capitalizeFirst('élan vital')).toBe('Élan vital');
    expect(Strings.capitalize(null)).toBeNull();
    expect(Strings.sanitizeQuotes('“Urza’s”')).toBe('"Urza\'s"');
    expect(Strings.sanitizeDiacritics('Lim-Dûl')).toBe('Lim-Dûl');
    expect(Strings.sanitizeDiacritics('Lim-Dûl', { form: 'NFD' })).toBe('Lim-Dul');
    // Both matches are replaced although the pattern lacks the `g` flag.
    expect(Strings.replaceAll('a1 A2', /a(\d)/i, '$1')).toBe('1 2');
    expect(Strings.split('abc', 1)).toEqual(['a', 'c']);
    expect(Strings.split('abc', 1, { inclusive: true })).toEqual(['a', 'bc']);
    // Position 2 is the last character, and an inclusive cut there is declined, so the text stays
    // whole.
    expect(Strings.split('abc', 2, { inclusive: true })).toEqual(['abc']);
    expect(Strings.generateRandomCode({ length: 0, domain: 'xy' })).toMatch(/^[xy]{6}$/);
  });
});

describe('splitting', () => {
  // Quotes go only when they enclose a whole piece: `"ab"cd` keeps its own, and so does `o:"it's
  // dead"`, though they still hold its blank together. A quote without a partner is ordinary text,
  // and an empty pair gives no piece.
  it.each([
    [`foo "bar baz" 'qux'`, ['foo', 'bar baz', 'qux']],
    ['"ab"cd ef', ['"ab"cd', 'ef']],
    ["Urza's Saga", ["Urza's", 'Saga']],
    ['x "" y', ['x', 'y']],
    ['a\\b c', ['a\\b', 'c']],
    ['a\\b\\c "d"', ['ab\\c', 'd']],
    ['a\\\\b "c"', ['a\\b', 'c']],
    ['"open end', ['"open', 'end']],
    ['\\"a b"', ['"a', 'b"']],
    [`o:"it's dead" x`, [`o:"it's dead"`, 'x']],
    [' \t ', []],
  ])('splits %s at blanks outside quotes', (text, pieces) => {
    expect(Strings.splitQuoted(text)).toEqual(pieces);
  });

  it('unquotes strictly only what one pair encloses', () => {
    const strictly = (text: string) => Strings.unquote(text, { strict: true });
    // Strict mode peels nested pairs of one kind, but leaves the text alone if that quote or a
    // line break occurs inside.
    expect(['"a"', '""a""', '"a"b"', '"a\nb"', '"', `"'a'"`].map(strictly)).toEqual([
      ...['a', 'a', '"a"b"', '"a\nb"', '"', "'a'"],
    ]);
    // Without `strict`, the quotes at the two ends need not match in kind or number.
    expect(Strings.unquote(`'"a"b\``)).toBe('a"b');
  });

  // A stray closing parenthesis is dropped, an open one is closed by the end of the text, and
  // escaped ones stay in the word with their backslashes.
  it.each([
    ['a(b c)d', ['a', ['b', 'c'], 'd']],
    ['a) b', ['a', 'b']],
    ['((a', [[['a']]]],
    ['a\\(b\\) c', ['a\\(b\\)', 'c']],
  ])('nests %s', (text, tokens) => {
    expect(Strings.parseParenthesis(text)).toEqual(tokens);
  });

  // An opening bracket that is never closed protects nothing, so `a.{b.c` is still cut at its
  // second dot. `keep` removes the quotes from the piece, yet they still shield the dot between
  // them.
  it.each([
    ['a.b.', {}, ['a', 'b', '']],
    ['a\\.b.c\\\\', {}, ['a.b', 'c\\\\']],
    ['a."b.c".d', { quotes: true }, ['a', '"b.c"', 'd']],
    ['a,{b,[c,d]},e)', { brackets: true, separator: ',' }, ['a', '{b,[c,d]}', 'e)']],
    ['a.{b.c', { brackets: true }, ['a', '{b', 'c']],
    ['"a.b".c', { quotes: ['"'], keep: (value: string) => value !== '"' }, ['a.b', 'c']],
  ])('splits %s outside quotes and brackets', (text, options, pieces) => {
    expect(Strings.splitCustom(text, options)).toEqual(pieces);
  });

  it('lets a callback keep a separator, and refuses what it cannot split', () => {
    // Only a true answer splits: the first dot follows `a` and stays, the second follows `b` and
    // cuts.
    expect(Strings.splitCustom('a.b.c', (state) => state.prev() !== 'a')).toEqual(['a.b', 'c']);
    expect(() => Strings.splitCustom('a.{b', { brackets: true, strict: true })).toThrow(
      'Unmatched: "{b", at column 3',
    );
    expect(() => Strings.splitCustom(1 as never)).toThrow('expected a string');
  });
});

describe('search patterns', () => {
  // By default each word is a lookahead from the same spot, so their order is free. `MOD_ONLY`
  // consumes the words in the order given, and `MOD_ANCHOR` trades the `g` flag for `^` and `m`.
  it.each([
    ['lightning bolt', [], '/(?=.*lightning)(?=.*bolt)/gi'],
    ['lightning bolt', [MOD_ONLY, MOD_GROUPS], '/(lightning).*?(bolt)/gi'],
    ['lightning bolt', [MOD_ANCHOR], '/^(?=.*lightning)(?=.*bolt)/im'],
    ['"a b" c', [], '/(?=.*a b)(?=.*c)/gi'],
    ['"a b" c', [MOD_ONLY], '/a.*?b.*?c/gi'],
    ["jace's (mind.", [], "/(?=.*jace's)(?=.*\\(mind\\.)/gi"],
    ['', [], '/(?=.*)/gi'],
    ['', [MOD_ONLY, MOD_GROUPS], '/()/gi'],
  ])('builds the pattern of %j with %j', (term, modifiers, pattern) => {
    expect(String(Strings.generateFuzzyRegex(term, ...modifiers))).toBe(pattern);
  });

  it.each([
    ['nazgul', 'Nazgûl'],
    ['елки', 'Ёлки'],
    ['andúril flame', 'ANDÚRIL, Flame of the West'],
    ['lim-dûl a\\d', 'Lim-Dûl, á\\d'],
    ['urzas will-o-the', "Urza's Will-o'-the-Wisp"],
    ['urza’s', "Urza's"],
    ["urza's", 'Urza’s'],
    ['istanbul', 'İstanbul'],
    ['İstanbul', 'istanbul'],
    ['İstanbul'.toLowerCase(), 'İstanbul'],
    ['ısparta', 'Isparta'],
    ['nazgul', 'Nazgûl'.normalize('NFD')],
  ])('finds %j in "%s", and excerpts it as it is written', (term, text) => {
    expect(Strings.generateFuzzyRegex(term).test(text)).toBe(true);
    // Excerpts need `MOD_ONLY`, since a pattern of mere lookaheads matches an empty stretch and
    // yields none.
    const [found] = Strings.getRegexExerpts(Strings.generateFuzzyRegex(term, MOD_ONLY), text);
    // Lowercasing `İ` gives two code units, and NFD adds one for each mark, so offsets in a folded
    // text can be off in the original. Joining the parts proves that the original was cut at the
    // right places.
    expect(found && found.prefixFull + found.exerpt + found.suffixFull).toBe(text);
  });

  it('finds exactly what the engine finds with the same pattern', async () => {
    // The size `max` lets lengths go up to `maxLength`. The few letters make matches frequent, and
    // the line break in the texts tests that `.` stops there.
    const textOf = (letters: string, maxLength: number) =>
      fc.string({ unit: fc.constantFrom(...letters), maxLength, size: 'max' });
    const modifiers = fc.subarray([MOD_ONLY, MOD_GROUPS, MOD_ANCHOR]);
    await fc.assert(
      fc.property(textOf('ab. "', 7), textOf('aAbb. \n', 24), modifiers, (term, text, chosen) => {
        const linear = Strings.generateFuzzyRegex(term, ...chosen);
        const plain = new RegExp(linear.source, linear.flags);
        expect(Strings.execRegex(linear, text)).toEqual(Strings.execRegex(plain, text));
        expect(text.replace(linear, '<$&>')).toBe(text.replace(plain, '<$&>'));
        // Keep this after `replace`, which leaves the `lastIndex` of a global pattern at 0.
        // Otherwise `plain.test` could start in the middle of the text.
        expect(linear.test(text)).toBe(plain.test(text));
      }),
      { numRuns: 1500 },
    );
  });

  it('gives up on a long text without trying every placing of the words', () => {
    // The engine alone would need years for the first and minutes for the second.
    const text = 'the creature '.repeat(50_000);
    for (const modifier of [MOD_ONLY, '']) {
      const pattern = Strings.generateFuzzyRegex('the e t creature zzz', modifier);
      expect(Strings.execRegex(pattern, text)).toEqual([]);
    }
  });

  it('tests each text from its start', () => {
    const pattern = Strings.generateFuzzyRegex('bolt', MOD_ONLY);
    // An ordinary global pattern would resume at 14, the end of the first name, and miss the
    // shorter second one.
    expect(['Lightning Bolt', 'Bolt'].map((name) => pattern.test(name))).toEqual([true, true]);
  });

  it('ends a scan at an empty match, at the first of a plain pattern, or when told', () => {
    // An empty match does not move `lastIndex`, so going on would find it forever.
    expect(Strings.execRegex(/x*/g, 'abc')).toHaveLength(1);
    expect(Strings.execRegex(/a/, 'aaa')).toHaveLength(1);
    // The match at index 1 is still part of the result, though the callback stops the scan there.
    expect(Strings.execRegex(/a/g, 'aaa', ({ index }, stop) => index && stop())).toHaveLength(2);
  });

  it('cuts excerpts with a window around each match', () => {
    const text = 'An ox and another ox and a third ox';
    const options = { window: 4, limit: 2, location: 'name' };
    // Only three characters precede the first match, fewer than the window of 4, so its prefix is
    // complete. The limit leaves out the third `ox`.
    expect(Strings.getRegexExerpts(/ox/g, text, options)).toMatchObject([
      { index: 3, prefix: 'An ', prefixTruncated: false, suffix: ' and', suffixTruncated: true },
      { location: 'name', exerpt: 'ox', prefix: 'her ', prefixTruncated: true, value: text },
    ]);
    expect(Strings.getRegexExerpts(Strings.generateFuzzyRegex('ox'), text)).toEqual([]);
  });
});

describe('ensureUniqueName', () => {
  // A number in parentheses at the end is read as a counter, even if it is a year. Existing names
  // are compared without outer blanks, and missing ones are skipped.
  it.each([
    ['Deck', [], 'Deck'],
    ['Deck', [' Deck ', null, 'Deck (1)'], 'Deck (2)'],
    ['Deck( 3 ) ', [], 'Deck (3)'],
    ['Trades (2024)', ['Trades', 'Trades (2024)'], 'Trades (2025)'],
    ['A (99999999999999999999)', ['A (99999999999999999999)'], 'A (100000000000000000000)'],
  ])('names a copy of %j beside %j', (name, existing, unique) => {
    expect(Strings.ensureUniqueName(name, existing)).toBe(unique);
  });

  it('falls back to the base when the tries run out or the names are unreadable', () => {
    const log = vi.spyOn(console, 'error').mockReturnValue();
    // The bare name returned here is itself taken, so callers cannot rely on a unique result once
    // the tries are used up.
    expect(Strings.ensureUniqueName('Deck', ['Deck', 'Deck (1)', 'Deck (2)'], 3)).toBe('Deck');
    expect(Strings.ensureUniqueName('Deck (2)', [7 as never])).toBe('Deck');
    expect(log).toHaveBeenCalledOnce();
  });
});

describe('escaping', () => {
  // `amp;` and `x3C` can land behind `&` or a backslash, which makes texts that already look
  // escaped.
  const awkward = fc.string({ unit: fc.constantFrom(...'\\&<>"\'\n\r\t\u00A0nx', 'amp;', 'x3C') });

  it('is undone by unescaping', async () => {
    await fc.assert(
      fc.property(awkward, (text) => {
        expect(Strings.unescapeJavaScript(Strings.escapeJavaScript(text))).toBe(text);
        expect(Strings.escapeAttribute(text)).not.toMatch(/[<>"']/);
        // Line ends are the one loss in the round trip: both `\r\n` and a lone `\r` come back as
        // `\n`.
        expect(Strings.unescapeAttribute(Strings.escapeAttribute(text, { preserveCR: true }))).toBe(
          text.replace(/\r\n?/g, '\n'),
        );
      }),
    );
  });

  it('refuses sequences that it does not write', () => {
    expect(() => Strings.unescapeAttribute('a & b')).toThrow('unsafe entity');
    // `\x41` is valid JavaScript for `A`, but still refused.
    expect(() => Strings.unescapeJavaScript('\\x41')).toThrow('content: [\\x]');
    expect(() => Strings.unescapeJavaScript('end\\')).toThrow('content: [\\]');
  });
});
