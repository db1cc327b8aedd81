import { FormControl, type ValidatorFn, Validators } from '@angular/forms';
import { refusalStatusOf } from '#core';
import {
  EMAIL_INVALID_MESSAGE,
  PASSWORD_BLANK_MESSAGE,
  PASSWORD_TOO_SHORT_MESSAGE,
  PASSWORDS_DIFFER_MESSAGE,
} from '#shell/services';

export type TextControl = FormControl<string>;

export const NOT_BLANK = Validators.pattern(/\S/);

export const LOGIN_FAILED_MESSAGE = 'Could not log in with this email address or password.';

export const REGISTRATION_FAILED_MESSAGE =
  'Could not create account with this email address or password.';

export function textControl(...rules: ValidatorFn[]): TextControl {
  return new FormControl('', { nonNullable: true, validators: rules });
}

/** The form control of an e-mail address. Its format rule lets an empty value pass. */
export function emailControl(...rules: ValidatorFn[]): TextControl {
  return textControl(Validators.email, ...rules);
}

export function passwordControl(...rules: ValidatorFn[]): TextControl {
  return textControl(Validators.minLength(8), ...rules);
}

/** Carries the error `MatchPassword` while it differs from the password, whichever changed last. */
export function confirmationOf(password: TextControl, ...rules: ValidatorFn[]): TextControl {
  const matches: ValidatorFn = ({ value }) =>
    value === password.value ? null : { MatchPassword: true };
  const confirmation = passwordControl(matches, ...rules);
  password.valueChanges.subscribe(() => confirmation.updateValueAndValidity());
  return confirmation;
}

export function withoutSpaces(text: string): string {
  return text.replace(/\s/g, '');
}

export function isFilledAndValid(...controls: TextControl[]): boolean {
  return controls.every(({ value, valid }) => !!value && valid);
}

/** What is wrong with a form's address and passwords, in the order of its fields. */
export function problemsOf(controls: {
  email: TextControl;
  password: TextControl;
  passwordConfirm?: TextControl;
}): string[] {
  const { email, password, passwordConfirm } = controls;
  const isBlank = !password.value.trim();
  const differs = !!passwordConfirm?.value && passwordConfirm.hasError('MatchPassword');
  return [
    ...(email.invalid ? [EMAIL_INVALID_MESSAGE] : []),
    ...(password.invalid ? [isBlank ? PASSWORD_BLANK_MESSAGE : PASSWORD_TOO_SHORT_MESSAGE] : []),
    ...(differs ? [PASSWORDS_DIFFER_MESSAGE] : []),
  ];
}

/** Blames what was typed only if the back end has refused it, and not for a lost connection. */
export function messageOfFailure(error: unknown, refusal: string): string {
  return refusalStatusOf(error)
    ? refusal
    : 'The request failed. Check your connection and try again.';
}

export function resetSentMessage(recipient: string): string {
  return `Password reset instructions have been sent to ${recipient}. Please check your inbox and spam folder.`;
}
