/*
 * Prepares entries and options for the writers in `card-list-formats`, which do no waiting or
 * injecting themselves. Tables and checklists pass through `withPrices`, which fills in the price
 * functions that the caller left out; the simple text has no prices and skips that step.
 */
import { inject, Service } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { type CardLike, CurrencyService, PriceService } from '#cards/core';
import { PreferencesService } from '#core';
import type { Nil } from '#util';
import {
  escapeQuotes,
  type ExportOptions,
  type PricedExportOptions,
  writeCardsAsChecklist,
  writeCardsAsCSV,
  writeCardsAsText,
} from './card-list-formats';

type Entries<Entry> = readonly (Entry | Nil)[] | Nil;

/** Writes the entries of a deck or binder as text, priced as the user has chosen. */
@Service()
export class CardListExporter {
  private readonly prices = inject(PriceService);
  private readonly currency = inject(CurrencyService);
  private readonly preferences = inject(PreferencesService);

  readonly escapeQuotes = escapeQuotes;

  /** A table that `CardListImporter` reads back. */
  async convertToCSV<Entry extends CardLike>(
    entries: Entries<Entry>,
    options?: ExportOptions<Entry>,
  ): Promise<string> {
    return writeCardsAsCSV(present(entries), await this.withPrices(options));
  }

  async convertToChecklist<Entry extends CardLike>(
    entries: Entries<Entry>,
    options?: ExportOptions<Entry>,
  ): Promise<string> {
    return writeCardsAsChecklist(present(entries), await this.withPrices(options));
  }

  async convertToText(
    entries: Entries<CardLike>,
    options?: { mergeEntries?: boolean },
  ): Promise<string> {
    return writeCardsAsText(present(entries), options?.mergeEntries);
  }

  private async withPrices<Entry extends CardLike>(
    options: ExportOptions<Entry> = {},
  ): Promise<PricedExportOptions<Entry>> {
    // The three are independent, so they load side by side. If one of them fails, the export fails
    // with it. `firstValueFrom` takes the preferences as they are now and doesn't follow later
    // changes.
    const [preferences, getPrice, config] = await Promise.all([
      firstValueFrom(this.preferences.getPreferences()),
      this.prices.getPriceFn(),
      this.currency.getConfig(),
    ]);
    // The spread stands first, so that an option given as undefined can't overwrite a default set
    // below it.
    return {
      ...options,
      getPriceFn: options.getPriceFn ?? getPrice,
      formatPriceFn:
        options.formatPriceFn ??
        (({ price, currency: sourceCurrency }) =>
          this.currency.formatByPreference(preferences, price, { sourceCurrency, config })),
    };
  }
}

function present<Entry>(entries: Entries<Entry>): Entry[] {
  // Makes a new list, so the caller's entries stay untouched; no list at all counts as an empty
  // one.
  return entries?.filter((entry): entry is Entry => !!entry) ?? [];
}
