/*
 * Sends synthetic events through the window listeners of `LastInput` and checks which edges it
 * reports: the box of a control, the bare pointer position, or none.
 */
import { TestBed } from '@angular/core/testing';
import { LastInput } from './last-input';

describe('LastInput', () => {
  const at = (x: number, y: number) => ({ top: y, bottom: y, left: x, right: x });
  let input: LastInput;
  let button: HTMLElement;

  const add = (name: string, width: number, parent: Element = document.body) => {
    const element = document.createElement(name);
    // The box starts at left 10 and top 20 and is 30 high. Its width drops to 0 once the element
    // is detached, which makes `edges` fall back to the pointer.
    element.getBoundingClientRect = () => new DOMRect(10, 20, element.isConnected ? width : 0, 30);
    return parent.appendChild(element);
  };
  const send = (type: string, target: Element, [clientX, clientY] = [0, 0]) =>
    target.dispatchEvent(new MouseEvent(type, { bubbles: true, composed: true, clientX, clientY }));

  beforeEach(() => {
    document.body.replaceChildren();
    // The listeners are added in the constructor, so the instance has to exist before any event is
    // sent.
    input = TestBed.inject(LastInput);
    button = add('button', 50);
  });

  it('is the control that was used, by a press or a key', () => {
    for (const type of ['pointerdown', 'keydown']) {
      // The press hits the inner `b`, but the nearest control on its path is the button, hence
      // right = 10 + 50 = 60.
      send(type, add('b', 5, button), [12, 22]);
      expect(input.edges).toMatchObject({ top: 20, bottom: 50, left: 10, right: 60 });
      send('keydown', document.body);
      expect(input.edges).toBeUndefined();
    }
  });

  it('is the pointer after a right click or a long press, and on what is large or has gone', () => {
    for (const type of ['contextmenu', 'press']) {
      send('pointerdown', button, [1, 2]);
      send(type, button, [12, 22]);
      expect(input.edges).toEqual(at(12, 22));
    }
    // A width of 900 is above the limit of 280, so the pointer counts instead of the box.
    send('pointerdown', add('button', 900), [700, 30]);
    expect(input.edges).toEqual(at(700, 30));
    send('pointerdown', button, [12, 22]);
    button.remove();
    expect(input.edges).toEqual(at(12, 22));
  });

  it('stays where it was while a menu is used', () => {
    send('contextmenu', button, [12, 22]);
    // This button is a control too, but the sheet on its path makes the press ignored.
    send('pointerdown', add('button', 50, add('ion-action-sheet', 280)), [100, 200]);
    expect(input.edges).toEqual(at(12, 22));
  });
});
