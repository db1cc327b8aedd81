import { Directive, input } from '@angular/core';
import { hostElement } from '../events';
import { findField } from './find-field';

/** Selects the whole text of its first field whenever that gains the focus. */
@Directive({ selector: '[selectOnFocus]', host: { '(focusin)': 'onFocus($event)' } })
export class SelectOnFocusDirective {
  readonly selectOnFocus = input(true, { transform: (value: unknown) => value !== false });

  private readonly host = hostElement();

  protected onFocus(event: FocusEvent): void {
    const field = findField(this.host, 'input, textarea');
    if (this.selectOnFocus() && field === event.composedPath()[0]) field?.select();
  }
}
