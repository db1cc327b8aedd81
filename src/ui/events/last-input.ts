import { DestroyRef, inject, Service } from '@angular/core';

export type Edges = Pick<DOMRect, 'top' | 'bottom' | 'left' | 'right'>;

const CONTROLS = 'button, a[href], input, select, textarea, [role=button], [tabindex]';
/** What lies beside or below a larger control would be far from the pointer. */
const LARGEST_CONTROL = { width: 280, height: 120 };
/** Presses in these belong to the control that opened them. */
const PROMPTS = 'ion-action-sheet, ion-alert, ion-loading';

/**
 * Knows where the user acted last, which is where a menu belongs: at the control that was used, or
 * at the pointer after a right click or a long press. It has to exist before the first of them.
 */
@Service()
export class LastInput {
  private control?: Element;
  private point?: { x: number; y: number };

  constructor() {
    const listening = new AbortController();
    const options = { capture: true, passive: true, signal: listening.signal };
    const listen = (type: string, note: (event: Event) => void) =>
      addEventListener(type, (event) => !isInPrompt(event) && note(event), options);
    listen('pointerdown', (event) => {
      this.control = controlOf(event);
      this.point = event as PointerEvent;
    });
    for (const type of ['contextmenu', 'press']) {
      listen(type, (event) => {
        this.control = undefined;
        this.point = event as MouseEvent;
      });
    }
    listen('keydown', (event) => {
      this.control = controlOf(event);
      this.point = undefined;
    });
    inject(DestroyRef).onDestroy(() => listening.abort());
  }

  /** None after a key press that went to no control. */
  get edges(): Edges | undefined {
    const { control, point } = this;
    const box = control?.getBoundingClientRect();
    const { width, height } = LARGEST_CONTROL;
    if (box?.width && (!point || (box.width <= width && box.height <= height))) return box;
    return point && { top: point.y, bottom: point.y, left: point.x, right: point.x };
  }
}

function controlOf(event: Event): Element | undefined {
  return elementsOf(event).find((element) => element.matches(CONTROLS));
}

function isInPrompt(event: Event): boolean {
  return elementsOf(event).some((element) => element.matches(PROMPTS));
}

function elementsOf(event: Event): Element[] {
  return event.composedPath().filter((node) => node instanceof Element);
}
