/*
 * Renders two headed lists for one deck, powerful cards and card synergies, from the `DeckScores`
 * object passed in. `lists` turns the scores into entries with their texts, and the template picks
 * the encouraging message or the rows for each. A failed request shows a retry notice, but only
 * while no power and synergy score is held, so a result that did arrive is not topped by an error.
 */
import { Component, computed, input } from '@angular/core';
import { RequestFailedComponent } from '#ui';
import type { DeckScores } from '../scores/deck-scores';
import { SynergyRowsComponent } from './synergy-rows-component';

/** A deck's most played cards and combinations. */
@Component({
  selector: 'qv-stats-meta',
  imports: [RequestFailedComponent, SynergyRowsComponent],
  template: `
    @if (scores().hasFailed() && !scores().powerSynergyScore()) {
      <qv-request-failed compact (retry)="scores().retry()" />
    }
    @for (list of lists(); track list.title) {
      <h3>{{ list.title }}</h3>
      @if (list.entries?.length === 0) {
        <p class="quiet">
          <b>{{ list.none }}</b> {{ list.comfort }}
        </p>
      } @else {
        <p class="quiet">{{ list.lead }}</p>
        <qv-synergy-rows [synergies]="list.entries ?? []" />
      }
    }
  `,
  styleUrl: './stats.css',
})
export class MetaSegmentComponent {
  readonly scores = input.required<DeckScores>();

  /**
   * Only an empty array brings up `none` and `comfort`. While `entries` is undefined the `lead`
   * text stands above an empty list, so nothing is reported as absent too early.
   */
  protected readonly lists = computed(() => [
    {
      title: 'Power:',
      entries: this.scores().powerScores(),
      lead: 'Cards from this deck that are powerful, or frequently used in known decks.',
      none: 'No commonly-used cards detected.',
      comfort:
        "You're playing a set of cards that are unexplored in other known decks. Keep being creative!",
    },
    {
      title: 'Synergy:',
      entries: this.scores().synergyScores(),
      lead: 'Cards from this deck that seem to work well together, or are played together frequently in known decks.',
      none: 'No common metagame-synergies detected.',
      comfort:
        "You must be doing something fairly unique, since there's no deck quite like yours to compare to!",
    },
  ]);
}
