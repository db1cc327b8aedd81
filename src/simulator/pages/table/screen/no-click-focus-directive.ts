import { Directive } from '@angular/core';
import { hostElement } from '#ui';

/** A focused button takes Space for itself. So a pointer leaves none focused, and Space steps on. */
@Directive({ selector: '[qvNoClickFocus]' })
export class NoClickFocusDirective {
  constructor() {
    const host = hostElement();
    const keepUnfocused = (event: Event) => {
      if ((event.target as Element).closest('input')) return;
      event.preventDefault();
      (host.ownerDocument.activeElement as HTMLElement | null)?.blur();
    };
    host.addEventListener('mousedown', keepUnfocused, true);
  }
}
