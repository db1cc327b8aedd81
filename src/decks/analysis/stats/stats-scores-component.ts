/*
 * Shows a deck's three headline scores as buttons with an explanatory tooltip, below a sentence of
 * analysis. Everything is read from the `DeckScores` input: `columns` combines its separate
 * results into caption, value and scale, and the template rounds each value to a whole number. A
 * failed request adds a retry notice under whatever scores are present.
 */
import { Component, computed, input } from '@angular/core';
import { RequestFailedComponent, TooltipDirective } from '#ui';
import type { DeckScores } from '../scores/deck-scores';

/** Power, synergy and uniqueness, with the sentence that sums them up. */
@Component({
  selector: 'qv-stats-scores',
  imports: [RequestFailedComponent, TooltipDirective],
  template: `
    @if (scores().powerSynergyExplanation(); as sentence) {
      <p class="quiet"><b>Analysis:</b> {{ sentence }}</p>
    }
    <div class="grid">
      @for (column of columns(); track column.caption) {
        <button
          type="button"
          tooltipEvent="click"
          tooltipPosition="bottom"
          [tooltip]="column.help"
          [tooltipDuration]="10000"
        >
          {{ column.caption }} <b>{{ column.value.toFixed(0) }}</b> / {{ column.scale }}
        </button>
      }
    </div>
    @if (scores().hasFailed()) {
      <qv-request-failed compact (retry)="scores().retry()" />
    }
  `,
  styleUrl: './stats.css',
  styles: `
    :host {
      /* Keeps the charts in place while the scores arrive. */
      min-height: 170px;
      padding-top: var(--q-1);
    }
    .grid {
      display: grid;
      grid-template-columns: repeat(3, 1fr);
      margin: var(--q-3);
    }
    .grid button {
      padding: var(--q-2);
      border-radius: var(--q-round-m);
      color: var(--q-text-2);
      font-size: var(--q-type-small);
    }
    .grid button:hover {
      background: var(--q-raised);
    }
    .grid b {
      display: block;
      color: var(--q-text);
      font-size: 28px;
      font-weight: var(--q-weight-strong);
      line-height: 1.2;
    }
  `,
})
export class StatsScoresComponent {
  readonly scores = input.required<DeckScores>();

  /**
   * Empty until both results are there, which avoids showing a synergy figure that would jump once
   * its second part arrives.
   */
  protected readonly columns = computed(() => {
    const [known, total] = [this.scores().powerSynergyScore(), this.scores().synergyScoreTotal()];
    // The total is compared with `undefined` because 0 is a valid sum. A plain falsy test would
    // hide the scores of a deck whose synergies add up to nothing.
    if (!known || total === undefined) return [];
    // Synergy is the sum of two parts: a score of 120 and a total of 30 give "150 / 500", and a
    // total of -20 would give 100. Missing power, synergy or uniqueness parts count as 0. The
    // scale is only printed, not enforced, so a value of 520 would read "520 / 500".
    return [
      {
        caption: 'Power:',
        value: known.power?.score ?? 0,
        scale: 1000,
        help: 'Relatively how powerful this deck will be, against a range of opponents. (Higher is more powerful)',
      },
      {
        caption: 'Synergy:',
        value: (known.synergy?.score ?? 0) + total,
        scale: 500,
        help: 'Relatively how well the cards in this deck may perform together. (Higher is more synergistic)',
      },
      {
        caption: 'Unique:',
        value: this.scores().uniquenessScore() ?? 0,
        scale: 100,
        help: 'Relatively how uniquely this deck uses combinations of cards. (Higher is more unique)',
      },
    ];
  });
}
