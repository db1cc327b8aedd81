/*
 * Checks the currency functions against tables of input and expected output: an amount to its
 * text, an amount from one currency to another, and a text back to an amount. The last test joins
 * writer and reader, so a change in how amounts are written can fail there although both tables
 * still pass.
 */
import { CurrencyFormatter } from './currency-formatter';

const { convertAmount, detectCurrency, format, getSymbol } = CurrencyFormatter;

describe('CurrencyFormatter', () => {
  it.each([
    ['USD', 12.5, '$12.50'],
    ['USD', -0.04, '-$0.04'],
    ['USD', -0.001, '$0.00'],
    ['AUD', 3, 'A$3.00'],
    ['MXN', 3, '$3.00'],
    ['BRL', 1, 'R$1.00'],
    ['SEK', 10, '10.00 kr'],
    ['JPY', 1234, '¥1234.00'],
    ['CHF', 5, '5.00'],
    ['BHD', 1, '1.000 .د.ب'],
    ['PYG', 5000, '5000.00Gs'],
    ['TIX', 1.5, '1.50 tix'],
    ['BTC', 0.5, '0.5000 ₿'],
    ['QQQ', 2, '2.00'],
    ['constructor', 2, '2.00'],
    [null, null, '$0.00'],
  ])('writes %s %s as %s', (code, amount, text) => {
    // An amount that rounds to zero loses its minus sign, and "constructor" must count as an
    // unknown code instead of finding a property that objects inherit.
    expect(format(code, amount)).toBe(text);
  });

  it('has a named row for every currency, and for tickets', () => {
    const rows = Object.values(CurrencyFormatter.FORMATS);
    expect(rows.filter(({ name, fractionSize }) => name && fractionSize >= 0)).toHaveLength(183);
    expect([undefined, 'CAD', 'CHF', 'usd'].map(getSymbol)).toEqual(['$', 'CA$', '', '']);
  });

  it.each([
    [10, 'USD', 'EUR', 9],
    ['9', 'EUR', 'USD', 10],
    [10, 'EUR', 'GBP', (10 / 0.9) * 0.8],
    [10, 'USD', 'SEK', 10],
    [10, 'NOK', 'eur', 10],
    [10, 'EUR', null, 10],
    ['much', 'USD', 'EUR', 0],
  ])('converts %s %s into %s', (amount, sourceCurrency, target, expected) => {
    // NOK has a zero rate and SEK has none; both leave the amount as it is. Euros to pounds go
    // through the base: 10 / 0.9 * 0.8 is about 8.89.
    const config = { rates: { USD: 1, EUR: 0.9, GBP: 0.8, NOK: 0 } };
    expect(convertAmount(amount, target, { sourceCurrency, config })).toBeCloseTo(expected);
  });

  it.each([
    ['$5', 'USD 5'],
    ['A$5', 'AUD 5'],
    ['CA$4', 'CAD 4'],
    ['EC$4', 'XCD 4'],
    ['US$ 4', 'USD 4'],
    ['5 kr', 'DKK 5'],
    ['1.50 TIX', 'TIX 1.5'],
    ['$1,234.56', 'USD 1234.56'],
    ['€1.234,56', 'EUR 1234.56'],
    ['12,50 zł', 'PLN 12.5'],
    ['$1,234', 'USD 1234'],
    ['$0', 'USD 0'],
    ['1,234,567', 'GBP 1234567'],
    ['1.234.567,8', 'GBP 1234567.8'],
    ['1.234.567', 'GBP 1234567'],
    ['€1\u202f234,50', 'EUR 1234.5'],
    ["1'234.50", 'GBP 1234.5'],
    ['0,125', 'GBP 0.125'],
    ['10,125', 'GBP 10125'],
    ['1,2345', 'GBP 1.2345'],
    ['-2,5', 'GBP -2.5'],
    ['EUR 5', null],
    ['$.', null],
    ['', null],
  ])('reads %j as %s where pounds are the default', (text, expected) => {
    const found = detectCurrency(text, { default: 'gbp' });
    expect(found && `${found.code} ${found.amount}`).toBe(expected);
  });

  it('reads no bare number without a default, and only the currencies asked for', () => {
    // With the full index "5 kr" reads as DKK; an index of SEK alone shows that the search stays
    // within it.
    const index = Object.fromEntries(
      Object.entries(CurrencyFormatter.FORMATS).filter(([code]) => code === 'SEK'),
    );
    expect(detectCurrency('5')).toBeNull();
    expect(detectCurrency('5 kr', { index })).toMatchObject({ code: 'SEK', symbol: 'kr' });
    expect(detectCurrency('5', { index, default: 'USD' })).toBeNull();
  });

  it('reads back the amount that it wrote, in every currency', () => {
    // The code found is not compared, because several currencies share a symbol. A text that gives
    // null counts as misread too.
    const misread = Object.keys(CurrencyFormatter.FORMATS).filter(
      (code) => detectCurrency(format(code, 1234.5), { default: code })?.amount !== 1234.5,
    );
    expect(misread).toEqual([]);
  });
});
