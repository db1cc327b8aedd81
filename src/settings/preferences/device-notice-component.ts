/*
 * Draws a notice with a heading, the explanation projected from the parent and, on request, a
 * button. The button just emits an event; opening the settings is up to the parent.
 */
import { Component, input, output } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import { NotificationBlockComponent } from '#ui';

/** Says that the device's own settings block something. Its content is the explanation. */
@Component({
  selector: 'app-device-notice',
  imports: [IonButton, NotificationBlockComponent],
  template: `
    <qv-notification-block color="secondary">
      <h3>{{ heading() }}</h3>
      <p><ng-content /></p>
      @if (canOpenSettings()) {
        <ion-button slot="action-end" size="small" color="warning" (click)="settingsWanted.emit()">
          Go to settings
        </ion-button>
      }
    </qv-notification-block>
  `,
  styleUrl: './preferences-page.css',
})
export class DeviceNoticeComponent {
  readonly heading = input.required<string>();
  /**
   * Off by default, so a parent has to opt in before the button appears.
   */
  readonly canOpenSettings = input(false);

  readonly settingsWanted = output();
}
