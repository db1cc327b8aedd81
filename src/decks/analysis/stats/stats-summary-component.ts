/*
 * Sums up a deck by format, colors, average mana value and number of different cards, then by
 * rarities and prices. The first group is computed straight from the deck input and shows
 * immediately. The second waits for `getDeckStats`, which needs the deck and the current pricing,
 * and stays out of the page until an answer is there.
 */
import { Component, computed, inject, input } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { combineLatest, switchMap } from 'rxjs';
import { DeckSummaryComponent } from '#cards/components';
import {
  DecksService,
  getDeckAverageCMC,
  getDeckColors,
  hasSideboard,
  type PopulatedDeck,
} from '#decks/core';

/** A deck in a few lines. It is valued as in the list of decks. */
@Component({
  selector: 'qv-stats-summary',
  imports: [DeckSummaryComponent],
  template: `
    <qv-deck-summary
      side="start"
      transform="capitalize"
      [format]="deck().format"
      [colors]="colors()"
    />
    <dl>
      <dt>Avg. Mana Value:</dt>
      <dd>{{ averageCMC().toFixed(2) }}</dd>
      <dt>Unique cards:</dt>
      <dd>{{ uniqueCards() }}</dd>
      <dt>Colors:</dt>
      <dd>{{ colors().length }}</dd>
    </dl>
    @if (summary()?.stats; as stats) {
      <qv-deck-summary
        side="start"
        [rarities]="stats.rarities"
        [prices]="stats.prices"
        [pricePoint]="statsPricePoint()"
      />
    }
  `,
  styles: `
    :host {
      display: flex;
      flex-direction: column;
      gap: var(--q-2);
      min-height: 170px;
      margin: var(--q-3);
      padding: var(--q-4);
      border-radius: var(--q-round-m);
      background: var(--q-raised);
      font-size: var(--q-type-control);
    }
    dl {
      display: grid;
      grid-template-columns: auto 1fr;
      gap: var(--q-1) var(--q-3);
      margin: 0;
    }
    dt {
      color: var(--q-text-2);
    }
    dd {
      margin: 0;
      font-weight: var(--q-weight-strong);
    }
  `,
})
export class StatsSummaryComponent {
  readonly deck = input.required<PopulatedDeck>();

  private readonly decks = inject(DecksService);

  protected readonly averageCMC = computed(() => getDeckAverageCMC(this.deck()));
  /**
   * Reduced to the codes because the summary component takes those. The template also uses the
   * length of this list as the number of colors.
   */
  protected readonly colors = computed(() => getDeckColors(this.deck()).map(({ code }) => code));
  /**
   * Counts entries of the zones, not copies, so an entry with quantity 4 adds 1. With 24 entries
   * in the main deck and 9 in the sideboard the text is "24 Main, 9 Sideboard"; without a
   * sideboard it is the bare number 24.
   */
  protected readonly uniqueCards = computed(() => {
    const { main, sb } = this.deck();
    return hasSideboard(this.deck()) ? `${main.length} Main, ${sb.length} Sideboard` : main.length;
  });
  protected readonly statsPricePoint = toSignal(this.decks.getPriceStatsPoint$());
  /**
   * A new deck or new pricing starts a fresh calculation, and `switchMap` drops the one still
   * running, so late figures of an earlier deck cannot replace newer ones. The value is undefined
   * until both streams have emitted and the first result is in.
   */
  protected readonly summary = toSignal(
    combineLatest([toObservable(this.deck), this.decks.pricing$]).pipe(
      switchMap(([deck, pricing]) => this.decks.getDeckStats(deck, pricing)),
    ),
  );
}
