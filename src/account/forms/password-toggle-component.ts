/*
 * Keeps one two-way flag, `revealed`: the toggle's change event writes it, and the flag sets the
 * toggle and its wording, such as "Show passwords" while it is false and `noun` is 'passwords'.
 */
import { Component, input, model } from '@angular/core';
import { IonToggle } from '@ionic/angular/ion-toggle';

/** Switches the password fields of a form between dots and plain text. */
@Component({
  selector: 'qv-password-toggle',
  imports: [IonToggle],
  template: `
    <ion-toggle
      labelPlacement="end"
      [checked]="revealed()"
      (ionChange)="revealed.set($event.detail.checked)"
    >
      {{ revealed() ? 'Hide' : 'Show' }} {{ noun() }}
    </ion-toggle>
  `,
  styleUrl: './password-toggle-component.css',
})
export class PasswordToggleComponent {
  readonly revealed = model(false);
  readonly noun = input<'password' | 'passwords'>('password');
}
