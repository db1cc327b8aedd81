import { computed, Injectable } from '@angular/core';
import { FormBuilder, type FormGroup, Validators } from '@angular/forms';
import { CustomValidators, watchForm } from '#ui';
import type { NoticeType } from './clients/admin-client';
import { areValidUsers, isValidImage, isValidPayload, isValidTarget } from './notice-rules';

const MAX_MESSAGE_LENGTH = 235;

/** A form's values and whether they are valid, as a signal. */
function stateOf<Form extends FormGroup>(form: Form) {
  return watchForm(form, () => ({
    value: form.getRawValue() as ReturnType<Form['getRawValue']>,
    valid: form.valid,
  }));
}

/** The forms of the admin tools. They last as long as the page, whichever segment it shows. */
@Injectable()
export class AdminForms {
  private readonly build = new FormBuilder().nonNullable;

  readonly debugForm = this.build.group({ 'debug-user-uuid': ['', Validators.required] });
  readonly cacheForm = this.build.group({ groupKey: ['', Validators.required] });
  readonly notifyForm = this.build.group({
    title: ['', Validators.required],
    message: ['', [Validators.required, Validators.maxLength(MAX_MESSAGE_LENGTH)]],
    payload: ['', CustomValidators.function(isValidPayload)],
    image: ['', CustomValidators.function(isValidImage)],
    target: ['', CustomValidators.function(isValidTarget)],
    targetForce: false,
    mail: false,
    type: this.build.control<NoticeType>('quivaneUpdates'),
  });
  readonly usersForm = this.build.group({ users: ['', CustomValidators.function(areValidUsers)] });

  readonly debug = stateOf(this.debugForm);
  readonly cache = stateOf(this.cacheForm);
  readonly notify = stateOf(this.notifyForm);
  readonly users = stateOf(this.usersForm);
  readonly canSend = computed(() => this.notify().valid && this.users().valid);

  resetForms(): void {
    this.debugForm.reset();
    this.cacheForm.reset();
    this.notifyForm.reset();
    this.usersForm.reset();
  }
}
