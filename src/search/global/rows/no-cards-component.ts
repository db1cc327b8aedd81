import { Component, inject } from '@angular/core';
import { RequestFailedComponent } from '#ui';
import { QuickResults } from '../quick-results';

/** Says why the quick search shows no card, and nothing while it shows some. */
@Component({
  selector: 'app-no-cards',
  imports: [RequestFailedComponent],
  template: `
    @if (results.hasFailed()) {
      <qv-request-failed compact (retry)="results.retry()" />
    } @else if (!results.current().cards.length) {
      <p class="note">{{ results.noCardsText() }}</p>
    }
  `,
  styleUrl: '../segments/segment.css',
})
export class NoCardsComponent {
  protected readonly results = inject(QuickResults);
}
