import { booleanAttribute, Component, computed, input, linkedSignal } from '@angular/core';
import { TIX } from '#cards/core';
import { TitleCasePipe } from '#ui';
import type { Nil } from '#util';
import { PriceComponent } from '../prices';
import { CardSymbolComponent } from '../symbol';

const RARITIES = ['common', 'uncommon', 'rare', 'mythic', 'special'] as const;

export interface MatchRecord {
  wins?: number;
  losses?: number;
  draws?: number;
}

/** Up to four short lines about a deck: format and colours, rarities, a value, and prices. */
@Component({
  selector: 'qv-deck-summary',
  imports: [CardSymbolComponent, PriceComponent, TitleCasePipe],
  templateUrl: './deck-summary-component.html',
  styleUrl: './deck-summary-component.css',
  host: { '[class.auto-spacing]': 'autoSpacing()', '[style.--side]': 'alignment()' },
})
export class DeckSummaryComponent {
  readonly prefix = input<string | Nil>();
  readonly format = input<string | Nil>();
  readonly record = input<MatchRecord | Nil>();
  readonly colors = input<readonly string[] | Nil>();
  readonly rarities = input<Partial<Record<(typeof RARITIES)[number], number>> | Nil>();
  /** Amounts by price point, and "tix". */
  readonly prices = input<Partial<Record<string, number | null>> | Nil>();
  readonly pricePoint = input<string | Nil>();
  readonly pricePointLabel = input<string | Nil>();
  readonly value = input<number | Nil>();
  readonly valueLabel = input<string | Nil>();
  readonly side = input<string | Nil>('end');
  /** The case of prefix and format: "uppercase", "lowercase", "capitalize" or "none". */
  readonly transform = input<string | Nil>('uppercase');
  /** Starts a new row after the second rarity. */
  readonly break = input(false, { transform: booleanAttribute });
  readonly autoSpacing = input(true, { transform: booleanAttribute });
  readonly showPaperLabel = input(true, { transform: booleanAttribute });
  readonly showTixLabel = input(true, { transform: booleanAttribute });
  readonly showTixPrice = input(true, { transform: booleanAttribute });
  readonly showZeroValues = input(false, { transform: booleanAttribute });

  /** Tickets have a place of their own, so the paper price stays on the point that it had. */
  protected readonly paperPoint = linkedSignal<string | Nil, string>({
    source: this.pricePoint,
    computation: (point, previous) =>
      point && point !== TIX ? point : (previous?.value ?? 'market'),
  });

  protected readonly alignment = computed(() =>
    this.side() === 'start' || this.side() === 'end' ? this.side() : 'center',
  );

  protected readonly score = computed(() => {
    const record = this.record();
    if (!record) return null;
    const score = [record.wins, record.losses, record.draws].map((count) => count ?? 0).join('-');
    return this.format() ? `(${score})\u00a0` : score;
  });

  protected readonly rarityRows = computed(() => {
    const counts = RARITIES.map((rarity) => ({ rarity, count: this.rarities()?.[rarity] ?? 0 }));
    const rows = this.break() ? [counts.slice(0, 2), counts.slice(2)] : [counts];
    return rows.map((row) => row.filter(({ count }) => count || this.showZeroValues()));
  });
}
