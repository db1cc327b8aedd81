/*
 * Turns touches and clicks into a single `activated` output. A touch is recorded when it starts
 * and measured when it ends; `activate` then checks target, debounce and length, and may delay the
 * output. Clicks reach `activate` directly, with a length of 0. In eager mode the start of the
 * press activates instead, and its end only finishes the feedback. All these ways share
 * `lastAttempt`, so a tap and the click that closely follows it count once.
 */
import {
  booleanAttribute,
  DestroyRef,
  Directive,
  effect,
  inject,
  input,
  numberAttribute,
  output,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { timer } from 'rxjs';
import { DomEvents } from '#util';
import { DocumentEvents, hostElement } from '../events';

/** Press feedback that fires only for a press of the right length that did not wander. */
@Directive({
  selector: '[activated]',
  host: {
    '(mousedown)': 'begin($event)',
    '(touchstart)': 'onTouchStart($event)',
    '(touchcancel)': 'onTouchCancel($event)',
  },
})
export class ActivatedDirective {
  readonly activatedBubble = input(true, { transform: booleanAttribute });
  readonly activatedClass = input('activated');
  readonly activatedDebounce = input(25, { transform: numberAttribute });
  readonly activatedDelay = input(0, { transform: numberAttribute });
  readonly activatedDistanceMax = input(100, { transform: numberAttribute });
  readonly activatedEager = input(false, { transform: booleanAttribute });
  readonly activatedMin = input(0, { transform: numberAttribute });
  readonly activatedMax = input(250, { transform: numberAttribute });
  readonly activatedOverlayEnabled = input(false, { transform: booleanAttribute });

  readonly activated = output<MouseEvent | TouchEvent>();
  readonly activatedStart = output<TouchEvent>();
  readonly activatedEnd = output<TouchEvent>();

  private readonly host = hostElement();
  private readonly destroyRef = inject(DestroyRef);
  // Times are those of the events, not of the clock: a busy thread must not turn one tap into two.
  private readonly touches = new Map<number, { x: number; y: number; time: number }>();
  /**
   * Lets the first press pass whatever the debounce is.
   */
  private lastAttempt = -Infinity;

  constructor() {
    const events = inject(DocumentEvents);
    // These events are not bound to the host, so each one must pass `concernsHost` before it
    // counts.
    events
      .on('touchend')
      .pipe(takeUntilDestroyed())
      .subscribe((event) => this.onTouchEnd(event));
    events
      .on('click')
      .pipe(takeUntilDestroyed())
      .subscribe((event) => {
        if (!this.activatedEager()) this.activate(event, 0);
      });
    effect(() => this.checkBounds());
    // Reading the debounce makes the effect run again when it changes, and the next press then
    // starts afresh.
    effect(() => {
      this.activatedDebounce();
      this.lastAttempt = -Infinity;
    });
  }

  protected begin(event: MouseEvent | TouchEvent): void {
    if (this.activatedEager()) this.activate(event, 0);
  }

  protected onTouchStart(event: TouchEvent): void {
    // Further fingers on the host join the running press without a second start.
    if (!this.touches.size) {
      this.activatedStart.emit(event);
      this.host.classList.add(this.activatedClass());
    }
    for (const { identifier, clientX, clientY, target } of Array.from(event.changedTouches)) {
      // Fingers that land on several elements at once are listed in the event of each.
      if (target instanceof Node && !this.host.contains(target)) continue;
      this.touches.set(identifier, { x: clientX, y: clientY, time: event.timeStamp });
    }
    this.begin(event);
  }

  protected onTouchCancel(event: TouchEvent): void {
    // A cancelled touch ends the feedback but never activates.
    if (this.release(event)) this.finish(event);
  }

  private onTouchEnd(event: TouchEvent): void {
    // The target is checked first, so a touch that doesn't concern the host leaves the records
    // alone.
    const stroke = this.concernsHost(event.target) && this.release(event);
    if (!stroke) return;
    const isTap = !this.activatedEager() && stroke.travel <= this.activatedDistanceMax();
    if (isTap) this.activate(event, stroke.length);
    this.finish(event);
  }

  /** Stops tracking the event's touch points, and says how far and how long the first one went. */
  private release(event: TouchEvent): { travel: number; length: number } | undefined {
    let stroke;
    for (const { identifier, clientX, clientY } of Array.from(event.changedTouches)) {
      const start = this.touches.get(identifier);
      if (!start) continue;
      const travel = Math.hypot(clientX - start.x, clientY - start.y);
      // Later points keep the first one's figures but are still deleted; otherwise the map would
      // never empty and the class would stay.
      stroke ??= { travel, length: event.timeStamp - start.time };
      this.touches.delete(identifier);
    }
    return stroke;
  }

  private finish(event: TouchEvent): void {
    if (!this.touches.size) this.host.classList.remove(this.activatedClass());
    // `activate` runs before this, and its listeners may have destroyed the directive; an output
    // throws when it emits after that.
    if (!this.destroyRef.destroyed) this.activatedEnd.emit(event);
  }

  /** `length` is how long the press lasted, in milliseconds. */
  private activate(event: MouseEvent | TouchEvent, length: number): void {
    if (!this.concernsHost(event.target)) return;
    const quiet = event.timeStamp - this.lastAttempt >= this.activatedDebounce();
    // Noted even for a refused attempt, so a quick series passes once. With a debounce of 25,
    // events at 100, 120 and 140 ms activate at 100 only: the last comes 20 ms after the one
    // before.
    this.lastAttempt = event.timeStamp;
    if (!quiet) return;

    // Comes before the check of the length, so a press that is too long is stopped as well.
    if (!this.activatedBubble()) DomEvents.stopPropagation(event);
    this.checkBounds();
    // The debounce is added as leeway: with the defaults, 275 ms still fits and 276 ms doesn't.
    const fits =
      length >= this.activatedMin() && length <= this.activatedMax() + this.activatedDebounce();
    if (!fits && !this.activatedEager()) return;

    if (this.activatedDelay() > 0) {
      timer(this.activatedDelay())
        .pipe(takeUntilDestroyed(this.destroyRef))
        .subscribe(() => this.activated.emit(event));
    } else {
      this.activated.emit(event);
    }
  }

  private concernsHost(target: EventTarget | null): boolean {
    if (!(target instanceof Element)) return false;
    // Inside an action sheet the setting alone decides, wherever the host is.
    return target.closest('ion-action-sheet')
      ? this.activatedOverlayEnabled()
      : this.host.contains(target);
  }

  private checkBounds(): void {
    if (this.activatedMin() > this.activatedMax()) {
      console.error('[activated] min duration cannot exceed max duration.', this.host);
    }
  }
}
