/*
 * Tests the search bar inside a small host page that binds its inputs and collects what it reports
 * and submits. Each test calls `setUp` with the platform tags it needs, then drives the real field
 * with typing, keys and events. Fake timers stand in for the typing pause, the delayed loss of
 * focus and the rise of the on-screen keyboard, so they must be on before the host is rendered.
 */
import { Component, signal, viewChild } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import type { Platforms } from '@ionic/core/components';
import { Subject } from 'rxjs';
import { PlatformService } from '#core';
import { provideTestCore, provideTestPlatform } from '#core/testing';
import { pressKey, render, typeInto } from '../testing';
import { KeyboardHandOff } from './keyboard-hand-off';
import { SearchBarComponent } from './search-bar-component';

@Component({
  imports: [SearchBarComponent],
  template: `<qv-search-bar
    [value]="value()"
    [autosubmit]="autosubmit()"
    (valueChanged)="values.push($event)"
    (submitted)="submits.push($event)"
  />`,
})
class Host {
  readonly bar = viewChild.required(SearchBarComponent);
  /**
   * Null equals the bar's own state before its first report, so the first binding writes and
   * reports nothing.
   */
  readonly value = signal<string | null>(null);
  readonly autosubmit = signal(true);
  readonly values: string[] = [];
  readonly submits: string[] = [];
}

function setUp(...tags: Platforms[]) {
  TestBed.configureTestingModule({ providers: [provideTestCore(), provideTestPlatform(...tags)] });
  // With the iOS tags the bar's constructor calls this, which would import and show the floating
  // button. The spy has to be in place before `render`.
  vi.spyOn(TestBed.inject(KeyboardHandOff), 'showButton').mockReturnValue();
  const view = render(Host);
  return { ...view, bar: view.host.bar(), field: view.find<HTMLInputElement>('input') };
}

