/*
 * Shows a card's quantity on a button whose tint and tooltip come from the same four computed
 * results, so colour and text agree. The parent hands in the card and the ownership signals of the
 * page, and NeedsService picks out what concerns this card. With a zone set, the tint for
 * collected copies is off, and the one for copies in decks appears only while something is missing
 * or wanted.
 */
import { Component, computed, inject, input } from '@angular/core';
import type { CardLike } from '#cards/core';
import { QuantityExplanationComponent, QuantityIndicatorComponent } from '#collection/components';
import { NeedsService } from '#collection/core';
import { ClickOutsideDirective, TooltipDirective } from '#ui';
import type { Ownership } from './ownership';

/** The copies that the metagame plays, tinted by what the user lacks, and explained in a tooltip. */
@Component({
  selector: 'app-ownership-badge',
  imports: [
    ClickOutsideDirective,
    QuantityExplanationComponent,
    QuantityIndicatorComponent,
    TooltipDirective,
  ],
  template: `
    <button
      #tip="tooltip"
      type="button"
      tooltip
      tooltipTitle="Your collection"
      tooltipPosition="bottom"
      tooltipMobileEvent="click"
      tooltipInteractive
      [tooltipDuration]="10000"
      [tooltipTemplate]="explanation"
    >
      <qv-quantity-indicator
        hoverEffect
        [quantity]="card().quantity"
        [collected]="!zone() && collected().havesTotal > 0"
        [missing]="missing() > 0"
        [wanted]="wanted() > 0"
        [custom]="used().havesTotal > 0 && (!zone() || missing() + wanted() > 0)"
      />
    </button>
    <ng-template #explanation>
      <qv-quantity-explanation
        populate
        [card]="card()"
        [suffix]="'to match the meta' + (used().havesTotal ? ' without swapping cards' : '')"
        [headerOverrides]="zone() ? { used: 'decks' } : null"
        [quantitiesCollected]="collected()"
        [quantitiesUsed]="used()"
        [quantityMissing]="missing()"
        [quantityNeeded]="wanted()"
        [quantityUsed]="used().havesTotal"
        (clickOutside)="tip.dismiss()"
      />
    </ng-template>
  `,
  styles: `
    :host {
      display: flex;
    }

    button {
      min-width: var(--q-control);
      height: var(--q-control);
      padding: 0;
      border-radius: var(--q-round-s);
      background: none;
      color: inherit;
      font: inherit;
    }
  `,
})
export class OwnershipBadgeComponent {
  readonly card = input.required<CardLike>();
  readonly ownership = input.required<Ownership>();
  /** The zone of a deck's row. Such a badge is tinted only while copies are lacking. */
  readonly zone = input<string>();

  private readonly needs = inject(NeedsService);

  /**
   * Without a zone every entry passes. With one, entries of that zone pass, and so do those that
   * name no zone: for "sb", a "main" entry is dropped and one without a zone is kept.
   */
  protected readonly collected = computed(() => {
    const zone = this.zone();
    return this.needs.filterIndexResult(this.ownership().ownedCards(), this.card(), {
      predicate: (entry) => !zone || !entry.zone || entry.zone === zone,
    });
  });
  /**
   * No predicate here: the badge's zone does not narrow the copies found in decks.
   */
  protected readonly used = computed(() =>
    this.needs.filterIndexResult(this.ownership().deckInventory(), this.card()),
  );
  /**
   * Missing and wanted are two figures from the same needs result. In a zone, either one above
   * zero lets the tint for copies in decks through.
   */
  protected readonly missing = computed(() =>
    this.needs.quantityMissing(this.ownership().missingCards(), this.card()),
  );
  protected readonly wanted = computed(() =>
    this.needs.quantityWanted(this.ownership().missingCards(), this.card()),
  );
}
