import { Component, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { NotificationBlockComponent } from '#ui';

/** Closes a list of figures that the user has filtered. */
@Component({
  selector: 'qv-end-of-filter',
  imports: [IonButton, NotificationBlockComponent],
  template: `
    <qv-notification-block color="transparent">
      <hr />
      <h3>End of results.</h3>
      <p><i>Clear or adjust your search to see more.</i></p>
      <ion-button size="small" color="secondary" (click)="cleared.emit()">Clear search</ion-button>
    </qv-notification-block>
  `,
  styles: `
    :host {
      display: block;
      text-align: center;
    }
    hr {
      height: 1px;
      margin: 0 0 var(--q-5);
      background: var(--q-line);
    }
    h3 {
      font-size: var(--q-type-touch);
      font-weight: var(--q-weight-strong);
    }
    p {
      color: var(--q-text-2);
    }
    ion-button {
      min-height: var(--q-control);
      margin-top: var(--q-2);
    }
  `,
})
export class EndOfFilterComponent {
  readonly cleared = output();
}
