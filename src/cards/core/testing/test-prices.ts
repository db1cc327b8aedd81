/*
 * Sets exchange rates and price preferences through the injected services, so that tests of prices
 * start from known numbers.
 */
import { TestBed } from '@angular/core/testing';
import { PreferencesService } from '#core';
import { CurrencyService } from '../currencies';

/**
 * Units for one USD, the base below: 10 USD are 100 SEK.
 */
export const TEST_RATES = { USD: 1, EUR: 0.9, GBP: 0.8, SEK: 10, TIX: 1 };

export interface TestPriceChoice {
  source?: string;
  point?: string;
  currency?: string;
}

/** Puts `TEST_RATES` in force, and plays the user's choice. Needs `provideTestCore()`. */
export async function choosePrices({ source, point, currency }: TestPriceChoice = {}) {
  const currencies = TestBed.inject(CurrencyService);
  await currencies.saveConfig({
    base: 'USD',
    currencies: Object.fromEntries(Object.keys(TEST_RATES).map((code) => [code, code])),
    rates: TEST_RATES,
    updated: new Date(),
  });
  await currencies.ready();

  const service = TestBed.inject(PreferencesService);
  // Editing a clone leaves the service's current preferences alone until the save. A choice left
  // out stays as it was.
  const preferences = structuredClone(service.preferences());
  const { general, prices } = preferences.filters;
  if (source) prices.preferredSource = source;
  if (point) prices.preferredPoint = point;
  if (currency) general.defaultCurrencyCode = { code: currency };
  service.savePreferencesLocal(preferences);
}
