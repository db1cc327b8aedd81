/*
 * Checks the way from text to drawn symbols: splitting at the braces, the table of known signs,
 * and which input the component draws. The splitting cases run twice, since a global pattern could
 * carry its position into the next call.
 */
import { render } from '#ui/testing';
import { CARD_SIGNS } from './card-signs';
import { CardSymbolComponent } from './card-symbol-component';
import { textToSymbols } from './text-to-symbols';

describe('card symbols', () => {
  it.each([
    [
      'Pay {2/W} or {w/p}.',
      [{ text: 'Pay ' }, { code: '2W' }, { text: ' or ' }, { code: 'WP' }, { text: '.' }],
    ],
    ['{2}{½}', [{ code: '2' }, { code: '' }]],
    ['{} {W', [{ text: '{} {W' }]],
    ['', null],
    [7, null],
  ])('splits %j alike on every call', (text, parts) => {
    expect([textToSymbols(text), textToSymbols(text)]).toEqual([parts, parts]);
  });

  it('has images for 78 codes, and for pairs in one order only', () => {
    // 26 amounts and letters, 13 named marks, 15 for the single colours (three each), 20 for the
    // ten pairs with and without life, and 4 written out.
    expect(CARD_SIGNS.size).toBe(78);
    expect(['WU', 'UW', 'BGP', 'CP'].map((code) => CARD_SIGNS.has(code))).toEqual([
      true,
      false,
      true,
      false,
    ]);
  });

  it('draws what was set last, and the default when that is nothing', () => {
    const { set, all } = render(CardSymbolComponent, { default: 'C' });
    const drawn = () => all('abbr').map((sign) => sign.getAttribute('aria-label'));
    expect(drawn()).toEqual(['colorless']);
    set({ interpolate: '{2/W}{½}' });
    expect(drawn()).toEqual(['2 or white']);
    set({ colors: ['W', null, '', 'U'] });
    expect(drawn()).toEqual(['white', 'blue']);
    // An empty list gives null instead of an empty array, and only null lets the default through.
    set({ colors: [] });
    expect(drawn()).toEqual(['colorless']);
  });
});
