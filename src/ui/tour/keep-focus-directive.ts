import { DestroyRef, Directive, DOCUMENT, ElementRef, inject } from '@angular/core';

const CONTROLS = 'button, a[href], input, select, textarea';

/** Keeps the focus inside its element, also over an open Ionic modal or menu. */
@Directive({ selector: '[qvKeepFocus]' })
export class KeepFocusDirective {
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly document = inject(DOCUMENT);

  constructor() {
    const listening = new AbortController();
    inject(DestroyRef).onDestroy(() => listening.abort());
    // On the window, which comes before the listeners of Ionic's own traps on the document.
    const options = { capture: true, signal: listening.signal };
    this.document.defaultView?.addEventListener('focus', (event) => this.onFocus(event), options);
    this.document.defaultView?.addEventListener('keydown', (event) => this.onKey(event), options);
  }

  /** Focuses the last control, which in a dialog is the main one. */
  focus(): void {
    (this.controls().at(-1) ?? this.host).focus({ preventScroll: true });
  }

  private onFocus(event: FocusEvent): void {
    if (!(event.target instanceof Element)) return;
    event.stopPropagation();
    if (!this.host.contains(event.target)) this.focus();
  }

  private onKey(event: KeyboardEvent): void {
    if (event.key !== 'Tab') return;
    event.preventDefault();
    const controls = this.controls();
    const index = controls.findIndex((control) => control === this.document.activeElement);
    const next = event.shiftKey ? Math.max(index, 0) - 1 : (index + 1) % controls.length;
    controls.at(next)?.focus({ preventScroll: true });
  }

  private controls(): HTMLElement[] {
    return [...this.host.querySelectorAll<HTMLElement>(CONTROLS)];
  }
}
