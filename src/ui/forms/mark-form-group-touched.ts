/*
 * Walks a form group and its nested groups, marks each control as touched and copies its state as
 * `ng-` classes to the `ion-item` around its field. Fields are looked up by name in the whole
 * document, so where two share a name the first one is used.
 */
import { FormControl, FormGroup } from '@angular/forms';

/** Shows the validation state of every field of a form at once, as after a failed submit. */
export function markFormGroupTouched(group: FormGroup): void {
  for (const [name, control] of Object.entries(group.controls)) {
    if (control instanceof FormGroup) markFormGroupTouched(control);
    // Form arrays are skipped along with their contents.
    if (!(control instanceof FormControl)) continue;

    control.markAsTouched({ onlySelf: true });
    const item = [...document.querySelectorAll('[formControlName]')]
      .find((field) => field.getAttribute('formControlName') === name)
      ?.closest('ion-item');
    if (!item) continue;

    // Runs the validators again, so that the states read next are current.
    control.updateValueAndValidity();
    const { untouched, touched, pristine, dirty, valid } = control;
    const states = {
      untouched,
      touched,
      pristine,
      dirty,
      valid,
      invalid: control.invalid && dirty,
    };
    for (const [state, holds] of Object.entries(states))
      item.classList.toggle(`ng-${state}`, holds);
  }
}
