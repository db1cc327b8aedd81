import { Component, input } from '@angular/core';
import { EmptyStateComponent, RequestFailedComponent } from '#ui';
import { type ResettableSearch, SearchEndButtonsComponent } from './search-end-buttons-component';

/** The search whose results end here. */
export interface EndedSearch extends ResettableSearch {
  /** Absent where the search runs on the device, and so cannot fail. */
  retry?(): void;
}

/** Closes a list of results: there are no more, there are none, or the request failed. */
@Component({
  selector: 'qv-end-of-results',
  imports: [EmptyStateComponent, RequestFailedComponent, SearchEndButtonsComponent],
  templateUrl: './end-of-results-component.html',
  styleUrl: './end-of-results-component.css',
})
export class EndOfResultsComponent {
  readonly search = input.required<EndedSearch>();
  readonly hasResults = input(false);
  readonly failed = input(false);
  /** Whether screen readers hear that there are no results. */
  readonly announced = input(true);
  /** Offers to begin a new search and to clear this one. Otherwise the children are the buttons. */
  readonly resettable = input(true);
  /** What has ended, as in "End of search results." */
  readonly subject = input('search results');
  /** Advises to change the search, which makes no sense without a term or filter. */
  readonly advice = input('Clear or adjust your search to see more.');
  /** Tells how to switch the filters off, even while none is active. */
  readonly tip = input(false);
  /** Says that the search gives one printing of each card. */
  readonly unique = input(false);
}
