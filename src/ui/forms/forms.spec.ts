/*
 * Checks the validators on real form controls, then the state classes that `markFormGroupTouched`
 * puts on an Ionic item in the document.
 */
import { FormControl, FormGroup, Validators } from '@angular/forms';
import { CustomValidators, markFormGroupTouched } from '.';

describe('form helpers', () => {
  // The pattern judges form alone: 999 passes as part of a numeric address, but two dots in a row
  // or a one-letter ending do not.
  it.each([
    [' ada@example.test ', true],
    ['"a b"@[999.1.1.1]', true],
    ['', true],
    ['a b@example.test', false],
    ['a..b@example.test', false],
    ['ada@example.t', false],
  ])('judges the address "%s"', (value, valid) => {
    expect(new FormControl(value, CustomValidators.email()).valid).toBe(valid);
  });

  it('counts digits only, and compares a group strictly', () => {
    const bounds = [CustomValidators.minNumbers(3), CustomValidators.maxNumbers(4)];
    // The bounds ask for 3 to 4 digits. 0 is falsy and passes uncounted; the others have 2, 3 and
    // 5 digits.
    const verdicts = [0, '(1) 2-x', '+1 (23)', 12345].map(
      (value) => new FormControl(value, bounds).valid,
    );
    expect(verdicts).toEqual([true, false, true, false]);
    const group = new FormGroup({
      a: new FormControl<unknown>(1),
      b: new FormControl<unknown>('1'),
    });
    expect(CustomValidators.groupValuesAreEqual(group)).toEqual({ fieldsNotEqual: true });
  });

  it('mirrors the state of nested controls on their items', () => {
    // The function searches the document, so the item must be attached, and removed afterwards to
    // stay out of other tests.
    const item = document.body.appendChild(document.createElement('ion-item'));
    onTestFinished(() => item.remove());
    item.appendChild(document.createElement('input')).setAttribute('formControlName', 'name');
    const name = new FormControl('', Validators.required);
    const form = new FormGroup({ profile: new FormGroup({ name }) });
    const states = () => [...item.classList].filter((state) => state.startsWith('ng-')).sort();
    markFormGroupTouched(form);
    // The control is empty and required, hence invalid, yet `ng-invalid` is held back until it is
    // dirty. `ng-valid` is missing as well.
    expect(states()).toEqual(['ng-pristine', 'ng-touched']);
    name.markAsDirty();
    markFormGroupTouched(form);
    expect(states()).toEqual(['ng-dirty', 'ng-invalid', 'ng-touched']);
  });
});
