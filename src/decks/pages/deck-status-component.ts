import { Component, input } from '@angular/core';
import type { RoutedDeck } from '#decks/components';
import { EmptyStateComponent, LoadingSpinnerComponent, RequestFailedComponent } from '#ui';

/** Stands in for a side page's deck while that is loading, could not be loaded or isn't named. */
@Component({
  selector: 'app-deck-status',
  imports: [EmptyStateComponent, LoadingSpinnerComponent, RequestFailedComponent],
  template: `
    @if (routed().hasFailed()) {
      <qv-request-failed heading="This deck could not be loaded." (retry)="routed().retry()" />
    } @else if (!routed().id()) {
      <qv-empty-state
        icon="search-outline"
        heading="No deck is open."
        text="Choose one in My Decks."
      />
    } @else if (!routed().deck()) {
      <qv-loading-spinner />
    }
  `,
})
export class DeckStatusComponent {
  readonly routed = input.required<RoutedDeck>();
}
