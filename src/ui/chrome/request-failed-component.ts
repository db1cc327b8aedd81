import { booleanAttribute, Component, input, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { cloudOfflineOutline, refresh } from 'ionicons/icons';

/** Stands in the place of something that could not be loaded, and offers to try again. */
@Component({
  selector: 'qv-request-failed',
  imports: [IonButton, IonIcon],
  template: `
    @if (!compact()) {
      <ion-icon class="sign" name="cloud-offline-outline" aria-hidden="true" />
    }
    <div role="alert">
      <h2>{{ heading() }}</h2>
      <p>Check your connection, then try again.</p>
    </div>
    <ion-button size="small" (click)="retry.emit()">
      <ion-icon slot="start" name="refresh" aria-hidden="true" />
      Try again
    </ion-button>
  `,
  styles: `
    :host {
      display: block;
      padding: var(--q-4);
      font-size: var(--q-type-control);
      line-height: 1.4;
      text-align: center;
    }
    .sign {
      margin-block: var(--q-12) var(--q-3);
      color: var(--q-text-3);
      font-size: 44px;
    }
    h2 {
      margin: 0;
      font-size: var(--q-type-title);
      font-weight: var(--q-weight-strong);
    }
    p {
      margin: var(--q-1) 0 0;
      color: var(--q-text-2);
    }
    ion-button {
      --padding-start: var(--q-4);
      --padding-end: var(--q-4);

      min-height: var(--q-control);
      margin-top: var(--q-5);
    }
  `,
})
export class RequestFailedComponent {
  /** Without the large sign, for a place below something that did arrive. */
  readonly compact = input(false, { transform: booleanAttribute });
  readonly heading = input('The request failed.');
  readonly retry = output();

  constructor() {
    addIcons({ cloudOfflineOutline, refresh });
  }
}
