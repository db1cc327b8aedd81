import { computed, Directive, inject, input } from '@angular/core';
import type { CardListCard } from '#cards/core';
import {
  areControlsDisabled,
  type DeckZone,
  getMaxQuantity,
  getMinQuantity,
  getViolations,
} from '#decks/core';
import { equal } from '#util';
import { DecklistViewController } from '../controller/decklist-view-controller';
import type { RowCard } from '../controller/zone-card';
import { DeckView } from '../page/deck-view';
import { DeckOwnership } from './deck-ownership';

/** What a row or tile knows of its entry. Each value changes only when it does for this entry. */
@Directive()
export abstract class ZoneEntry {
  /** The entry as the deck holds it now, joined with its card. */
  readonly card = input.required<RowCard, CardListCard>({ transform: (card) => card as RowCard });
  readonly zone = input.required<DeckZone>();
  /** The card is a search result or a recommendation. */
  readonly searching = input(false);
  /** The search gives one printing of each card. */
  readonly unique = input(true);

  protected readonly controller = inject(DecklistViewController);
  protected readonly view = inject(DeckView);
  private readonly ownership = inject(DeckOwnership);

  protected readonly editing = this.view.editing;
  protected readonly maxQuantity = computed(() =>
    getMaxQuantity({ format: this.view.format() }, this.card()),
  );
  protected readonly minQuantity = computed(() =>
    getMinQuantity(this.view.deck(), this.zone(), this.card()),
  );
  protected readonly disableControls = computed(() =>
    areControlsDisabled(this.view.deck(), this.zone(), this.card()),
  );
  protected readonly showAdd = computed(
    () => this.searching() || ![0, 1].includes(this.maxQuantity()),
  );
  protected readonly showReduce = computed(() => this.minQuantity() < this.card().quantity);

  protected readonly selected = computed(() =>
    this.view
      .selected()
      .some(({ zone, refId }) => zone === this.zone() && refId === this.card().refId),
  );
  protected readonly violations = computed(
    () => [
      ...new Set(
        getViolations(this.view.violations(), this.zone(), this.card()).map(
          ({ message }) => message,
        ),
      ),
    ],
    { equal },
  );
  protected readonly hasViolations = computed(() => this.violations().length > 0);

  protected readonly isFoil = computed(() => this.hasFinish('foil'));
  protected readonly isEtched = computed(() => this.hasFinish('etched'));
  /** The cheapest printings are the plain ones, so their prices go with no sheen. */
  protected readonly displayFinish = computed(
    () => this.view.displayFinish() && !['lowest', 'budget'].includes(this.view.priceRange() ?? ''),
  );
  /** Whether the very printing matters, rather than a price range over all of them. */
  protected readonly showsPrinting = computed(
    () => !this.view.priceRange() || (this.searching() && !this.unique()),
  );

  protected readonly isShort = computed(() => {
    const { missing, wanted } = this.ownership.shortfallOf(
      this.card(),
      this.zone(),
      this.searching(),
    );
    return missing + wanted > 0;
  });
  protected readonly collection = computed(
    () => this.ownership.countsOf(this.card(), this.zone(), this.searching()),
    { equal },
  );

  protected openDetails(): void {
    this.controller.openCardDetails(this.card(), this.zone());
  }

  protected changeQuantity(difference: number): void {
    this.controller.updateDeckCardQuantityDifference(this.zone(), this.card(), difference, {
      showUndo: true,
    });
  }

  protected showMenu(): void {
    this.controller.showCardMenu(this.card(), this.zone(), { searching: this.searching() });
  }

  private hasFinish(finish: 'foil' | 'etched'): boolean {
    const { details, finishes = [] } = this.card();
    if (details?.finish) return details.finish === finish;
    return finishes.includes(finish) && !finishes.includes('nonfoil');
  }
}
