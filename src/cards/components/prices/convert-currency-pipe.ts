/*
 * Turns any value into a stream of converted, rounded numbers. Each call of the pipe builds a new
 * stream from the currency settings and the user's currency, so a template has to subscribe to it,
 * and a change of either gives a new number. Input that is no number becomes 0, or is passed
 * through at once if the options ask for it.
 */
import { inject, Pipe, type PipeTransform } from '@angular/core';
import { combineLatest, debounceTime, map, type Observable, of } from 'rxjs';
import { CurrencyService } from '#cards/core';
import { type Nil, Numbers } from '#util';

export interface ConvertCurrencyOptions {
  /** US dollars unless given. */
  from?: string | Nil;
  /** The user's currency unless given. */
  to?: string | Nil;
  precision?: number;
  /** Passes on what is no number, instead of 0. */
  ignoreInvalid?: boolean;
}

/** An amount in the user's currency, as a stream that follows the rates. */
@Pipe({ name: 'convertCurrency' })
export class ConvertCurrencyPipe implements PipeTransform {
  private readonly currencies = inject(CurrencyService);

  transform(
    amount: unknown,
    options?: ConvertCurrencyOptions & { ignoreInvalid?: false },
  ): Observable<number>;
  transform<T>(amount: T, options: ConvertCurrencyOptions): Observable<number | T>;
  transform(amount: unknown, options: ConvertCurrencyOptions = {}): Observable<unknown> {
    const { from, to, precision = 2, ignoreInvalid } = options;
    const value = Numbers.ensureFloat(amount, null);
    // This stream gives the value once and ends; it doesn't wait for the rates.
    if (value === null && ignoreInvalid) return of(amount);

    const { currencies } = this;
    // Nothing comes out until both sources have given a value. The debounce of 0 joins changes
    // that arrive together, so no result mixes a new currency with old rates for a moment.
    return combineLatest([currencies.getConfig$(), currencies.getCurrencyCode$()]).pipe(
      debounceTime(0),
      map(([config, preferred]) => {
        // An unknown code counts as not given, so a bad target falls back to the user's currency.
        const known = (code: string | Nil) =>
          currencies.isValidCode(code, { config }) ? code : null;
        const conversion = { config, sourceCurrency: known(from) };
        const converted = currencies.convertAmount(value ?? 0, known(to) ?? preferred, conversion);
        // Turning the text back into a number drops trailing zeros: 9.00 comes out as 9.
        return Number(converted.toFixed(precision));
      }),
    );
  }
}
