import { Component, input } from '@angular/core';
import type { RoutedDeck } from '#decks/components';
import { LoadingSpinnerComponent, RequestFailedComponent } from '#ui';

/** Stands in for a side page's deck while that is loading, or could not be loaded. */
@Component({
  selector: 'app-deck-status',
  imports: [LoadingSpinnerComponent, RequestFailedComponent],
  template: `
    @if (routed().hasFailed()) {
      <qv-request-failed heading="This deck could not be loaded." (retry)="routed().retry()" />
    } @else if (routed().id() && !routed().deck()) {
      <qv-loading-spinner />
    }
  `,
})
export class DeckStatusComponent {
  readonly routed = input.required<RoutedDeck>();
}
