/*
 * Formats a given amount, where its sibling for cards looks the amount up. The input is first
 * reduced to a number or null; null leads to the default text, and a number is converted by the
 * price context once that is ready. Sign, amount and code can be switched on and off separately,
 * and the signs are styled as asides only while the amount is shown.
 */
import { booleanAttribute, Component, computed, inject, Injector, input } from '@angular/core';
import { toObservable } from '@angular/core/rxjs-interop';
import { defer } from 'rxjs';
import { PriceContext, toStructuredPrice } from '#cards/core';
import { type Nil, Numbers } from '#util';

/** An amount of money in the user's currency. */
@Component({
  selector: 'qv-price',
  template: `
    @if (shown(); as price) {
      @if (format() && price.prefix) {
        <span class="prefix" [class.aside]="showAmount()" [textContent]="price.prefix"></span>
      }
      @if (showAmount()) {
        <span class="price" [class.missing]="!price.exists" [textContent]="price.price"></span>
      }
      @if (format() && price.suffix) {
        <span class="suffix" [class.aside]="showAmount()" [textContent]="price.suffix"></span>
      }
      @if (showCode() && price.currency) {
        <span class="code" [class.aside]="showAmount()" [textContent]="price.currency"></span>
      }
    }
  `,
  styleUrl: './price.css',
})
export class PriceComponent {
  private readonly prices = inject(PriceContext);
  private readonly injector = inject(Injector);

  /**
   * Null means no price, while 0 is a real amount and is shown as such.
   */
  readonly price = input(null, { transform: (value: unknown) => Numbers.ensureFloat(value, null) });
  /** The currency to show; the user's unless given. */
  readonly code = input<string | Nil>();
  /** The currency of the amount; US dollars unless given. */
  readonly sourceCode = input<string | Nil>();
  /** Shown when there is no price. */
  readonly default = input<string | Nil>();
  readonly format = input(true, { transform: booleanAttribute });
  readonly showAmount = input(true, { transform: booleanAttribute });
  readonly showCode = input(false, { transform: booleanAttribute });

  /**
   * Tells a parent that the default text stands in for a price; an empty default doesn't count.
   */
  readonly defaulted = computed(() => this.price() === null && !!this.default());
  /**
   * The stream is made on subscription, which may happen outside an injection context, so the
   * injector is handed over. Each subscriber gets a stream of its own.
   */
  readonly defaulted$ = defer(() => toObservable(this.defaulted, { injector: this.injector }));

  protected readonly shown = computed(() => {
    const amount = this.price();
    // This comes before the check for readiness because the default text needs no rates and can be
    // shown at once.
    if (amount === null) return toStructuredPrice(null, this.default());
    if (!this.prices.ready()) return null;
    // Both codes may be missing. With only a target of GBP, 10 dollars read as 8.00 at the rates
    // of the tests.
    return this.prices.structure(amount, { from: this.sourceCode(), to: this.code() });
  });
}

export const PriceModule = [PriceComponent] as const;
