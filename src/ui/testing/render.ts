import type { Type } from '@angular/core';
import { TestBed } from '@angular/core/testing';

/** Draws a host component and gives the few handles that tests of small pieces need. */
export function render<T>(host: Type<T>) {
  const fixture = TestBed.createComponent(host);
  fixture.detectChanges();
  const root: HTMLElement = fixture.nativeElement;
  return {
    fixture,
    host: fixture.componentInstance,
    root,
    draw: () => fixture.detectChanges(),
    find<E extends HTMLElement = HTMLElement>(selector: string): E {
      fixture.detectChanges();
      const element = root.querySelector<E>(selector);
      if (!element) throw new Error(`Nothing matches ${selector}`);
      return element;
    },
    texts(selector: string): string[] {
      fixture.detectChanges();
      return [...root.querySelectorAll(selector)].map((element) => element.textContent.trim());
    },
  };
}

/** Puts a text into a field as typing or pasting would. */
export function typeInto(field: HTMLInputElement, text: string): void {
  field.value = text;
  field.dispatchEvent(new InputEvent('input', { bubbles: true, data: text.at(-1) }));
}

/** Presses a key and answers the event, to see whether it was prevented. */
export function pressKey(
  target: EventTarget,
  key: string,
  init: KeyboardEventInit = {},
): KeyboardEvent {
  const options = { key, bubbles: true, cancelable: true, ...init };
  const down = new KeyboardEvent('keydown', options);
  target.dispatchEvent(down);
  target.dispatchEvent(new KeyboardEvent('keyup', options));
  return down;
}
