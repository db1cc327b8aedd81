/*
 * Builds validators for Angular's forms, which return null for a valid value and an error object
 * otherwise. The digit rules share `digitCount` and, like the e-mail rule, pass an empty field, so
 * a mandatory one needs `Validators.required` besides.
 */
import {
  type AbstractControl,
  type ValidationErrors,
  type ValidatorFn,
  Validators,
} from '@angular/forms';
import { EMAIL_PATTERN } from './email-pattern';

export class CustomValidators {
  static email(): ValidatorFn {
    return Validators.pattern(EMAIL_PATTERN);
  }

  /**
   * A truthy result accepts. Empty values are not skipped, so `accepts` must cope with null.
   */
  static function<T>(accepts: (value: T, control: AbstractControl) => unknown): ValidatorFn {
    return (control) => (accepts(control.value, control) ? null : { invalidValue: true });
  }

  static minNumbers(count: number): ValidatorFn {
    return digitCount((digits) => digits >= count);
  }

  static maxNumbers(count: number): ValidatorFn {
    return digitCount((digits) => digits <= count);
  }

  /** Validates that a group's values are equal, such as a password and its confirmation. */
  static groupValuesAreEqual(group: AbstractControl): ValidationErrors | null {
    // `getRawValue` includes disabled controls, which `value` would leave out. With fewer than two
    // values the group is valid.
    const values = Object.values(group.getRawValue() ?? {});
    return values.slice(1).every((value) => value === values[0]) ? null : { fieldsNotEqual: true };
  }
}

/**
 * Strips all but the digits, so '+1 (23)' counts 3. A falsy value, even the number 0, passes
 * uncounted.
 */
function digitCount(accepts: (digits: number) => boolean): ValidatorFn {
  return ({ value }) =>
    !value || accepts(String(value).replace(/\D/g, '').length)
      ? null
      : { incorrectNumbersFormat: true };
}
