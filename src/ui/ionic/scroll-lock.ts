import { inject, Service } from '@angular/core';
import { merge, type Subscription } from 'rxjs';
import { PlatformService } from '#core';
import { DocumentEvents } from '../events';

const ALWAYS_ALLOWED = 'textarea, ion-alert, ion-action-sheet, .popover-viewport, .scrollable';
const LEVELS = 10;

/**
 * Keeps a touch that has nothing to scroll from dragging the whole page. Only iOS needs it: elsewhere
 * the fixed body suffices, and a listener that may cancel would only slow scrolling down.
 */
@Service()
export class ScrollLock {
  private readonly events = inject(DocumentEvents);
  private readonly needed = inject(PlatformService).is('ios');
  private readonly containers = new Map<EventTarget, () => boolean>();
  private subscription?: Subscription;
  private origin = { x: 0, y: 0 };

  /** While something is being dragged, the finger scrolls nothing. */
  isDragging = false;

  /** Locks the page until the returned function is called. `allowsAll` exempts the container. */
  register(container: HTMLElement, allowsAll: () => boolean): () => void {
    this.containers.set(container, allowsAll);
    if (this.needed) {
      this.subscription ??= merge(
        this.events.on('touchstart'),
        this.events.on('touchmove'),
      ).subscribe((event) => this.onTouch(event));
    }
    return () => {
      this.containers.delete(container);
      if (this.containers.size) return;
      this.subscription?.unsubscribe();
      this.subscription = undefined;
    };
  }

  private onTouch(event: TouchEvent): void {
    const touch: (Touch & { touchType?: string }) | undefined = event.touches[0];
    if (!touch) return;
    if (event.type === 'touchstart') {
      this.origin = { x: touch.clientX, y: touch.clientY };
    } else if (event.cancelable && event.touches.length === 1 && touch.touchType !== 'stylus') {
      if (this.isDragging || !this.allows(event, touch)) event.preventDefault();
    }
  }

  private allows(event: TouchEvent, touch: Touch): boolean {
    const sideways =
      Math.abs(touch.clientX - this.origin.x) > Math.abs(touch.clientY - this.origin.y);
    return event
      .composedPath()
      .some(
        (node, level) =>
          node instanceof Element &&
          ((level <= LEVELS && node.matches(ALWAYS_ALLOWED)) ||
            this.containers.get(node)?.() ||
            scrolls(node, sideways)),
      );
  }
}

function scrolls(element: Element, sideways: boolean): boolean {
  const overflows = sideways
    ? element.scrollWidth > element.clientWidth
    : element.scrollHeight > element.clientHeight;
  return (
    overflows && /auto|scroll/.test(getComputedStyle(element)[sideways ? 'overflowX' : 'overflowY'])
  );
}
