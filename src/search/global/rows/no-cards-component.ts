import { Component, inject } from '@angular/core';
import { RequestFailedComponent } from '#ui';
import { QuickResults } from '../quick-results';

/** Says why the quick search shows no card, or not all that there are. */
@Component({
  selector: 'app-no-cards',
  imports: [RequestFailedComponent],
  template: `
    @if (results.current().cards.length) {
      @if (results.hasFailed()) {
        <p class="note">Only cards on this device are listed.</p>
      }
    } @else if (results.hasFailed()) {
      <qv-request-failed compact (retry)="results.retry()" />
    } @else {
      <p class="note">{{ results.noCardsText() }}</p>
    }
  `,
  styleUrl: '../segments/segment.css',
})
export class NoCardsComponent {
  protected readonly results = inject(QuickResults);
}
