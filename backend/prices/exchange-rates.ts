/** Units per US dollar. The back end asks nobody, so these are rounded rates of one day. */
const RATES = {
  USD: 1,
  AUD: 1.61,
  BRL: 6.18,
  CAD: 1.44,
  CHF: 0.91,
  CLP: 995,
  CNY: 7.3,
  CZK: 24.3,
  DKK: 7.2,
  EUR: 0.96,
  GBP: 0.8,
  HKD: 7.77,
  HUF: 397,
  ILS: 3.64,
  INR: 85.6,
  JPY: 157,
  KRW: 1470,
  MXN: 20.8,
  MYR: 4.47,
  NOK: 11.4,
  NZD: 1.79,
  PHP: 58,
  PLN: 4.13,
  SEK: 11.1,
  SGD: 1.37,
  THB: 34.3,
  TRY: 35.4,
  TWD: 32.8,
  ZAR: 18.9,
};

const RATES_DAY = '2025-01-01T00:00:00.000Z';

export function exchangeRates() {
  const names = new Intl.DisplayNames('en', { type: 'currency' });
  const currencies = Object.fromEntries(Object.keys(RATES).map((code) => [code, names.of(code)]));
  return {
    base: 'USD',
    currencies: { ...currencies, USD: 'United States Dollar' },
    rates: RATES,
    created: RATES_DAY,
    updated: RATES_DAY,
  };
}
