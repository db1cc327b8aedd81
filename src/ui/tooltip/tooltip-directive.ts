import {
  type AfterViewInit,
  type ComponentRef,
  Directive,
  ErrorHandler,
  EventEmitter,
  inject,
  Injector,
  Input,
  type OnDestroy,
  Output,
  Renderer2,
} from '@angular/core';
import { PlatformService } from '#core';
import { isOnCurrentPage } from '#platform';
import { DomEvents } from '#util';
import { hostElement } from '../events';
import type { PopoverComponent } from '../popover/popover-component';
import { TooltipManagerService } from './tooltip-manager-service';
import { type TooltipEvent, TooltipOptions } from './tooltip-options';

const FADE_MS = 300;
const HOST_EVENTS = ['mouseenter', 'mouseleave', 'focusin', 'focusout', 'click'];

type Timeout = ReturnType<typeof setTimeout> | undefined;

const isKeyboardFocus = (event: Event) =>
  event.type === 'focusin' && (event.composedPath()[0] as Element).matches(':focus-visible');

const isBlurAway = (event: Event, host: Element) =>
  event.type === 'focusout' && !host.matches(':hover');

/** One appearance of a tooltip, from the wish to show it to the end of its fading. */
interface Showing {
  ready?: Promise<void>;
  /** The popover; unset while its code is loading. */
  popover?: ComponentRef<PopoverComponent>;
}

/**
 * Shows a bubble at its element on hover, keyboard focus, long press, click or a call. While idle
 * it holds nothing but listeners on that element; all the rest is loaded and made on demand.
 */
@Directive({ selector: '[tooltip]', exportAs: 'tooltip' })
export class TooltipDirective extends TooltipOptions implements AfterViewInit, OnDestroy {
  readonly host = hostElement();
  private readonly injector = inject(Injector);
  private readonly manager = inject(TooltipManagerService);

  // Plain emitters, since a tooltip still fades and reports when its element has gone.
  @Output() readonly tooltipVisibilityChanged = new EventEmitter<boolean>();
  @Output() readonly tooltipDismissed = new EventEmitter<Event>();
  @Output() readonly tooltipReady = new EventEmitter<TooltipDirective>();
  @Output() readonly tooltipRemoved = new EventEmitter<TooltipDirective>();

  private alive = false;
  private active = false;
  private hovering = false;
  private showing?: Showing;
  private removal?: Promise<void>;
  private hoverTimer: Timeout;
  private displayTimer: Timeout;
  private stopPresses?: () => void;

  /** An active tooltip has no time limit, and goes when a navigation starts. */
  @Input()
  set tooltipActive(active: unknown) {
    this.active = !!active;
    if (this.active && this.canShow()) void this.showTooltip();
    else if (this.showing) this.removeTooltip();
  }

  get tooltipActive(): boolean {
    return this.active;
  }

  ngAfterViewInit(): void {
    // Not Angular's listeners: a pointer that passes over a list must not redraw the page.
    for (const type of HOST_EVENTS) this.host.addEventListener(type, this);
    if (this.opensOn('press')) {
      this.stopPresses = this.injector
        .get(Renderer2)
        .listen(this.host, 'press', () => this.onPress());
    }
    this.start();
  }

  ngOnDestroy(): void {
    this.alive = false;
    for (const type of HOST_EVENTS) this.host.removeEventListener(type, this);
    this.stopPresses?.();
    this.stopTimers();
    if (this.showing) this.removeTooltip();
  }

  /** Enables the tooltip: from here on it can show. */
  start(): void {
    this.alive = true;
    this.tooltipReady.emit(this);
    if (this.active) this.trigger();
  }

  handleEvent(event: Event): void {
    if (event.type === 'click') this.onClick();
    else if (event.type === 'mouseenter' || isKeyboardFocus(event)) this.onMouseEnter();
    else if (event.type === 'mouseleave') this.onMouseLeave();
    else if (this.hovering && isBlurAway(event, this.host)) this.onMouseLeave();
  }

  enabled(): boolean {
    return this.tooltipEnabled;
  }

  /** Shows the tooltip for its duration, or prolongs it. False when it cannot show. */
  trigger(): boolean {
    if (!this.canShow()) return false;
    setTimeout(() => (this.showing ? this.resetTimer() : void this.showTooltip()));
    return true;
  }

