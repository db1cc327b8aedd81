import { booleanAttribute, Component, computed, input } from '@angular/core';
import { PriceComponent } from '#cards/components';
import type { CardLike } from '#cards/core';
import { priceRowsOf } from './price-rows';

/** The vendors' prices of one printing by finish, all in the user's currency. */
@Component({
  selector: 'qv-version-prices',
  imports: [PriceComponent],
  templateUrl: './version-prices-component.html',
  styleUrls: ['../section.css', './version-prices-component.css'],
})
export class VersionPricesComponent {
  readonly version = input.required<CardLike>();
  /** Says so when there are no prices. */
  readonly showNA = input(false, { transform: booleanAttribute });

  protected readonly groups = computed(() => priceRowsOf(this.version()));
}
