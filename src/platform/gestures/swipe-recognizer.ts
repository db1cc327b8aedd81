import { AppGestureConfig } from './app-gesture-config';
import { listenOn } from './listen-on';

/** Whether moving sideways on this element already means something: scrolling, sliding, selecting. */
function movesSideways(element: EventTarget): boolean {
  if (!(element instanceof Element)) return false;
  if (element.matches('input, textarea, canvas, ion-range, ion-toggle, ion-item-sliding'))
    return true;
  return (
    element.scrollWidth > element.clientWidth &&
    /auto|scroll/.test(getComputedStyle(element).overflowX)
  );
}

/**
 * Sends a bubbling "swipeleft" or "swiperight" for a quick sideways stroke of one finger. It reads
 * touches, since browsers cancel the pointer as soon as they consider scrolling.
 */
export function recognizeSwipes(document: Document): () => void {
  let start: { x: number; y: number; time: number } | undefined;
  return listenOn(document, {
    touchstart({ touches, timeStamp }) {
      const finger = touches.length === 1 ? touches[0] : undefined;
      start = finger && { x: finger.clientX, y: finger.clientY, time: timeStamp };
    },
    touchend(event) {
      const finger = event.changedTouches[0];
      if (!start || !finger) return;
      const across = finger.clientX - start.x;
      const distance = Math.abs(across);
      const isSwipe =
        distance >= AppGestureConfig.SWIPE_DISTANCE &&
        distance > 2 * Math.abs(finger.clientY - start.y) &&
        distance >= AppGestureConfig.SWIPE_SPEED * (event.timeStamp - start.time);
      start = undefined;
      if (!isSwipe || event.composedPath().some(movesSideways)) return;
      const name = across < 0 ? 'swipeleft' : 'swiperight';
      event.target?.dispatchEvent(new Event(name, { bubbles: true, composed: true }));
    },
  });
}
