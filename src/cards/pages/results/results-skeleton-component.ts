import { Component, input, signal } from '@angular/core';
import { ScopedTimer } from '#ui';
import type { ResultsDisplayMode } from '#cards/components';

/** A quick answer is to find no flash before it, and no work in its way. */
const DELAY_MS = 200;

/** Stands in for the first tiles or rows of a list that is on its way. */
@Component({
  selector: 'app-results-skeleton',
  template: `
    @for (place of places(); track $index) {
      <div class="q-skeleton"></div>
    }
  `,
  styleUrl: './results-skeleton-component.css',
  host: { role: 'progressbar', 'aria-label': 'Loading cards', '[class]': 'displayMode()' },
})
export class ResultsSkeletonComponent {
  readonly displayMode = input.required<ResultsDisplayMode>();

  protected readonly places = signal<unknown[]>([]);

  constructor() {
    new ScopedTimer().start(DELAY_MS, () => this.places.set(Array.from({ length: 20 })));
  }
}
