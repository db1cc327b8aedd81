export interface CurrencyConfig {
  base: string;
  /** Display names by code. */
  currencies: Readonly<Record<string, string>>;
  /** How many units of each currency one US dollar is worth. */
  rates: Readonly<Record<string, number>>;
  /** The date of the rates. */
  created?: Date | string;
  /** When this copy was downloaded. */
  updated?: Date | string;
}

/** One entry of the currency picker. */
export interface CurrencyOption {
  code: string;
  name: string;
  display: string;
}

export const DEFAULT_CURRENCY = { name: 'United States Dollar', code: 'USD' } as const;

/** Dated so long ago that it is replaced at the first chance. */
export const DEFAULT_CURRENCY_CONFIG: Readonly<CurrencyConfig> = {
  base: 'USD',
  currencies: { USD: DEFAULT_CURRENCY.name },
  rates: { USD: 1 },
  created: new Date(0),
  updated: new Date(0),
};

/** Event tickets are no currency that a bank quotes; they count one to one with dollars. */
export const TICKET_CURRENCY = { name: 'MTGO Tix', code: 'TIX' } as const;
