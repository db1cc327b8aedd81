import { Service } from '@angular/core';

export interface LocaleOptions {
  default?: string;
  /** "en" in place of "en-US". */
  languageCodeOnly?: boolean;
}

const DEFAULT_LOCALE = 'en-US';

@Service()
export class LocaleService {
  /** Making a format costs far more than using one, and a list shows hundreds of prices. */
  private readonly formats = new Map<string, Intl.NumberFormat>();

  getBrowserLocales({ default: fallback, languageCodeOnly }: LocaleOptions = {}): string[] {
    const { languages = [navigator.language] } = navigator;
    return (languages ?? (fallback ? [fallback] : []))
      .map((tag) => tag.trim().replaceAll('_', '-'))
      .map((tag) => (languageCodeOnly ? tag.replace(/-.*/, '') : tag));
  }

  getBrowserLocale(options?: LocaleOptions): string | undefined {
    return this.getBrowserLocales(options)[0];
  }

  formatCurrency(amount: number, currency: string): string {
    const locale = this.getBrowserLocale() || DEFAULT_LOCALE;
    const key = `${locale} ${currency}`;
    const format = this.formats.get(key) ?? currencyFormat(locale, currency);
    this.formats.set(key, format);
    return format.format(amount);
  }
}

function currencyFormat(locale: string, currency: string): Intl.NumberFormat {
  try {
    return new Intl.NumberFormat(locale, { style: 'currency', currency });
  } catch {
    // Some systems report tags such as "en-US@posix".
    return new Intl.NumberFormat(DEFAULT_LOCALE, { style: 'currency', currency });
  }
}
