import { Directive, effect, ElementRef, inject, input } from '@angular/core';

/**
 * Shows a stored value in a field, except while the field has the focus. Every key is stored and
 * comes back normalised, which would turn "12.50" into "12.5" under the user's fingers.
 */
@Directive({
  selector: 'input[storedValue], textarea[storedValue]',
  host: { '(blur)': 'write()' },
})
export class StoredValueDirective {
  readonly storedValue = input<string | number | null>();

  private readonly field =
    inject<ElementRef<HTMLInputElement | HTMLTextAreaElement>>(ElementRef).nativeElement;

  constructor() {
    effect(() => {
      this.storedValue();
      if (this.field.ownerDocument.activeElement !== this.field) this.write();
    });
  }

  protected write(): void {
    this.field.value = String(this.storedValue() ?? '');
  }
}