  getTriggerFn(): () => boolean {
    return () => this.trigger();
  }

  dismiss(event = new Event('tooltipDismissed')): void {
    this.removeTooltip();
    this.tooltipDismissed.emit(event);
  }

  onClick(event?: unknown): void {
    this.triggerOn('click', event);
  }

  onPress(event?: unknown): void {
    this.triggerOn('press', event);
  }

  onMouseEnter(): void {
    this.hovering = true;
    if (!this.opensOn('hover')) return;
    clearTimeout(this.displayTimer);
    if (this.removal) void this.removal.then(() => this.hovering && this.onMouseEnter());
    else if (!this.tooltipHoverDelay) this.tooltipActive = true;
    else {
      this.hoverTimer ??= setTimeout(() => {
        this.hoverTimer = undefined;
        this.tooltipActive = true;
      }, this.tooltipHoverDelay);
    }
  }

  onMouseLeave(): void {
    this.hovering = false;
    if (!this.opensOn('hover')) return;
    this.stopTimers();
    if (this.tooltipInteractive && this.showing && this.canShow()) this.resetTimer();
    else this.tooltipActive = false;
  }

  /** Resolves when the tooltip stands, or has gone before that. */
  async showTooltip(): Promise<void> {
    // A hint that comes late may find its page left.
    if (!this.showing && this.canShow() && isOnCurrentPage(this.host)) {
      const showing: Showing = (this.showing = {});
      this.tooltipVisibilityChanged.emit(true);
      this.manager.addTooltip(this);
      const errors = this.injector.get(ErrorHandler);
      showing.ready = this.open(showing).catch((error) => {
        this.removeTooltip();
        errors.handleError(error);
      });
    }
    await this.showing?.ready;
  }

  /** Starts the time anew for which the tooltip stays. */
  resetTimer(ms?: number): void {
    clearTimeout(this.displayTimer);
    if (!this.canShow()) return;
    const usual =
      this.hovering && this.opensOn('hover') ? this.tooltipDurationHover : this.tooltipDuration;
    this.displayTimer = setTimeout(
      () => (this.tooltipActive = false),
      Number.isInteger(ms) ? ms : usual,
    );
  }

  removeTooltip(): void {
    this.stopTimers();
    this.active = false;
    this.removal ??= this.fadeOut();
  }

  private async open(showing: Showing): Promise<void> {
    const { openBubble } = await import('./tooltip-bubble');
    if (this.showing !== showing || this.removal) return;
    showing.popover = openBubble(this, this.host, this.injector);
    await showing.popover.instance.ready();
    if (this.showing === showing && !this.active) this.resetTimer(this.tooltipDuration);
  }

  private async fadeOut(): Promise<void> {
    const popover = this.showing?.popover;
    // A popover that was never drawn may be waiting for a context that never comes.
    if (popover?.instance.placement()) popover.instance.hide();
    else popover?.destroy();
    await new Promise((resolve) => setTimeout(resolve, FADE_MS));

    popover?.destroy();
    this.manager.removeTooltip(this);
    this.showing = this.removal = undefined;
    this.tooltipVisibilityChanged.emit(false);
    if (popover) this.tooltipRemoved.emit(this);
  }

  private canShow(): boolean {
    const content = this.tooltip || this.tooltipTitle || this.tooltipHtml || this.tooltipTemplate;
    return this.alive && !this.removal && this.tooltipEnabled && !!content;
  }

  private opensOn(event: TooltipEvent): boolean {
    const chosen =
      this.tooltipEvent ||
      (this.injector.get(PlatformService).isTouch()
        ? this.tooltipMobileEvent
        : this.tooltipDesktopEvent);
    return chosen === event || chosen === 'all';
  }

  private triggerOn(kind: TooltipEvent, event: unknown): void {
    if (!this.opensOn(kind)) return;
    if (!this.tooltipEventPropagation) DomEvents.stopPropagation(event);
    this.trigger();
  }

  private stopTimers(): void {
    clearTimeout(this.hoverTimer);
    clearTimeout(this.displayTimer);
    this.hoverTimer = this.displayTimer = undefined;
  }
}
