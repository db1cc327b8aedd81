/*
 * Offers buttons at the end of search results and passes their taps to the search object it is
 * given; unlocking alone is left to the parent. A locked list offers "Unlock" in place of "New
 * search", while clearing the term and resetting the filters depend on the search's own state.
 */
import { Component, input, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { lockClosed, refresh } from 'ionicons/icons';
import type { SearchField } from '#cards/components';
import { DebouncedClickDirective } from '#ui';

/** The ways on from the end of a search in a deck or binder. They go into `qv-end-of-results`. */
@Component({
  selector: 'qv-search-end-buttons',
  imports: [DebouncedClickDirective, IonButton, IonIcon],
  template: `
    @if (locked()) {
      <ion-button size="small" color="secondary" (debouncedClick)="unlocked.emit()">
        <ion-icon slot="start" name="lock-closed" aria-hidden="true" />
        Unlock
      </ion-button>
    } @else {
      <ion-button size="small" color="secondary" (debouncedClick)="search().resetSearch(true)">
        <ion-icon slot="start" name="refresh" aria-hidden="true" />
        New search
      </ion-button>
    }
    @if (search().term()) {
      <ion-button
        size="small"
        color="danger"
        fill="clear"
        (debouncedClick)="search().resetSearch(false)"
      >
        Clear search
      </ion-button>
    }
    @if (search().filtersActive()) {
      <ion-button size="small" color="warning" (debouncedClick)="search().resetSearchFilters()">
        Reset filters
      </ion-button>
    }
  `,
  styles: ':host { display: contents }',
})
export class SearchEndButtonsComponent {
  /**
   * The template calls this object directly. "New search" and "Clear search" share `resetSearch`
   * and differ only in its argument, true for the first and false for the second.
   */
  readonly search = input.required<SearchField>();
  /** The user could edit the list, but has not unlocked it. */
  readonly locked = input(false);

  readonly unlocked = output();

  constructor() {
    // The template names the icons by string, so both have to be registered for `ion-icon` to find
    // them.
    addIcons({ lockClosed, refresh });
  }
}
