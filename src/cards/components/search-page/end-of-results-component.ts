import { Component, input } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { cloudOfflineOutline, refresh, searchOutline } from 'ionicons/icons';
import { DebouncedClickDirective, NotificationBlockComponent } from '#ui';
import type { SearchPageController } from './search-page-controller';

/** Closes a list of results: there are no more, there are none, or the request failed. */
@Component({
  selector: 'qv-end-of-results',
  imports: [DebouncedClickDirective, IonButton, IonIcon, NotificationBlockComponent],
  templateUrl: './end-of-results-component.html',
  styleUrl: './end-of-results-component.css',
})
export class EndOfResultsComponent {
  readonly search = input.required<SearchPageController>();
  readonly hasResults = input(false);
  readonly failed = input(false);
  /** Offers to begin a new search and to clear this one. */
  readonly resettable = input(true);

  constructor() {
    addIcons({ cloudOfflineOutline, refresh, searchOutline });
  }
}
