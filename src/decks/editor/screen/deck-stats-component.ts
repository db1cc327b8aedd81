/*
 * Turns the active deck's streams into signals and lays them out as the closing lines of the
 * deck's header. ActiveDeckService supplies the stored figures, and DeckView what depends on the
 * page, such as format, average and the right to edit. Nothing is drawn until both colors and
 * stats have arrived. The one thing that flows back is a new rating, which goes to DeckCommands.
 */
import { Component, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { DeckSummaryComponent } from '#cards/components';
import { ActiveDeckService } from '#decks/core';
import { SyncSignComponent } from '#shell/services';
import { ElapsedPipe, FixedPipe, StarRatingComponent } from '#ui';
import { DeckCommands } from '../page/deck-commands';
import { DeckView } from '../page/deck-view';

/** The four lines at the end of the header: saving and rating, format, rarities, and prices. */
@Component({
  selector: 'qv-deck-stats',
  imports: [DeckSummaryComponent, ElapsedPipe, FixedPipe, StarRatingComponent, SyncSignComponent],
  template: `
    @if (colors() && stats(); as stats) {
      <div class="saving">
        <qv-sync-sign [state]="updated() ? view.syncState() : null" />
        <qv-deck-summary
          transform="none"
          [prefix]="updated() | elapsed: { cutoff: true, default: 'Un-saved' }"
        />
        <qv-star-rating
          size="small"
          resettable
          [rating]="rating()"
          [readonly]="!view.mayEdit()"
          (ratingChanged)="commands.updateDeckRating($event)"
        />
      </div>
      <qv-deck-summary
        transform="capitalize"
        [prefix]="'AMV: ' + (view.averageCMC() ?? 0 | fixed: { precision: 2 })"
        [format]="view.format()"
        [colors]="colors()"
        [rarities]="stats.rarities"
        [prices]="stats.prices"
        [pricePoint]="pricePoint()"
        [pricePointLabel]="pricePointLabel()"
      />
    }
  `,
  styles: `
    :host {
      display: grid;
      justify-items: end;
      animation: q-fade-in 500ms;
    }
    .saving {
      display: flex;
      flex-wrap: wrap;
      justify-content: flex-end;
      align-items: center;
      column-gap: 4px;
      color: var(--q-text-2);
    }
  `,
})
export class DeckStatsComponent {
  /**
   * Has to be set before the `toSignal` fields below, which subscribe to its streams at once and
   * let go when the component is destroyed.
   */
  private readonly active = inject(ActiveDeckService);
  protected readonly commands = inject(DeckCommands);
  protected readonly view = inject(DeckView);

  /**
   * Undefined until the stream emits. Without a value the sync sign gets null rather than the
   * page's state, and the elapsed text falls back to "Un-saved".
   */
  protected readonly updated = toSignal(this.active.updated$);
  protected readonly rating = toSignal(this.active.rating$);
  /**
   * Together with `colors` this is the gate for the whole template, so a missing value hides the
   * rating and the saving line too, not just the prices.
   */
  protected readonly stats = toSignal(this.active.stats$);
  protected readonly colors = toSignal(this.active.colors$);
  protected readonly pricePoint = toSignal(this.active.statsPricePoint$);
  protected readonly pricePointLabel = toSignal(this.active.statsPricePointLabel$);
}
