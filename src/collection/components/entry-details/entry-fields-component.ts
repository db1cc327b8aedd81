import { Component, computed, inject, input, output, signal } from '@angular/core';
import { PriceComponent } from '#cards/components';
import {
  type CardDetails,
  CardLanguagePipe,
  type CardLike,
  PriceContext,
  readTypedPrice,
} from '#cards/core';
import { InputDatetimeComponent, ScopedTimer, SelectOnFocusDirective } from '#ui';
import { Dates, Numbers } from '#util';
import { EntryChoiceComponent } from './entry-choice-component';
import { StoredValueDirective } from './stored-value-directive';

/** The details that changed. Null removes one. */
export type EntryDetailsPatch = { [Key in keyof CardDetails]?: CardDetails[Key] | null };

const PRICES = [
  { key: 'priceAcquired', label: 'Acquired price', ariaLabel: 'Price acquired' },
  { key: 'priceSale', label: 'Sale/Trade price', ariaLabel: 'Price sale' },
] as const;
type PriceKey = (typeof PRICES)[number]['key'];

const LANGUAGES = 'en es fr de it pt jp ko ru zhs zht he la grc ar sa ph'.split(' ');
const CONDITIONS = [
  'mint',
  'near mint',
  'slightly played',
  'moderately played',
  'heavily played',
  'damaged',
];
const SIGNING_STATES = ['signed', 'not signed', 'sent', 'received'];
const ALTERATION_STATES = ['altered', 'not altered', 'sent', 'received'];

/** The lower half is built after the upper one has been drawn. */
const LOWER_HALF_DELAY_MS = 100;

/**
 * The details that entries of decks and binders share: finish, prices, date, language, condition,
 * signing, alteration and notes. Children stand below the finish. Build it anew for each entry.
 */
@Component({
  selector: 'qv-entry-fields',
  imports: [
    EntryChoiceComponent,
    InputDatetimeComponent,
    PriceComponent,
    SelectOnFocusDirective,
    StoredValueDirective,
  ],
  templateUrl: './entry-fields-component.html',
  styleUrl: './entry-fields-component.css',
  host: { class: 'q-entry-rows' },
})
export class EntryFieldsComponent {
  readonly card = input.required<CardLike>();
  readonly details = input.required<CardDetails>();
  /** Prices in it are in US dollars. */
  readonly changed = output<EntryDetailsPatch>();

  private readonly money = inject(PriceContext);
  private readonly languageNames = new CardLanguagePipe();

  protected readonly prices = PRICES;
  protected readonly languages = LANGUAGES;
  protected readonly conditions = CONDITIONS;
  protected readonly signingStates = SIGNING_STATES;
  protected readonly alterationStates = ALTERATION_STATES;
  protected readonly hasLowerHalf = signal(false);
  protected readonly added = computed(() => Dates.ensureDate(this.details().added)?.toISOString());
  protected readonly languageName = (code = '') => this.languageNames.transform(code) ?? '';

  constructor() {
    new ScopedTimer().start(LOWER_HALF_DELAY_MS, () => this.hasLowerHalf.set(true));
  }

  protected shownPrice(key: PriceKey): string {
    const dollars = this.details()[key];
    return Numbers.isNumeric(dollars) ? this.money.convert(dollars).toFixed(2) : '';
  }

  /**
   * An emptied field removes the price: 0 would say that the card came for free. A text that is no
   * price changes nothing.
   */
  protected typePrice(key: PriceKey, text: string): void {
    const price = readTypedPrice(text);
    if (text.trim() && (price === null || price < 0)) return;
    const exchange = { from: this.money.currency(), to: 'USD' } as const;
    const dollars = price === null ? null : this.money.convert(price, exchange);
    if (dollars !== (this.details()[key] ?? null)) this.changed.emit({ [key]: dollars });
  }
}
