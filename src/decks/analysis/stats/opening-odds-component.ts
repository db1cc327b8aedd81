/*
 * Shows the chance of finding certain cards in the opening hand, as one overall figure, a table
 * over further draws and a line per card. The parent passes in the cards and the deck size,
 * `openingOdds` works out all the figures in one go, and the template only formats them.
 */
import { Component, computed, input } from '@angular/core';
import type { CardLike } from '#cards/core';
import { FURTHER_DRAWS, openingOdds } from '../figures/opening-odds';

/**
 * The chances must arrive as percentages from 0 to 100, because the template adds the sign without
 * multiplying: 39.5 becomes "39.50%" in the table and "39.5%" beside a card. A `null` chance is
 * printed as a dash, which keeps it apart from a real 0. An empty table is left out together with
 * its rule.
 */
@Component({
  selector: 'qv-opening-odds',
  template: `
    <div class="line heading">
      <span>Chance in opening hand:</span><span>({{ odds().chance.toFixed(2) }}%)</span>
    </div>
    <i>(The percent chance to get ANY of these cards in your opening hand of seven cards.)</i>
    <hr />
    @if (odds().table.length) {
      <table>
        <tr>
          <th scope="col"># Found</th>
          @for (further of draws; track further) {
            <th scope="col">+ {{ further }}{{ $first ? ' draw' : '' }}</th>
          }
        </tr>
        @for (row of odds().table; track row.wanted) {
          <tr>
            <th scope="row">{{ row.wanted }}{{ row.orMore ? ' +' : '' }}</th>
            @for (chance of row.chances; track $index) {
              <td>{{ chance === null ? '-' : chance.toFixed(2) + '%' }}</td>
            }
          </tr>
        }
      </table>
      <hr />
    }
    <div class="cards" tabindex="0" role="group" aria-label="Cards">
      @for (card of odds().cards; track $index) {
        <div class="line">
          <span class="q-cut">{{ card.quantity }} - {{ card.name }}</span>
          <span>({{ card.chance.toFixed(1) }}%)</span>
        </div>
      }
    </div>
  `,
  styles: `
    :host {
      display: block;
      width: min(280px, 78vw);
      font-size: var(--q-type-body);
      line-height: 1.5;
      text-align: start;
    }
    .line {
      display: flex;
      justify-content: space-between;
      gap: var(--q-3);
    }
    .line > :last-child {
      flex: none;
    }
    .heading {
      font-size: var(--q-type-control);
      font-weight: var(--q-weight-strong);
    }
    i {
      display: block;
      font-size: var(--q-type-small);
    }
    hr {
      height: 1px;
      margin: var(--q-2) 0;
      background: currentColor;
      opacity: 0.2;
    }
    table {
      width: 100%;
      text-align: end;
    }
    th {
      font-weight: var(--q-weight-strong);
    }
    th:first-child {
      text-align: start;
    }
    .cards {
      max-height: 30vh;
      overflow-y: auto;
    }
  `,
})
export class OpeningOddsComponent {
  readonly cards = input.required<readonly CardLike[]>();
  readonly deckSize = input.required<number>();

  /**
   * Heads the table columns, so its order and length have to match the `chances` of each row. The
   * values are also the track keys and must differ from one another.
   */
  protected readonly draws = FURTHER_DRAWS;
  /**
   * Computed once per change of either input and read in several places of the template, so the
   * heading, table and card lines agree.
   */
  protected readonly odds = computed(() => openingOdds(this.cards(), this.deckSize()));
}
