/** An event of the page, or a gesture with the pointer event that caused it. */
interface StoppableEvent {
  cancelBubble: boolean;
  srcEvent?: unknown;
  preventDefault(): void;
  stopPropagation(): void;
  cancelable?: boolean;
}

export const DomEvents = {
  /** Ends an event here, default action included. It takes anything and never fails. */
  stopPropagation(event: unknown): boolean {
    if (!event) return false;
    const { srcEvent } = event as StoppableEvent;
    const stopped = stop(event as StoppableEvent);
    return (srcEvent !== event && DomEvents.stopPropagation(srcEvent)) || stopped;
  },
};

function stop(event: StoppableEvent): boolean {
  try {
    event.cancelBubble = true;
    // A browser logs an error for a touch that it can't cancel, as during a fling.
    if (event.cancelable !== false) event.preventDefault();
    event.stopPropagation();
    return true;
  } catch {
    return false;
  }
}
