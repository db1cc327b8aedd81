/*
 * Keeps a login form and a sign-up form side by side, with `signupFlow` telling which one is
 * shown. Logging in and registering first validate their form, which replaces the messages, then
 * track the attempt, and call the local provider under a spinner unless the form is invalid.
 * Failures end up in `errors`, and word of a sent reset in `statuses`. Flipping carries the typed
 * values from one form to the other.
 */
import { inject, Injectable, signal } from '@angular/core';
import { FormGroup } from '@angular/forms';
import { pairwise, startWith } from 'rxjs';
import { AuthService, TrackingService } from '#core';
import { FocusHelper, PromptsService, watchForm } from '#ui';
import {
  confirmationOf,
  emailControl,
  isFilledAndValid,
  LOGIN_FAILED_MESSAGE,
  messageOfFailure,
  NOT_BLANK,
  oneAttempt,
  passwordControl,
  problemsOf,
  REGISTRATION_FAILED_MESSAGE,
  resetSentMessage,
} from '../forms';
import { loginOrRegister } from './login-or-register';

/** Nobody types this many characters at once: a password manager has filled the field. */
const FILLED_IN_LENGTH = 8;

/** The two sides of the login page: what is typed, what is wrong with it, and sending it. */
@Injectable()
export class LoginForms {
  private readonly local = inject(AuthService).getProvider('local');
  private readonly prompts = inject(PromptsService);
  private readonly tracking = inject(TrackingService);
  /**
   * Stands before `signupForm` because the confirmation must compare itself with the same control
   * that the form holds.
   */
  private readonly newPassword = passwordControl(NOT_BLANK);

  readonly loginForm = new FormGroup({ email: emailControl(), password: passwordControl() });
  readonly signupForm = new FormGroup({
    email: emailControl(),
    password: this.newPassword,
    passwordConfirm: confirmationOf(this.newPassword, NOT_BLANK),
  });

  readonly signupFlow = signal(false);
  readonly errors = signal<string[]>([]);
  readonly statuses = signal<string[]>([]);

  readonly canLogin = watchForm(
    this.loginForm,
    () => this.loginForm.valid && !!this.loginForm.controls.email.value,
  );
  /**
   * The length, pattern and format rules let '' pass, so validity alone would accept an empty
   * form.
   */
  readonly canSignup = watchForm(this.signupForm, () =>
    isFilledAndValid(...Object.values(this.signupForm.controls)),
  );

  /** Success shows as a sign-in event, which the page answers by closing. */
  readonly loginLocal = oneAttempt(async () => {
    this.validateLogin();
    this.track('login', 'local');
    if (this.loginForm.invalid) return;
    const { email, password } = this.loginForm.getRawValue();
    await this.prompts
      .doInSpinner(() => this.local.login(email, password))
      .catch((error: unknown) => {
        this.errors.set([messageOfFailure(error, LOGIN_FAILED_MESSAGE)]);
      });
  });

  readonly registerLocal = oneAttempt(async () => {
    this.validateSignup();
    this.track('register', 'local');
    if (this.signupForm.invalid) return;
    const credentials = this.signupForm.getRawValue();
    await this.prompts
      .doInSpinner(() => loginOrRegister(this.local, credentials))
      .catch((error: unknown) =>
        this.errors.set([messageOfFailure(error, REGISTRATION_FAILED_MESSAGE)]),
      );
  });

  readonly resetPassword = oneAttempt(async () => {
    this.clearMessages();
    this.track('reset-password', 'local');
    const { email, password } = this.loginForm.controls;
    if (!isFilledAndValid(email)) {
      return this.errors.set(['Enter a valid email address, then try resetting again.']);
    }
    // Kept from before the wait, so that the message names the address the request was for, even
    // if the field is edited meanwhile.
    const address = email.value;
    try {
      const message = 'Sending reset instructions...';
      await this.prompts.doInSpinner(() => this.local.sendPasswordResetEmail(address), { message });
      this.errors.set([]);
      this.statuses.set([resetSentMessage(address)]);
      // The control is non-nullable, so this sets it to '' rather than null.
      password.reset();
    } catch {
      this.errors.set(['Could not send password reset. Please try again later.']);
    }
  });

  constructor() {
    // `pairwise` needs two values, so `startWith` gives the first change a predecessor. Filling 12
    // characters into the empty field makes a step of 12 and blurs; typing a fourth character
    // after three makes a step of 1 and doesn't.
    this.loginForm.controls.password.valueChanges
      .pipe(startWith(''), pairwise())
      .subscribe(([before, after]) => {
        // Blurring the field closes the on-screen keyboard, which would cover the button.
        if (after.length - before.length >= FILLED_IN_LENGTH) FocusHelper.blur();
      });
  }

  validateLogin(): void {
    this.validate(this.loginForm);
  }

  validateSignup(): void {
    this.validate(this.signupForm);
  }

  /** Sends the side that is shown, if it is ready for that. */
  submit(): Promise<void> | undefined {
    // These gates stop empty fields, which the senders' own checks for `invalid` let through.
    if (this.signupFlow()) return this.canSignup() ? this.registerLocal() : undefined;
    return this.canLogin() ? this.loginLocal() : undefined;
  }

  /** Shows the other side, and takes address and password along. */
  flip(): void {
    const from = this.signupFlow() ? this.signupForm : this.loginForm;
    const to = this.signupFlow() ? this.loginForm : this.signupForm;
    const { email, password } = from.getRawValue();
    // A password of spaces alone becomes '', which raises no message in the validation that
    // follows. The confirmation isn't passed on, so on the way to sign-up it falls back to '' and
    // has to be typed again.
    to.reset({ email, password: password.trim() ? password : '' });
    this.validate(to);
    this.signupFlow.update((shown) => !shown);
  }

  clearMessages(): void {
    this.errors.set([]);
    this.statuses.set([]);
  }

  track(event: string, label: string): void {
    void this.tracking.track(event, { category: 'authentication', label });
  }

  /**
   * Replaces the earlier messages, so a form without problems clears them. Touching all controls
   * lets fields that were edited but not yet left show as wrong.
   */
  private validate(form: LoginForms['loginForm' | 'signupForm']): void {
    this.statuses.set([]);
    this.errors.set(problemsOf(form.controls));
    form.markAllAsTouched();
  }
}
