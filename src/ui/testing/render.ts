import type { Type } from '@angular/core';
import { TestBed } from '@angular/core/testing';

/** Draws a component with the given inputs. `set` changes inputs; every reader draws first. */
export function render<T>(type: Type<T>, inputs: Record<string, unknown> = {}) {
  const fixture = TestBed.createComponent(type);
  const root: HTMLElement = fixture.nativeElement;
  const draw = () => fixture.detectChanges();
  const set = (changes: Record<string, unknown> = {}) => {
    for (const [name, value] of Object.entries(changes)) fixture.componentRef.setInput(name, value);
    draw();
    TestBed.tick();
  };
  const all = (selector: string) => {
    draw();
    return [...root.querySelectorAll<HTMLElement>(selector)];
  };
  set(inputs);
  return {
    fixture,
    /** The component's instance. */
    host: fixture.componentInstance,
    root,
    draw,
    set,
    all,
    find<E extends HTMLElement = HTMLElement>(selector: string): E {
      const [element] = all(selector);
      if (!element) throw new Error(`Nothing matches ${selector}`);
      return element as E;
    },
    texts: (selector: string) => all(selector).map((element) => element.textContent.trim()),
  };
}

/** Replaces the text of a field in one input event, as pasting does. */
export function typeInto(field: HTMLInputElement, text: string): void {
  field.value = text;
  field.dispatchEvent(new InputEvent('input', { bubbles: true, data: text.at(-1) }));
}

/** Presses a key and returns the event, to see whether it was prevented. */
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
