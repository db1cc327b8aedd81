import { inject, Injectable, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { type AbstractControl, FormGroup, Validators } from '@angular/forms';
import { AuthService } from '#core';
import { CustomValidators, watchForm } from '#ui';
import { confirmationOf, emailControl, passwordControl, textControl } from '../forms';

const { required, pattern } = Validators;

function nameControl() {
  return textControl(required, pattern(/^[a-z '.,-]{4,40}$/i));
}

function newPasswordControls() {
  const password = passwordControl(required);
  return { password, confirmPassword: confirmationOf(password, required) };
}

/** The forms of the account page. They follow the signed-in user, except where something is typed. */
@Injectable()
export class AccountForms {
  private readonly auth = inject(AuthService);

  readonly fullNameForm = new FormGroup({ name: nameControl() });
  /**
   * The profile form. Only the name has a field; the other two values are validated but not edited.
   */
  readonly profileForm = new FormGroup({
    name: nameControl(),
    dcinumber: textControl(pattern(/^\d{4,}$/)),
    phone: textControl(CustomValidators.minNumbers(10)),
  });
  readonly linkCredentialsForm = new FormGroup({
    email: emailControl(required),
    ...newPasswordControls(),
  });
  readonly emailForm = new FormGroup({ email: emailControl(required) });
  readonly passwordForm = new FormGroup(newPasswordControls());

  readonly errorMessages = signal<string[]>([]);

  private readonly savable = new Map(
    [
      this.fullNameForm,
      this.profileForm,
      this.linkCredentialsForm,
      this.emailForm,
      this.passwordForm,
    ].map((form: AbstractControl) => [form, watchForm(form, () => form.valid && form.dirty)]),
  );

  constructor() {
    let shownId: string | undefined;
    this.auth.rawAuthenticatedUser$.pipe(takeUntilDestroyed()).subscribe((user) => {
      // A renewal comes at any moment, and is no reason to take away what is being typed.
      for (const form of this.savable.keys()) {
        if (form.pristine || user?.id !== shownId) this.reset(form);
      }
      this.errorMessages.set([]);
      shownId = user?.id;
    });
  }

  /** Reactive: whether the form has been changed and is valid. */
  canSave(form: AbstractControl): boolean {
    return this.savable.get(form)?.() ?? false;
  }

  /** Shows what the signed-in user's record holds. Passwords are emptied. */
  reset(form: AbstractControl): void {
    const { profile, local } = this.auth.getUser() ?? {};
    form.reset({
      name: profile?.name ?? '',
      dcinumber: profile?.dcinumber ?? '',
      phone: profile?.phone ?? '',
      email: local?.email ?? '',
    });
  }
}
