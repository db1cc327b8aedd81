/*
 * Draws one archetype as a single link holding the art of its first signature card, its colours
 * and share, its name, its card names and, once known, its prices. The row comes in finished, so
 * the only thing worked out here is the address of the link.
 */
import { Component, computed, input } from '@angular/core';
import { RouterLink } from '@angular/router';
import { CardImgComponent, CardSymbolComponent, DeckSummaryComponent } from '#cards/components';
import { FixedPipe } from '#ui';
import { archetypeUrl } from '#metagame/components';
import type { ArchetypeRow } from './archetype-rows';

/** One archetype in the overview's grid. */
@Component({
  selector: 'app-archetype-tile',
  imports: [CardImgComponent, CardSymbolComponent, DeckSummaryComponent, FixedPipe, RouterLink],
  template: `
    @let row = archetype();
    <a [routerLink]="url()">
      <div class="art" aria-hidden="true">
        @if (row.topCards[0]; as card) {
          <qv-card-img size="panel" fadeIn [card]="card" />
        }
      </div>
      <div class="share">
        <qv-card-symbol size="15" [colors]="row.colors" />
        <b>{{ row.percentage | fixed: { required: true } }}%</b>
      </div>
      <h2 class="q-name q-cut">{{ row.name }}</h2>
      <div class="cards">
        @for (card of row.topCards; track card.name) {
          <div class="q-cut">{{ card.name }}</div>
        }
      </div>
      @if (row.priceStats; as stats) {
        <div class="prices">
          <qv-deck-summary side="start" [rarities]="stats.rarities" />
          <qv-deck-summary
            side="start"
            pricePoint="low"
            [prices]="stats.prices"
            [showPaperLabel]="false"
          />
        </div>
      }
    </a>
  `,
  styleUrl: './archetype-tile-component.css',
})
export class ArchetypeTileComponent {
  /**
   * The price block depends on priceStats, which is optional, so a row can be drawn before its
   * prices are there and gains the block when a new row with prices is set.
   */
  readonly archetype = input.required<ArchetypeRow>();
  /** The format that is shown. */
  readonly format = input<string>();

  /**
   * Follows both inputs, so a change of format renews the link even if the row stays the same.
   */
  protected readonly url = computed(() => archetypeUrl(this.archetype(), this.format()));
}
