import { booleanAttribute, Component, input, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { cloudOfflineOutline, refresh } from 'ionicons/icons';
import { EmptyStateComponent } from './empty-state-component';

/** Stands in the place of something that could not be loaded, and offers to try again. */
@Component({
  selector: 'qv-request-failed',
  imports: [EmptyStateComponent, IonButton, IonIcon],
  template: `
    <qv-empty-state
      role="alert"
      [icon]="compact() ? null : 'cloud-offline-outline'"
      [heading]="heading()"
      [text]="text()"
    >
      <ion-button size="small" (click)="retry.emit()">
        <ion-icon slot="start" name="refresh" aria-hidden="true" />
        Try again
      </ion-button>
    </qv-empty-state>
  `,
  styles: ':host { display: block }',
})
export class RequestFailedComponent {
  /** Without the large sign, for a place below something that did arrive. */
  readonly compact = input(false, { transform: booleanAttribute });
  readonly heading = input('The request failed.');
  readonly text = input('Check your connection, then try again.');
  readonly retry = output();

  constructor() {
    addIcons({ cloudOfflineOutline, refresh });
  }
}
