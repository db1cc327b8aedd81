import { NgTemplateOutlet } from '@angular/common';
import { Component, inject, input } from '@angular/core';
import { IonButton } from '@ionic/angular/ion-button';
import type { User } from '#core';
import {
  EMAIL_INVALID_MESSAGE,
  PASSWORD_TOO_SHORT_MESSAGE,
  PASSWORDS_DIFFER_MESSAGE,
} from '#shell/services';
import { AccountFieldComponent, oneAttempt, withoutSpaces } from '../forms';
import { AccountActions } from './account-actions';
import { AccountForms } from './account-forms';

/** Sets an account's e-mail address and password, or changes those that it has. */
@Component({
  selector: 'qv-account-credentials',
  imports: [AccountFieldComponent, IonButton, NgTemplateOutlet],
  templateUrl: './account-credentials-component.html',
  styleUrls: ['../forms/forms.css', './account-section.css'],
})
export class AccountCredentialsComponent {
  readonly user = input.required<User>();

  protected readonly forms = inject(AccountForms);
  private readonly actions = inject(AccountActions);

  protected readonly connectLocal = oneAttempt(() => this.actions.connectLocal());
  protected readonly updateEmail = oneAttempt(() => this.actions.updateEmail());
  protected readonly updatePassword = oneAttempt(() => this.actions.updatePassword());
  protected readonly resetPassword = oneAttempt(() => this.actions.resetPassword());
  protected readonly withoutSpaces = withoutSpaces;
  protected readonly problems = {
    email: EMAIL_INVALID_MESSAGE,
    password: PASSWORD_TOO_SHORT_MESSAGE,
    confirmation: PASSWORDS_DIFFER_MESSAGE,
  };
}
