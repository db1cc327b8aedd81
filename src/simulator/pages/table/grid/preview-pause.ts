import { DestroyRef, DOCUMENT, inject, Injectable, signal } from '@angular/core';
import { listenOn } from '#platform';

/** A hand may tremble this many pixels after a click. */
const STILL_PX = 4;

/**
 * Holds the card previews back from a tap or a drop until the mouse has moved. The card that comes
 * to lie under a resting mouse wasn't pointed at, and its preview would cover the one just played.
 */
@Injectable()
export class PreviewPause {
  private readonly document = inject(DOCUMENT);
  readonly isPaused = signal(false);
  private rest = { x: 0, y: 0 };

  constructor() {
    const pause = ({ x, y }: PointerEvent) => {
      this.rest = { x, y };
      this.isPaused.set(true);
    };
    const stopListening = listenOn(this.document, {
      pointerdown: pause,
      pointerup: pause,
      pointermove: (event) => this.resumeAt(event),
    });
    inject(DestroyRef).onDestroy(stopListening);
  }

  private resumeAt({ x, y, buttons }: PointerEvent): void {
    if (!this.isPaused() || buttons) return;
    if (Math.hypot(x - this.rest.x, y - this.rest.y) <= STILL_PX) return;
    this.isPaused.set(false);
    // The preview of the card under the mouse has missed its own event.
    const card = this.document.elementFromPoint(x, y)?.closest('qv-simulator-card > .card');
    card?.dispatchEvent(new MouseEvent('mouseenter'));
  }
}
