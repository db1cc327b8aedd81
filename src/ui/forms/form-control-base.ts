import {
  booleanAttribute,
  computed,
  Directive,
  input,
  type Provider,
  signal,
  type Type,
} from '@angular/core';
import { type ControlValueAccessor, NG_VALUE_ACCESSOR } from '@angular/forms';

/** What every field of ours shares to work alone, in a reactive form and in a template form. */
@Directive()
export abstract class FormControlBase<T> implements ControlValueAccessor {
  readonly disabled = input(false, { transform: booleanAttribute });
  private readonly disabledByForm = signal(false);
  /** Disabled by the input or by the form. */
  readonly isDisabled = computed(() => this.disabled() || this.disabledByForm());

  private changeListener?: (value: T) => void;
  private touchListener?: () => void;

  abstract writeValue(value: T | null | undefined): void;

  registerOnChange(listener: (value: T) => void): void {
    this.changeListener = listener;
  }

  registerOnTouched(listener: () => void): void {
    this.touchListener = listener;
  }

  setDisabledState(disabled: boolean): void {
    this.disabledByForm.set(disabled);
  }

  /** Tells the form of a new value, which marks it dirty. */
  protected reportChange(value: T): void {
    this.changeListener?.(value);
  }

  protected reportTouch(): void {
    this.touchListener?.();
  }
}

/** For the `providers` of a field: `[provideFormControl(MyField)]`. */
export function provideFormControl(field: Type<ControlValueAccessor>): Provider {
  return { provide: NG_VALUE_ACCESSOR, useExisting: field, multi: true };
}
