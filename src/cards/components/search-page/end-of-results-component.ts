import { Component, input } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { refresh } from 'ionicons/icons';
import { DebouncedClickDirective, EmptyStateComponent, RequestFailedComponent } from '#ui';

/** The search whose results end here. */
export interface EndedSearch {
  /** Absent where the search runs on the device, and so cannot fail. */
  retry?(): void;
  resetSearch(focus: boolean): void;
  filtersActive?(): boolean;
}

/** Closes a list of results: there are no more, there are none, or the request failed. */
@Component({
  selector: 'qv-end-of-results',
  imports: [
    DebouncedClickDirective,
    EmptyStateComponent,
    IonButton,
    IonIcon,
    RequestFailedComponent,
  ],
  templateUrl: './end-of-results-component.html',
  styleUrl: './end-of-results-component.css',
})
export class EndOfResultsComponent {
  readonly search = input.required<EndedSearch>();
  readonly hasResults = input(false);
  readonly failed = input(false);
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

  constructor() {
    addIcons({ refresh });
  }
}
