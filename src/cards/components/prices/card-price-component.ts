/*
 * Works out one price from a few inputs and shows it as prefix, amount and suffix. The computed
 * value waits for the price context, then takes the first source that applies: an override, a
 * summary over all printings, or the price at a point. Amounts in money end in one shared step
 * that adds the percentage and converts the currency, while tickets skip it.
 */
import { booleanAttribute, Component, computed, inject, input } from '@angular/core';
import {
  type CardLike,
  EMPTY_STRUCTURED_PRICE,
  getSupportedFinish,
  PriceContext,
  type PriceRange,
  type PriceVariation,
  type StructuredPrice,
  TIX,
  tixStructuredPrice,
} from '#cards/core';
import { type Nil, Numbers } from '#util';

/** One price of one card, by the user's source and point and in the user's currency. */
@Component({
  selector: 'qv-card-price',
  template: `
    @if (shown(); as price) {
      <ng-content select="[slot=start]" />
      @if (format() && price.prefix) {
        <span class="prefix" [textContent]="price.prefix"></span>
      }
      <span class="price" [class.missing]="!price.exists" [textContent]="price.price"></span>
      @if (format() && price.suffix) {
        <span class="suffix" [textContent]="price.suffix"></span>
      }
      <ng-content select="[slot=end]" />
    } @else {
      <ng-content select="[slot=loading]" />
    }
  `,
  styleUrl: './price.css',
})
export class CardPriceComponent {
  private readonly prices = inject(PriceContext);

  readonly card = input<CardLike | Nil>();
  readonly variation = input<PriceVariation | Nil>();
  /** Instead of the user's preferred point. */
  readonly point = input<string | Nil>();
  /** Shows this range over all printings instead of the printing's own price. */
  readonly summary = input<PriceRange | Nil>();
  /**
   * What is no number counts as one copy, so 'x' shows the price of a single card.
   */
  readonly quantity = input(1, { transform: (value: unknown) => Numbers.ensureInteger(value, 1) });
  readonly percentAdjust = input(0, { transform: (value: unknown) => Numbers.ensureFloat(value) });
  /** A unit price that takes the place of any that is looked up. */
  readonly override = input<number | string | Nil>();
  readonly overrideSourceCurrency = input<string | Nil>();
  /** Whether the currency's sign is shown. */
  readonly format = input(true, { transform: booleanAttribute });
  readonly displayNA = input(true, { transform: booleanAttribute });

  /**
   * Null sends the template to its loading slot. That covers a missing card, a context that isn't
   * ready, and a price that doesn't exist while displayNA is off.
   */
  protected readonly shown = computed(() => {
    const card = this.card();
    if (!card || !this.prices.ready()) return null;
    const price = this.priceOf(card);
    return price.exists || this.displayNA() ? price : null;
  });

  private priceOf(card: CardLike): StructuredPrice {
    // The test is for truth, so null, an empty string and 0 go on to the lookup, while a text such
    // as 'x' is taken and counts as 0.
    if (this.override()) {
      // The override is for one copy: 4.5 with a quantity of 2 gives 9, still in the override's
      // own currency.
      const amount = Numbers.ensureFloat(this.override()) * this.quantity();
      return this.adjusted(amount, this.overrideSourceCurrency());
    }
    // An empty string falls back to the user's point as well, not only null.
    const point = this.point() || this.prices.point();
    const range = this.summary();
    return range ? this.summaryPrice(card, point, range) : this.pointPrice(card, point);
  }

  private summaryPrice(card: CardLike, chosen: string, range: PriceRange): StructuredPrice {
    // Summaries are read by currency. If the user's source is in euros, a chosen 'usd' therefore
    // becomes 'eur'; tickets keep their own point.
    const point = chosen !== TIX && this.prices.pointCurrency() === 'EUR' ? 'eur' : chosen;
    const { price, currency } = this.prices.summaryOf(card, { point, range });
    // The quantity plays no part here, so a lowest price of 10 stays 10 for three copies. The
    // percentage does apply.
    return price ? this.adjusted(price, currency) : EMPTY_STRUCTURED_PRICE;
  }

  private pointPrice(card: CardLike, point: string): StructuredPrice {
    // Prices know a 'default' variation, but finishes don't, so it is looked up as nonfoil.
    const finish = this.variation() === 'default' ? 'nonfoil' : this.variation();
    const { price, currency } = this.prices.priceOf(card, {
      point,
      variation: getSupportedFinish(card, { finish }) ?? undefined,
      default: card.games?.length === 1 && card.games[0] === 'mtgo',
    });
    // A price of 0 counts as missing too and reads as not available.
    if (!price) return EMPTY_STRUCTURED_PRICE;
    const amount = price * this.quantity();
    // Tickets are neither converted nor changed by the percentage. Fixing the digits turns three
    // times 0.1 into 0.30.
    if (currency === 'TIX') return { ...tixStructuredPrice(amount), price: amount.toFixed(2) };
    return this.adjusted(amount, currency);
  }

  private adjusted(amount: number, from: string | Nil): StructuredPrice {
    // The percentage is added before the conversion: 2 with 10 percent becomes 2.20, and a
    // negative percentage lowers the amount.
    return this.prices.structure(amount + (amount * this.percentAdjust()) / 100, { from });
  }
}

export const CardPriceModule = [CardPriceComponent] as const;
