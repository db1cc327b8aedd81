/*
 * Shows a notice with a button and reports its click; it holds no search text itself, so clearing
 * the search is left to the parent that listens.
 */
import { Component, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { EmptyStateComponent } from '#ui';

/** Closes a list of figures that the user has filtered. */
@Component({
  selector: 'qv-end-of-filter',
  imports: [EmptyStateComponent, IonButton],
  template: `
    <qv-empty-state heading="End of results." text="Clear or adjust your search to see more.">
      <ion-button size="small" color="secondary" (click)="cleared.emit()">Clear search</ion-button>
    </qv-empty-state>
  `,
})
export class EndOfFilterComponent {
  readonly cleared = output();
}
