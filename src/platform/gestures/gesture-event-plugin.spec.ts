/*
 * Checks the gestures through a real template whose listeners note their names in `seen`. Presses
 * are played with pointer events, taps with clicks and swipes with touch events. The clock is
 * faked, so a touch lasts exactly as long as the test says.
 */
import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideGestures } from './gesture-event-plugin';

@Component({
  template: `
    <main (swipeleft)="seen.push('left')" (swiperight)="seen.push('right')">
      <p (tap)="seen.push('tap')" (press)="seen.push('press')"><b>card</b></p>
      <i (tap)="seen.push('tap')">plain</i>
    </main>
  `,
})
class Host {
  seen: string[] = [];
}

describe('gestures', () => {
  let host: Host;
  let root: Element;

  beforeEach(() => {
    TestBed.configureTestingModule({ providers: [provideGestures()] });
    const fixture = TestBed.createComponent(Host);
    fixture.detectChanges();
    host = fixture.componentInstance;
    root = fixture.nativeElement;
    vi.useFakeTimers();
  });
  afterEach(() => vi.useRealTimers());

  // Sends a plain event with the given fields copied onto it. Where a test gives no `pointerId`,
  // its events share the key undefined and count as one finger.
  const send = (selector: string, type: string, fields: object = {}) =>
    root
      .querySelector(selector)
      ?.dispatchEvent(Object.assign(new Event(type, { bubbles: true }), fields));

  // The limits are 500 ms and 12 pixels: a wander of 10 still presses, while 13 stops the timer
  // and leaves the click as a tap. Nothing around `i` listens for a press, so even 900 ms there
  // ends in a tap.
  it.each([
    ['a short touch', 'b', 100, 0, ['tap']],
    ['a long one, without its click', 'b', 500, 10, ['press']],
    ['a long one that wandered', 'b', 500, 13, ['tap']],
    ['a long one where no press is wanted', 'i', 900, 0, ['tap']],
  ])('reads %s', (_, selector, time, wander, seen) => {
    send(selector, 'pointerdown', { button: 0, clientX: 0, clientY: 0 });
    send(selector, 'pointermove', { clientX: wander, clientY: 0 });
    vi.advanceTimersByTime(time);
    send(selector, 'pointerup');
    send(selector, 'click');
    expect(host.seen).toEqual(seen);
  });

  // The first finger presses at 500 ms, then wanders and lifts. The second came down at 300, so
  // its press is due at 800 and must survive what the first one did.
  it('reads each of two fingers by itself', () => {
    const [first, second] = [{ pointerId: 1 }, { pointerId: 2 }];
    send('b', 'pointerdown', { ...first, button: 0, clientX: 0, clientY: 0 });
    vi.advanceTimersByTime(300);
    send('b', 'pointerdown', { ...second, button: 0, clientX: 90, clientY: 0 });
    vi.advanceTimersByTime(200);
    expect(host.seen).toEqual(['press']);
    send('b', 'pointermove', { ...first, clientX: 40, clientY: 0 });
    send('b', 'pointerup', first);
    vi.advanceTimersByTime(300);
    expect(host.seen).toEqual(['press', 'press']);
  });

  // A cancelled pointer brings no click. The press is forgotten after the 300 ms of
  // `TAP_INTERVAL`, so the next click counts as a tap again.
  it('lets a later click through when the press brought none', () => {
    send('b', 'pointerdown', { button: 0, clientX: 0, clientY: 0 });
    vi.advanceTimersByTime(500);
    send('b', 'pointercancel');
    vi.advanceTimersByTime(300);
    send('b', 'click');
    expect(host.seen).toEqual(['press', 'tap']);
  });

  // A stroke of 30 is under the `SWIPE_DISTANCE` of 60, and one that goes 150 down on 200 across
  // is too slanted to count.
  it.each([
    [-200, 10, ['left']],
    [200, 10, ['right']],
    [200, 150, []],
    [30, 0, []],
  ])('reads a stroke of %i across and %i down', (clientX, clientY, seen) => {
    send('b', 'touchstart', { touches: [{ clientX: 0, clientY: 0 }] });
    send('b', 'touchend', { changedTouches: [{ clientX, clientY }] });
    expect(host.seen).toEqual(seen);
  });
});
