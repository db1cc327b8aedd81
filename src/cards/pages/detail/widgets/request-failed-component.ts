/*
 * Shows a fixed notice of a failed request and emits retry when its button is tapped. Nothing is
 * loaded here, so the parent has to repeat the request itself.
 */
import { Component, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { cloudOfflineOutline, refresh } from 'ionicons/icons';

/** Stands where an answer of the back end should be, and offers to ask again. */
@Component({
  selector: 'qv-request-failed',
  imports: [IonButton, IonIcon],
  template: `
    <div class="notice" role="alert">
      <ion-icon class="sign" name="cloud-offline-outline" aria-hidden="true" />
      <h3>The request failed.</h3>
      <p>Check your connection, then try again.</p>
      <ion-button size="small" (click)="retry.emit()">
        <ion-icon slot="start" name="refresh" aria-hidden="true" />
        Try again
      </ion-button>
    </div>
  `,
  styleUrl: '../section.css',
})
export class RequestFailedComponent {
  readonly retry = output();

  constructor() {
    // An ion-icon finds these by name only once they are registered; cloudOfflineOutline is then
    // available as cloud-offline-outline.
    addIcons({ cloudOfflineOutline, refresh });
  }
}
