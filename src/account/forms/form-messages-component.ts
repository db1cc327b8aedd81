import { Component, input } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { alertCircle, checkmarkCircle } from 'ionicons/icons';

/**
 * A form's messages, each in a bubble. Keep it on the page while it is empty: screen readers
 * announce what enters a region, not a region that arrives filled.
 */
@Component({
  selector: 'qv-form-messages',
  imports: [IonIcon],
  template: `
    @for (message of messages(); track message) {
      <p [class.good]="good()">
        <ion-icon aria-hidden="true" [name]="good() ? 'checkmark-circle' : 'alert-circle'" />
        <span>{{ message }}</span>
      </p>
    }
  `,
  styleUrl: './form-messages-component.css',
  host: { role: 'alert' },
})
export class FormMessagesComponent {
  readonly messages = input.required<readonly string[]>();
  /** The messages tell of a success. */
  readonly good = input(false);

  constructor() {
    addIcons({ alertCircle, checkmarkCircle });
  }
}
