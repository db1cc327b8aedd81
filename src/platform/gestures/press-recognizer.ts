import { AppGestureConfig } from './app-gesture-config';
import { listenOn } from './listen-on';

/** What one finger or the mouse is doing. */
interface Touch {
  /** Absent once it has wandered. */
  start?: PointerEvent;
  timer: ReturnType<typeof setTimeout>;
  pressed: boolean;
  /** Lifted after a press, whose click is still expected. */
  ended: boolean;
}

/**
 * Sends a bubbling "press" from the element under a pointer that rests on it, if `isWanted` says
 * that somebody listens there. The click and the context menu of that touch are then held back.
 * Several people may touch one screen, so each pointer is followed by itself.
 */
export function recognizePresses(document: Document, isWanted: (target: Element) => boolean) {
  const touches = new Map<number, Touch>();

  const holdBack = (event: Event) => {
    event.preventDefault();
    event.stopPropagation();
  };
  const hasPressed = () => [...touches.values()].some(({ pressed }) => pressed);
  const forget = (id: number) => {
    clearTimeout(touches.get(id)?.timer);
    touches.delete(id);
  };
  const release = ({ pointerId }: PointerEvent) => {
    const touch = touches.get(pointerId);
    if (!touch?.pressed) return forget(pointerId);
    touch.ended = true;
    touch.timer = setTimeout(() => forget(pointerId), AppGestureConfig.TAP_INTERVAL);
  };
  const listeners = {
    pointerdown(event: PointerEvent) {
      // The click of a touch that has ended would have come before this one.
      for (const [id, { ended }] of touches) if (ended || id === event.pointerId) forget(id);
      const { target, clientX, clientY } = event;
      if (event.button || !(target instanceof Element) || !isWanted(target)) return;
      const touch: Touch = {
        start: event,
        pressed: false,
        ended: false,
        timer: setTimeout(() => {
          touch.pressed = true;
          const init = { bubbles: true, cancelable: true, composed: true, clientX, clientY };
          target.dispatchEvent(new MouseEvent('press', init));
        }, AppGestureConfig.PRESS_TIME),
      };
      touches.set(event.pointerId, touch);
    },
    pointermove({ pointerId, clientX, clientY }: PointerEvent) {
      const touch = touches.get(pointerId);
      if (!touch?.start) return;
      const distance = Math.hypot(clientX - touch.start.clientX, clientY - touch.start.clientY);
      if (distance <= AppGestureConfig.PRESS_THRESHOLD) return;
      clearTimeout(touch.timer);
      touch.start = undefined;
    },
    pointerup: release,
    pointercancel: release,
    // A lifted finger may be followed by a mouse press, which would close what the press opened.
    mousedown(event: Event) {
      if (hasPressed()) holdBack(event);
    },
    click(event: Event) {
      if (!hasPressed()) return;
      holdBack(event);
      for (const touch of touches.values()) touch.pressed = false;
    },
    contextmenu(event: Event) {
      const isByTouch = [...touches.values()].some(({ start }) => start?.pointerType === 'touch');
      if (isByTouch || hasPressed()) holdBack(event);
    },
  };
  return listenOn(document, listeners);
}
