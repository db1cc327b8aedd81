import { afterEveryRender, Directive } from '@angular/core';
import { focusedElement } from '#platform';
import { hostElement } from '#ui';
import { KEEPS_FOCUS } from './panel-focus-directive';

/** Gives the focus to the next entry of a list when the one that has it is removed. */
@Directive({ selector: '[qvEntryFocus]', host: { '(focusin)': 'note($event)' } })
export class EntryFocusDirective {
  private readonly host = hostElement();
  private entry?: Element | null;
  private next?: HTMLElement;

  constructor() {
    afterEveryRender({ earlyRead: () => this.entry?.isConnected === false && this.moveOn() });
  }

  protected note({ target }: Event): void {
    this.entry = (target as Element).closest(KEEPS_FOCUS);
    if (!this.entry) return;
    const entries = [...this.host.querySelectorAll<HTMLElement>(KEEPS_FOCUS)];
    const index = entries.findIndex((entry) => entry === this.entry);
    this.next = entries[index + 1] ?? entries[index - 1];
  }

  private moveOn(): void {
    this.entry = null;
    if (!this.next || focusedElement(document)) return;
    // Not one of its buttons, which a key that is pressed once more would set off.
    this.next.tabIndex = -1;
    this.next.focus({ preventScroll: true });
  }
}
