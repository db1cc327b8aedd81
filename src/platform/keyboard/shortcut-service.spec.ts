/*
 * Tests which key presses match a combination, and which bound scope then gets them. The service
 * tests build a small page with two pages' elements, a field, a button and a hidden modal, then
 * dispatch real keyboard events on it. Bound commands write their scope's name into a shared list,
 * so its order shows who acted.
 */
import { TestBed } from '@angular/core/testing';
import { matchesCombination } from './key-combination';
import type { Shortcut } from './shortcut';
import { ShortcutService } from './shortcut-service';

describe('matchesCombination', () => {
  // Columns are the combination, the event, whether it is a Mac, and the expected result. The
  // Cyrillic letters fall back to the physical key, while "a" on KeyQ is already Latin and so
  // counts as itself. In "cmd + +" the last plus is the key, since a separator needs something
  // after it.
  it.each<[string, KeyboardEventInit, boolean, boolean]>([
    ['cmd + s', { key: 's', ctrlKey: true }, false, true],
    ['cmd + s', { key: 's', ctrlKey: true }, true, false],
    ['cmd + s', { key: 's', metaKey: true }, true, true],
    ['cmd + s', { key: 'S', ctrlKey: true, shiftKey: true }, false, false],
    ['cmd + shift + f', { key: 'F', ctrlKey: true, shiftKey: true }, false, true],
    ['up', { key: 'ArrowUp', altKey: true }, false, false],
    ['>', { key: '>', shiftKey: true }, false, true],
    ['cmd + s', { key: 'ы', code: 'KeyS', ctrlKey: true }, false, true],
    ['cmd + q', { key: 'a', code: 'KeyQ', ctrlKey: true }, false, false],
    [']', { key: 'ъ', code: 'BracketRight' }, false, true],
    ['cmd + +', { key: '+', ctrlKey: true }, false, true],
  ])('%s for %o, on a Mac: %s', (combination, init, mac, matches) => {
    expect(matchesCombination(new KeyboardEvent('keydown', init), combination, mac)).toBe(matches);
  });
});

describe('ShortcutService', () => {
  let page: HTMLElement;
  let acted: string[];

  beforeEach(() => {
    acted = [];
    page = document.body.appendChild(document.createElement('div'));
    page.innerHTML = `<p id="list"></p><p id="deck"></p><input /><button></button>
      <ion-modal class="overlay-hidden"><p id="picker"></p></ion-modal>`;
  });
  afterEach(() => page.remove());

  const find = (selector: string) => page.querySelector(selector) as Element;
  // Returns false when a handler prevented the default, which the last test relies on.
  const press = (key: string, on: Element = page) =>
    on.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true }));
  const bind = (name: string, shortcut: Omit<Shortcut, 'command'>) =>
    TestBed.inject(ShortcutService).register({
      // Looked up at each key press, so later class changes count. No element is called "root",
      // which makes that scope hold everywhere.
      element: () => page.querySelector(`#${name}`) ?? undefined,
      shortcuts: () => [{ ...shortcut, command: () => acted.push(name) }],
    });

  it('gives a key to the topmost visible scope that binds it', () => {
    bind('list', { key: 'up' });
    bind('deck', { key: 'up' });
    bind('root', { key: 'up' });
    press('ArrowUp');
    find('#deck').className = 'ion-page-hidden';
    press('ArrowUp');
    find('ion-modal').className = '';
    press('ArrowUp');
    const remove = bind('picker', { key: 'up' });
    press('ArrowUp');
    remove();
    press('ArrowUp');
    // The deck wins as the later registration, then the list once the deck is hidden. The open
    // modal covers both, leaving root until the picker inside it is bound, and again after its
    // removal.
    expect(acted).toEqual(['deck', 'list', 'root', 'picker', 'root']);
  });

  it('leaves the Escape that ends a composition to the input method', () => {
    // Creates the service, and with it the capturing window listener that stops the composing
    // Escape before it reaches the document.
    bind('root', { key: 'esc', allowInInputs: true });
    const heard = vi.fn();
    document.addEventListener('keydown', heard);
    onTestFinished(() => document.removeEventListener('keydown', heard));
    const escape = { key: 'Escape', bubbles: true };
    find('input').dispatchEvent(new KeyboardEvent('keydown', { ...escape, isComposing: true }));
    expect(heard).not.toHaveBeenCalled();
    find('input').dispatchEvent(new KeyboardEvent('keydown', escape));
    expect(heard).toHaveBeenCalledOnce();
  });

  it('leaves typing to fields and Enter to buttons', () => {
    bind('list', { key: ['enter', 'a'], preventDefault: true });
    bind('root', { key: 'f1', allowInInputs: true });
    expect(press('a', find('input'))).toBe(true);
    expect(press('Enter', find('button'))).toBe(true);
    press('F1', find('input'));
    expect(press('Enter')).toBe(false);
    expect(acted).toEqual(['root', 'list']);
  });
});