describe('SearchBarComponent', () => {
  beforeEach(() => void vi.useFakeTimers());
  afterEach(() => {
    vi.useRealTimers();
    vi.restoreAllMocks();
  });
  afterEach(() => document.querySelector('.qv-search-bar--virtual')?.remove());

  it.each([
    ['mobile', 500],
    ['desktop', 300],
  ] as const)('reports once after a pause: %s', (tag, ms) => {
    const { host, field } = setUp(tag);
    // The text is back to empty when the pause ends, which matches what was last reported, so this
    // round adds nothing to `values`.
    for (const text of ['x', '']) typeInto(field, text);
    vi.advanceTimersByTime(ms);
    for (const text of ['bo', 'bolt']) typeInto(field, text);
    vi.advanceTimersByTime(ms - 1);
    expect(host.values).toEqual([]);
    vi.advanceTimersByTime(1);
    expect(host.values).toEqual(['bolt']);
  });

  it('without autosubmit reports only a committed text', () => {
    const { host, field, draw } = setUp();
    host.autosubmit.set(false);
    draw();
    typeInto(field, 'bolt');
    // Longer than either default pause, so it is the setting and not the timer that holds the
    // report back.
    vi.advanceTimersByTime(1000);
    expect(host.values).toEqual([]);
    field.dispatchEvent(new Event('change'));
    expect(host.values).toEqual(['bolt']);
  });

  it('reports a bound value, but keeps newer typing when its own report is bound back', () => {
    const { host, field, draw } = setUp();
    host.value.set('opt');
    draw();
    typeInto(field, 'bo');
    vi.advanceTimersByTime(500);
    typeInto(field, 'bolt');
    // The bar last reported `bo`, so binding `bo` is taken as an echo and isn't written over the
    // newer `bolt`.
    host.value.set('bo');
    draw();
    expect([field.value, host.values]).toEqual(['bolt', ['opt', 'bo']]);
  });

  it('empties by its start button and keeps a focus that it lost a moment ago', () => {
    const { host, field, find, bar } = setUp();
    field.focus();
    typeInto(field, 'bolt');
    pressKey(field, 'Enter');
    vi.advanceTimersByTime(200);
    // After Enter the bar is blurred and yet still counts as focused; the start button relies on
    // this overlap to give the focus back.
    expect([host.submits, bar.isBlurred(), bar.isFocused()]).toEqual([['bolt'], true, true]);
    find('.start').click();
    // Clearing cancels the typing pause still running from `bolt`, so no further report follows
    // the empty one.
    vi.advanceTimersByTime(1000);
    expect([field.value, host.values, bar.isBlurred()]).toEqual(['', ['bolt', ''], false]);
  });

  it('takes one Escape, and leaves the next to the page even at once', () => {
    const { field } = setUp();
    field.focus();
    expect(pressKey(field, 'Escape').defaultPrevented).toBe(true);
    // The first Escape has already given up the keys, though the field may hold the focus a little
    // longer.
    expect(pressKey(field, 'Escape').defaultPrevented).toBe(false);
    vi.advanceTimersByTime(160);
    expect(document.activeElement).not.toBe(field);
    expect(pressKey(document.body, 'Escape').defaultPrevented).toBe(false);
  });

  it.each(['mousedown', 'input'])('stays in a field that gets a %s right after Enter', (type) => {
    const { field } = setUp();
    field.focus();
    pressKey(field, 'Enter');
    field.dispatchEvent(new Event(type));
    // The same wait after which the Escape test finds the focus gone; here the event has called
    // off the leaving.
    vi.advanceTimersByTime(160);
    expect(document.activeElement).toBe(field);
  });

  it('closes the dialog around it by Escape only while it is empty', () => {
    const { field } = setUp();
    const closing = vi.fn();
    document.addEventListener('keydown', closing);
    field.focus();
    field.value = 'bolt';
    field.dispatchEvent(new Event('input'));
    pressKey(field, 'Escape');
    expect(closing).not.toHaveBeenCalled();
    // The text is still `bolt`, but the bar gave up the keys on the first Escape, so `onEscape`
    // lets this one through to the document.
    pressKey(field, 'Escape');
    expect(closing).toHaveBeenCalledOnce();
    document.removeEventListener('keydown', closing);
  });

  it('hears no keys on a page that was left, nor a stray Escape or Ctrl+Shift+F', () => {
    const { host, root, field } = setUp();
    const find = { code: 'KeyF', ctrlKey: true };
    expect(pressKey(document.body, 'Escape').defaultPrevented).toBe(false);
    expect(pressKey(document.body, 'F', { ...find, shiftKey: true }).defaultPrevented).toBe(false);
    root.classList.add('ion-page-hidden');
    expect(pressKey(document.body, 'f', find).defaultPrevented).toBe(false);
    // `onKey` submits on Enter without asking for the focus, so it is the hidden page that keeps
    // `submits` empty.
    pressKey(document.body, 'Enter');
    expect(host.submits).toEqual([]);
    root.classList.remove('ion-page-hidden');
    pressKey(document.body, 'f', find);
    expect(document.activeElement).toBe(field);
  });

  it.each([false, true])(
    'hands the focus on in an installed iOS app; keyboard closed: %s',
    async (closed) => {
      const { field, bar } = setUp('ios', 'pwa', 'mobile', 'mobileweb');
      const keyboardDidHide$ = new Subject<number>();
      // The hand-off reads this stream when it runs, not when it is created, so replacing it
      // before the focus is early enough.
      Object.assign(TestBed.inject(PlatformService), { keyboardDidHide$ });
      field.focus();
      const standIn = document.activeElement as HTMLInputElement;
      expect([standIn.className, bar.isFocused()]).toEqual(['qv-search-bar--virtual', true]);
      standIn.value = 'bo';
      if (closed) keyboardDidHide$.next(0);
      // Just past the 500 ms that the hand-off waits for the keyboard. The async variant also lets
      // the awaited steps between the timers run.
      await vi.advanceTimersByTimeAsync(510);
      expect([document.activeElement === field, bar.isFocused()]).toEqual([!closed, !closed]);
      expect([field.value, field.style.transform]).toEqual([closed ? '' : 'bo', '']);
    },
  );
});
