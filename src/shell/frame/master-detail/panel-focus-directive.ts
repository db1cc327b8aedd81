import { afterRenderEffect, Directive, inject, input, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { NavigationEnd, NavigationSkipped, Router } from '@angular/router';
import { fromEvent, merge } from 'rxjs';
import { getOutletUrl, NamedOutletService } from '#navigation';
import { isOnTopPage } from '#platform';
import { hostElement } from '#ui';

const FIELDS = 'input, textarea, select, [contenteditable]';

/**
 * Gives the docked detail panel the focus when Enter has opened something in it, and closes it on
 * Escape. The panel itself is focused, not a control, so that the page's keys keep working.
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
  /** Whether the user's last input was Enter on a link of the list, or on nothing. */
  private isOpeningByKey = false;
  /** The link of the list that has last opened something by a key. */
  private opener?: HTMLElement;

  constructor() {
    // Not Angular's listeners: a key press must not redraw every frame. Enter is captured, since a
    // search bar stops it; Escape comes last, after all who may take it for themselves.
    merge(...['keydown', 'pointerdown'].map((type) => fromEvent(window, type, { capture: true })))
      .pipe(takeUntilDestroyed())
      .subscribe((event) => this.noteInput(event));
    fromEvent<KeyboardEvent>(window, 'keydown')
      .pipe(takeUntilDestroyed())
      .subscribe((event) => event.key === 'Escape' && this.onEscape(event));
    this.router.events.pipe(takeUntilDestroyed()).subscribe((event) => {
      if (!(event instanceof NavigationEnd || event instanceof NavigationSkipped)) return;
      if (this.isOpeningByKey && getOutletUrl(this.router, 'detail')) this.wantsFocus.set(true);
    });
    afterRenderEffect(() => {
      if (!this.wantsFocus() || !this.docked()) return;
      this.isOpeningByKey = false;
      this.wantsFocus.set(false);
      this.panel.focus({ preventScroll: true });
    });
  }

  private noteInput(event: Event): void {
    const [target] = event.composedPath();
    if (!(target instanceof Element)) return;
    const { key } = event as Partial<KeyboardEvent>;
    const link = this.master().contains(target) && target.matches('a[href]') ? target : undefined;
    this.isOpeningByKey = key === 'Enter' && (!!link || target === document.body);
    if (!key || this.isOpeningByKey) this.opener = key ? (link as HTMLElement) : undefined;
    this.wantsFocus.set(false);
  }

  private onEscape(event: Event): void {
    const [target] = event.composedPath();
    const isTaken = event.defaultPrevented || (target instanceof Element && target.matches(FIELDS));
    if (this.docked() && !isTaken && isOnTopPage(this.panel)) void this.close();
  }

  private async close(): Promise<void> {
    const master = this.master();
    const entry =
      master.querySelector<HTMLElement>('ion-content a[aria-current]') ??
      (this.opener?.isConnected ? this.opener : undefined) ??
      master.querySelector<HTMLElement>('a[href*="detail:"]');
    await this.outlets.close();
    entry?.focus();
  }
}
