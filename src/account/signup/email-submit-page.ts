/*
 * Takes an email address, asks the back end for its status and moves the wizard to "account" if it
 * has an account, otherwise to "register". The wizard's shared state fills the field, and continue
 * writes the submitted address and then the found status back to it. While a lookup runs, isBusy
 * blocks another one; errors holds the message of the last failure.
 */
import { Component, ErrorHandler, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { IonButton } from '@ionic/angular/ion-button';
import { IonSpinner } from '@ionic/angular/ion-spinner';
import { UsersClient } from '#core';
import { LoginController } from '#shell/services';
import { watchForm } from '#ui';
import {
  AccountFieldComponent,
  emailControl,
  FormMessagesComponent,
  isFilledAndValid,
  oneAttempt,
  withoutSpaces,
} from '../forms';
import { lookUpStatus } from './look-up-status';
import { SignupFrameComponent } from './signup-frame-component';
import { SignupStep } from './signup-step';

/** The wizard's first step: asks for the address, and finds out whether it has an account. */
@Component({
  selector: 'app-email-submit',
  imports: [
    AccountFieldComponent,
    FormMessagesComponent,
    IonButton,
    IonSpinner,
    SignupFrameComponent,
  ],
  templateUrl: './email-submit-page.html',
  styleUrls: ['../forms/forms.css', './signup-step.css', './email-submit-page.css'],
})
export class EmailSubmitPage extends SignupStep {
  private readonly users = inject(UsersClient);
  private readonly errorHandler = inject(ErrorHandler);

  protected readonly login = inject(LoginController);
  protected readonly withoutSpaces = withoutSpaces;
  protected readonly errors = signal<string[]>([]);
  protected readonly isBusy = signal(false);

  readonly email = emailControl();
  readonly canSignup = watchForm(this.email, () => isFilledAndValid(this.email));

  readonly continue = oneAttempt(async () => {
    // A second call during a lookup is dropped, or two answers could compete for the shared
    // status.
    if (this.isBusy()) return;
    this.isBusy.set(true);
    this.errors.set([]);
    try {
      await this.goOnWith(this.email.value);
    } catch (error) {
      // A failed change of step ends up here too, since goOnWith awaits it inside the same try.
      this.errors.set(['Could not check this email address. Please try again.']);
      this.errorHandler.handleError(error);
    } finally {
      this.isBusy.set(false);
    }
  });

  constructor() {
    super();
    // takeUntilDestroyed without an argument needs an injection context, so this has to be set up
    // in the constructor.
    this.signup.userEmail$
      .pipe(takeUntilDestroyed())
      .subscribe((email) => this.email.setValue(email ?? ''));
  }

  override ionViewDidEnter(): void {
    super.ionViewDidEnter();
    this.track('email-submit-display');
  }

  private async goOnWith(email: string): Promise<void> {
    // What was known of a former address says nothing about this one.
    this.signup.setStatus({ email });
    const status = await lookUpStatus(this.users, email);
    // Once the page has been left, a late answer must neither replace the status nor pull the user
    // to another step. The finally block in continue still resets isBusy.
    if (this.isLeft) return;
    this.signup.setStatus(status);
    this.track('email-submit-continue');
    await this.goToStep(status.account ? 'account' : 'register');
  }
}
