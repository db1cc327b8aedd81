/*
 * Shows a choice between the two ways of laying out results and reports the pick. It stores no
 * mode itself: the parent passes the current one in and learns of another through `chosen`. Stored
 * text should pass through the converter first.
 */
import { Component, input, output } from '@angular/core';
import { ChoiceComponent } from '#ui';

export type ResultsDisplayMode = 'visual' | 'list';

/** Other pages store modes that the catalogue doesn't offer. */
export function toResultsDisplayMode(stored: string): ResultsDisplayMode {
  // Only the exact text 'list' gives the list; 'table' or an empty string gives 'visual'.
  return stored === 'list' ? 'list' : 'visual';
}

@Component({
  selector: 'qv-display-mode',
  imports: [ChoiceComponent],
  template: `
    <qv-choice
      label="Display cards by mode"
      placeholder="Display mode"
      header="Display mode"
      subHeader="Select how cards will appear in results."
      [options]="modes"
      [value]="value()"
      (chosen)="chosen.emit($event)"
    />
  `,
  styles: ':host { display: flex }',
})
export class DisplayModeComponent {
  readonly value = input.required<ResultsDisplayMode>();
  readonly chosen = output<ResultsDisplayMode>();

  protected readonly modes: readonly ResultsDisplayMode[] = ['visual', 'list'];
}
