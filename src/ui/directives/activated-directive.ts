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
  private readonly touches = new Map<number, { x: number; y: number }>();
  // Times are those of the events, not of the clock: a busy thread must not turn one tap into two.
  private startTime = -Infinity;
  private lastAttempt = -Infinity;

  constructor() {
    const events = inject(DocumentEvents);
    events
      .on('touchend')
      .pipe(takeUntilDestroyed())
      .subscribe((event) => this.onTouchEnd(event));
    events
      .on('click')
      .pipe(takeUntilDestroyed())
      .subscribe((event) => {
        this.startTime = event.timeStamp;
        if (!this.activatedEager()) this.activate(event);
      });
    effect(() => this.checkBounds());
    effect(() => {
      this.activatedDebounce();
      this.lastAttempt = -Infinity;
    });
  }

  protected begin(event: MouseEvent | TouchEvent): void {
    this.startTime = event.timeStamp;
    if (this.activatedEager()) this.activate(event);
  }

  protected onTouchStart(event: TouchEvent): void {
    if (!this.touches.size) {
      this.activatedStart.emit(event);
      this.host.classList.add(this.activatedClass());
      for (const { identifier, clientX, clientY } of Array.from(event.changedTouches)) {
        this.touches.set(identifier, { x: clientX, y: clientY });
      }
    }
    this.begin(event);
  }

  protected onTouchCancel(event: TouchEvent): void {
    if (this.release(event) !== undefined) this.finish(event);
  }

  private onTouchEnd(event: TouchEvent): void {
    const travel = this.release(event);
    if (travel === undefined) return;
    if (!this.activatedEager() && travel <= this.activatedDistanceMax()) this.activate(event);
    this.finish(event);
  }

  /** Stops tracking the event's touch points and answers how far the first of them went. */
  private release(event: TouchEvent): number | undefined {
    let travel: number | undefined;
    for (const { identifier, clientX, clientY } of Array.from(event.changedTouches)) {
      const start = this.touches.get(identifier);
      if (start) travel ??= Math.hypot(clientX - start.x, clientY - start.y);
      this.touches.delete(identifier);
    }
    return travel;
  }

  private finish(event: TouchEvent): void {
    if (!this.touches.size) this.host.classList.remove(this.activatedClass());
    this.startTime = -Infinity;
    if (!this.destroyRef.destroyed) this.activatedEnd.emit(event);
  }

  private activate(event: MouseEvent | TouchEvent): void {
    const quiet = event.timeStamp - this.lastAttempt >= this.activatedDebounce();
    this.lastAttempt = event.timeStamp;
    if (!quiet || !this.concernsHost(event.target)) return;

    if (!this.activatedBubble()) DomEvents.stopPropagation(event);
    this.checkBounds();
    const length = event.timeStamp - this.startTime;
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
