import { type AfterViewInit, Directive, input } from '@angular/core';
import { topOverlay } from '#platform';
import { hostElement, ScopedTimer } from '../events';
import { findField } from './find-field';

/** Long enough for the page to slide in: focusing a field that is off screen makes it jump. */
const DEFAULT_WAIT_MS = 400;
const SETTLE_MS = 100;

/**
 * Focuses the first field of its element shortly after it is shown, or after the given ms. Whoever
 * was quicker has perhaps left the field again, and isn't called back.
 */
@Directive({ selector: '[autofocus]', host: { '(focusin)': 'timer.cancel()' } })
export class AutofocusDirective implements AfterViewInit {
  readonly autofocus = input<boolean | number | '' | null | undefined>(true);

  private readonly host = hostElement();
  protected readonly timer = new ScopedTimer();

  ngAfterViewInit(): void {
    const setting = this.autofocus();
    if (!setting && setting !== '') return;
    const wait = Number.isInteger(setting) ? Number(setting) : DEFAULT_WAIT_MS;
    this.timer.start(wait + SETTLE_MS, () => this.focus());
  }

  /** A page that loads beneath a tool or a dialog leaves the focus there. */
  private focus(): void {
    const document = this.host.ownerDocument;
    const overlay = topOverlay(document);
    if (overlay?.contains(document.activeElement) && !overlay.contains(this.host)) return;
    findField(this.host, 'input')?.focus();
  }
}
