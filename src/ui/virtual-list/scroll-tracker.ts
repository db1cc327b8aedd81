import { signal } from '@angular/core';
import {
  asyncScheduler,
  filter,
  fromEvent,
  merge,
  type Observable,
  share,
  throttleTime,
} from 'rxjs';

/** Follows the scrolling of a container. */
export class ScrollTracker {
  readonly position = signal({ x: 0, y: 0 });
  readonly lastOffset = { x: 0, y: 0 };
  /** The positions between which the live rows fill the viewport. */
  covered = { from: 0, to: 0 };

  /**
   * Emits for new positions, at most once in `period`. A fling or a drag of the scrollbar that
   * outruns the live rows does not wait, since it would show a blank.
   */
  moves(container: HTMLElement, capture: boolean, period: number): Observable<unknown> {
    const moves = fromEvent(container, 'scroll', { capture, passive: true }).pipe(
      filter(({ target }) => this.take(target as Element)),
      share(),
    );
    const outrun = () =>
      this.position().y < this.covered.from || this.position().y > this.covered.to;
    return merge(
      moves.pipe(throttleTime(period, asyncScheduler, { leading: true, trailing: true })),
      moves.pipe(filter(outrun)),
    );
  }

  private take({ scrollLeft: x, scrollTop: y }: Element): boolean {
    const last = this.position();
    if (x === last.x && y === last.y) return false;
    this.lastOffset.x = x - last.x;
    this.lastOffset.y = y - last.y;
    this.position.set({ x, y });
    return true;
  }
}
