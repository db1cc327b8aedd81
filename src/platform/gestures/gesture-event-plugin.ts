/*
 * Turns the gesture names used in templates into DOM listeners. The plugin starts two recognizers
 * on the document, which send presses and swipes as events of their own, so `addEventListener` has
 * only to listen for them, or for `click` in the case of a tap. It also counts the press listeners
 * of each element, since the press recognizer asks `wantsPress` before it follows a touch.
 */
import { DestroyRef, DOCUMENT, inject, Injectable, type Provider } from '@angular/core';
import { EVENT_MANAGER_PLUGINS, EventManagerPlugin } from '@angular/platform-browser';
import { recognizePresses } from './press-recognizer';
import { recognizeSwipes } from './swipe-recognizer';

declare global {
  interface HTMLElementEventMap {
    tap: MouseEvent;
    press: MouseEvent;
  }
}

const GESTURES = new Set(['tap', 'press', 'swipeleft', 'swiperight']);

/**
 * Lets templates listen to `tap`, `press`, `swipeleft` and `swiperight`. All of them bubble. A tap
 * is the click that did not end a press, so keyboards and screen readers can tap as well.
 */
@Injectable()
export class GestureEventPlugin extends EventManagerPlugin {
  /**
   * Held weakly, so that counting doesn't keep removed elements in memory.
   */
  private readonly pressListeners = new WeakMap<Element, number>();

  constructor() {
    const document = inject(DOCUMENT);
    super(document);
    const life = inject(DestroyRef);
    // Each recognizer returns the function that removes its document listeners, which runs when
    // the injector is destroyed.
    life.onDestroy(recognizePresses(document, (target) => this.wantsPress(target)));
    life.onDestroy(recognizeSwipes(document));
  }

  supports(eventName: string): boolean {
    return GESTURES.has(eventName);
  }

  addEventListener(element: HTMLElement, eventName: string, handler: EventListener): () => void {
    const name = eventName === 'tap' ? 'click' : eventName;
    const count = (step: number) => {
      if (name !== 'press') return;
      this.pressListeners.set(element, (this.pressListeners.get(element) ?? 0) + step);
    };
    element.addEventListener(name, handler);
    count(1);
    return () => {
      element.removeEventListener(name, handler);
      count(-1);
    };
  }

  /**
   * Climbs through the parents because a press bubbles: a touch on `b` inside a `p` with a press
   * listener is wanted. Where it finds none, the touch is not followed and its click stays a tap,
   * however long it lasted.
   */
  private wantsPress(target: Element | null): boolean {
    return !!target && (!!this.pressListeners.get(target) || this.wantsPress(target.parentElement));
  }
}

export function provideGestures(): Provider {
  // `multi` adds this plugin to Angular's own, which go on serving the other events.
  return { provide: EVENT_MANAGER_PLUGINS, useClass: GestureEventPlugin, multi: true };
}
