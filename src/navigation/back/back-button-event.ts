/*
 * Builds the event with which a back press, or a click that stands for one, is put to the vote.
 * Its detail carries the two answers, and a flag shared by both lets just the first take effect.
 */
import { DomEvents } from '#util';

export interface BackButtonDecision {
  cancel(): void;
  proceed(): void;
}

/** Asks whether going back may go ahead. The first answer counts; `preventDefault` cancels. */
export type BackButtonEvent = CustomEvent<BackButtonDecision>;

export interface BackHandler {
  handle(event: BackButtonEvent): unknown;
}

export function createBackButtonEvent(
  source?: Event | null,
  type = 'back-button-delegate',
  callbacks: Partial<BackButtonDecision> = {},
): BackButtonEvent {
  let isDecided = false;
  const decision = (act: () => void) => () => {
    if (isDecided) return;
    isDecided = true;
    act();
  };
  const detail: BackButtonDecision = {
    proceed: decision(() => callbacks.proceed?.()),
    cancel: decision(() => {
      // The event's own preventDefault is replaced below by one that calls cancel. By now the
      // decision is taken, so that one would do nothing and defaultPrevented would stay false.
      Event.prototype.preventDefault.call(event);
      DomEvents.stopPropagation(source);
      callbacks.cancel?.();
    }),
  };
  const event = new CustomEvent(type, { detail, cancelable: true });
  // Copies the source's own extra fields but none that the event already has: assigning to a
  // read-only one such as isTrusted would throw.
  const extras = Object.entries(source ?? {}).filter(([name]) => !(name in event));
  return Object.assign(event, Object.fromEntries(extras), {
    preventDefault() {
      source?.preventDefault();
      detail.cancel();
    },
  });
}
