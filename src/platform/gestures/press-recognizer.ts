import { AppGestureConfig } from './app-gesture-config';
import { listenOn } from './listen-on';

/**
 * Sends a bubbling "press" from the element under a pointer that rests on it, if `isWanted` says
 * that somebody listens there. The click and the context menu of that touch are then held back.
 */
export function recognizePresses(document: Document, isWanted: (target: Element) => boolean) {
  let start: PointerEvent | undefined;
  let timer: ReturnType<typeof setTimeout> | undefined;
  let pressed = false;

  const cancel = () => {
    clearTimeout(timer);
    start = undefined;
  };
  const holdBack = (event: Event) => {
    event.preventDefault();
    event.stopPropagation();
  };
  const release = () => {
    cancel();
    if (pressed) timer = setTimeout(() => (pressed = false), AppGestureConfig.TAP_INTERVAL);
  };
  const listeners = {
    pointerdown(event: PointerEvent) {
      cancel();
      pressed = false;
      const { target, clientX, clientY } = event;
      if (!event.isPrimary || event.button || !(target instanceof Element)) return;
      if (!isWanted(target)) return;
      start = event;
      timer = setTimeout(() => {
        pressed = true;
        const init = { bubbles: true, cancelable: true, composed: true, clientX, clientY };
        target.dispatchEvent(new MouseEvent('press', init));
      }, AppGestureConfig.PRESS_TIME);
    },
    pointermove({ clientX, clientY }: PointerEvent) {
      if (!start) return;
      const distance = Math.hypot(clientX - start.clientX, clientY - start.clientY);
      if (distance > AppGestureConfig.PRESS_THRESHOLD) cancel();
    },
    pointerup: release,
    pointercancel: release,
    // A lifted finger may be followed by a mouse press, which would close what the press opened.
    mousedown(event: Event) {
      if (pressed) holdBack(event);
    },
    click(event: Event) {
      if (pressed) holdBack(event);
      pressed = false;
    },
    contextmenu(event: Event) {
      if (pressed || start?.pointerType === 'touch') holdBack(event);
    },
  };
  return listenOn(document, listeners);
}
