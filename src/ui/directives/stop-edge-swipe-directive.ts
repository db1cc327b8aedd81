import { Directive, input, numberAttribute } from '@angular/core';

/** Keeps a touch at the window's edge from starting the system's back or forward swipe. */
@Directive({ selector: '[stopEdgeSwipe]', host: { '(touchstart)': 'onTouchStart($event)' } })
export class StopEdgeSwipeDirective {
  readonly stopEdgeThreshold = input(10, { transform: numberAttribute });

  /** Only the browser that has the edge swipe puts a page coordinate on the event itself. */
  protected onTouchStart(event: TouchEvent & { pageX?: number }): void {
    const x = event.pageX;
    if (x === undefined || !Number.isInteger(x)) return;
    const threshold = this.stopEdgeThreshold();
    if (x <= threshold || x >= window.innerWidth - threshold) event.preventDefault();
  }
}
