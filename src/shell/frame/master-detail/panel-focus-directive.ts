import { afterRenderEffect, Directive, inject, input, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { NavigationStart, Router } from '@angular/router';
import { fromEvent, merge } from 'rxjs';
import { getOutletUrl, NamedOutletService, outletUrlOf } from '#navigation';
import { focusedElement, isOnTopPage } from '#platform';
import { hostElement } from '#ui';

const FIELDS = 'input, textarea, select, [contenteditable]';
/** An entry of a list that has buttons of its own, which come next and would be out of reach. */
export const KEEPS_FOCUS = '[data-keeps-focus]';
const CURRENT_ENTRY =
  'ion-content :is(a, button)[aria-current], ion-content ion-item[aria-current] button';

/**
 * Gives the docked detail panel the focus when a key has opened something in it, and gives it back
 * when a key closes the panel, as Escape does. The panel itself is focused, not a control, so that
 * the page's keys keep working.
 */
@Directive({
  selector: '[qvPanelFocus]',
  host: { tabindex: '-1', role: 'group', 'aria-label': 'Detail panel' },
})
export class PanelFocusDirective {
  /** The column with the list, to which the focus goes back. */
  readonly master = input.required<HTMLElement>({ alias: 'qvPanelFocus' });
  readonly docked = input(false);

  private readonly panel = hostElement();
  private readonly router = inject(Router);
  private readonly outlets = inject(NamedOutletService);
  private readonly wantsFocus = signal(false);
  /** Whether the user's last input was a key that pressed a control, or Enter on nothing. */
  private isOpeningByKey = false;
  /** What has last opened something by a key, and whether it is the list's current entry. */
  private opener?: { element: HTMLElement; isEntry: boolean };
  /** Gets the focus if the user's last key closes the panel. */
  private successor?: HTMLElement | null;

  constructor() {
    // Not Angular's listeners: a key press must not redraw every frame. Enter is captured, since a
    // search bar stops it; Escape comes last, after all who may take it for themselves.
    merge(...['keydown', 'pointerdown'].map((type) => fromEvent(window, type, { capture: true })))
      .pipe(takeUntilDestroyed())
      .subscribe((event) => this.noteInput(event));
    fromEvent<KeyboardEvent>(window, 'keydown')
      .pipe(takeUntilDestroyed())
      .subscribe((event) => event.key === 'Escape' && this.onEscape(event));
    this.outlets.opened$.pipe(takeUntilDestroyed()).subscribe((outlet) => {
      if (this.isOpeningByKey && outlet === 'detail') this.wantsFocus.set(true);
    });
    this.router.events.pipe(takeUntilDestroyed()).subscribe((event) => {
      if (event instanceof NavigationStart && this.isClosing(event.url)) this.giveBack();
    });
    afterRenderEffect(() => {
      if (this.wantsFocus() && this.docked()) this.takeFocus();
    });
  }

  private noteInput(event: Event): void {
    const [target, ...around] = event.composedPath();
    if (!(target instanceof Element)) return;
    const { key } = event as Partial<KeyboardEvent>;
    const isPress =
      (key === 'Enter' && (target === document.body || target.matches('a[href]'))) ||
      ((key === 'Enter' || key === ' ') && target.matches('button, [role=button]'));
    const isInPanel = around.includes(this.panel);
    this.wantsFocus.set(false);
    this.isOpeningByKey =
      isPress && !around.some((node) => node instanceof Element && node.matches(KEEPS_FOCUS));
    if (!isInPanel && (isPress || !key)) this.opener = undefined;
    this.successor =
      this.docked() && ((isPress && isInPanel) || key === 'Escape') ? this.findSuccessor() : null;
  }

  private takeFocus(): void {
    this.isOpeningByKey = false;
    this.wantsFocus.set(false);
    const element = focusedElement(document);
    // A button of the panel that is still there, or a field that took the focus at once.
    if (element && this.panel.contains(document.activeElement)) return;
    if (element) this.opener = { element, isEntry: element.matches('[aria-current]') };
    this.panel.focus({ preventScroll: true });
  }

  private findSuccessor(): HTMLElement | null {
    const master = this.master();
    const opener = this.opener?.element.isConnected ? this.opener : undefined;
    if (opener && !opener.isEntry) return opener.element;
    return (
      master.querySelector<HTMLElement>(CURRENT_ENTRY) ??
      opener?.element ??
      master.querySelector<HTMLElement>('a[href*="detail:"]')
    );
  }

  /** Whether a navigation leaves the page as it is, without a detail. */
  private isClosing(url: string): boolean {
    if (!this.successor) return false;
    const target = this.router.parseUrl(url);
    return !outletUrlOf(target, 'detail') && outletUrlOf(target) === getOutletUrl(this.router);
  }

  private giveBack(): void {
    // The page's default detail may open now, which nobody asked for.
    this.isOpeningByKey = false;
    this.successor?.focus();
    this.successor = null;
  }

  private onEscape(event: Event): void {
    const [target] = event.composedPath();
    const isTaken = event.defaultPrevented || (target instanceof Element && target.matches(FIELDS));
    if (this.docked() && !isTaken && isOnTopPage(this.panel)) void this.outlets.close();
  }
}
