import { Component, input } from '@angular/core';
import { NotificationBlockComponent } from '#ui';
import { LoginButtonComponent } from './login-button-component';

/** Stands in place of a user's list once their sign-in has expired, and leads back to it. */
@Component({
  selector: 'qv-sign-in-expired',
  imports: [LoginButtonComponent, NotificationBlockComponent],
  template: `
    <qv-notification-block color="warning" role="alert">
      <h2>Your sign-in has expired.</h2>
      <p>
        Log in again to see your {{ things() }}. Changes that were not sent yet are kept on this
        device.
      </p>
      <qv-login-button slot="action-start" label="Log in" />
    </qv-notification-block>
  `,
  styles: `
    :host {
      display: block;
      margin: var(--q-2) var(--q-3);
    }
  `,
})
export class SignInExpiredComponent {
  /** What the page lists, such as "decks". */
  readonly things = input.required<string>();
}
