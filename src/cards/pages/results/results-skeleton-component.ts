import { Component, input } from '@angular/core';
import type { ResultsDisplayMode } from './display-mode-component';

/** Stands in for the first tiles or rows of a list that is on its way. */
@Component({
  selector: 'app-results-skeleton',
  template: `
    @for (place of places; track $index) {
      <div class="q-skeleton"></div>
    }
  `,
  styleUrl: './results-skeleton-component.css',
  host: { role: 'progressbar', 'aria-label': 'Loading cards', '[class]': 'displayMode()' },
})
export class ResultsSkeletonComponent {
  readonly displayMode = input.required<ResultsDisplayMode>();

  protected readonly places = Array.from({ length: 20 });
}
