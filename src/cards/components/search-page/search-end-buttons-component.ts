import { Component, input, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { lockClosed, refresh } from 'ionicons/icons';
import { DebouncedClickDirective } from '#ui';

/** A search with an end, as these buttons see it. */
export interface ResettableSearch {
  term?(): string;
  /** Empties the search; with `focus` the user can type the next one at once. */
  resetSearch(focus: boolean): void;
  filtersActive?(): boolean;
  resetSearchFilters?(): void;
}

/** The ways on from the end of a search. */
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
    @if (!keepsFilters() || search().term?.()) {
      <ion-button
        size="small"
        color="danger"
        fill="clear"
        (debouncedClick)="search().resetSearch(false)"
      >
        Clear search
      </ion-button>
    }
    @if (keepsFilters() && search().filtersActive?.()) {
      <ion-button size="small" color="warning" (debouncedClick)="search().resetSearchFilters?.()">
        Reset filters
      </ion-button>
    }
  `,
  styles: ':host { display: contents }',
})
export class SearchEndButtonsComponent {
  readonly search = input.required<ResettableSearch>();
  /** The user could edit the list, but has not unlocked it. */
  readonly locked = input(false);
  /** Clearing the search leaves the filters on, which therefore have a button of their own. */
  readonly keepsFilters = input(false);

  readonly unlocked = output();

  constructor() {
    addIcons({ lockClosed, refresh });
  }
}
