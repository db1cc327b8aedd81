/*
 * Renders one host component that carries the directives under test, then drives it with synthetic
 * events, signals and fake timers. Outputs report to the single mock `heard`, under a name that
 * tells which element spoke. Bindings that would disturb other tests start switched off or
 * neutral, and a test turns on what it needs.
 */
import { Component, signal } from '@angular/core';
import { Subject } from 'rxjs';
import { render } from '../testing';
import {
  ActivatedDirective,
  AutofocusDirective,
  BackgroundImageDirective,
  ClickOutsideDirective,
  cssUrl,
  DebouncedClickDirective,
  NgSubscribeDirective,
  NgVarDirective,
  StopEdgeSwipeDirective,
} from '.';

/**
 * `*ngSubscribe` takes its variables from the keys of the record, while `let twice` without a key
 * reads `$implicit` of `ngVar`.
 */
@Component({
  imports: [
    ActivatedDirective,
    AutofocusDirective,
    BackgroundImageDirective,
    ClickOutsideDirective,
    DebouncedClickDirective,
    NgSubscribeDirective,
    NgVarDirective,
    StopEdgeSwipeDirective,
  ],
  template: `
    <i (activated)="heard('activated')" stopEdgeSwipe></i>
    <u (activated)="heard('other')" [background-image]="picture()"></u>
    <b [debounced]="debounced()" (debouncedClick)="heard('click')"></b>
    <nav [clickOutsideEnabled]="watching()" (clickOutside)="heard('outside')"><s></s></nav>
    <label autofocus><input /></label>
    <p *ngSubscribe="{ a: first, b: second }; let a = a; let b = b">{{ a ?? '-' }}{{ b ?? '-' }}</p>
    <q *ngVar="debounced() * 2; let twice">{{ twice }}</q>
  `,
})
class Host {
  readonly heard = vi.fn();
  readonly picture = signal('a.png');
  readonly debounced = signal(500);
  /**
   * Off at first, since any click outside `nav` would otherwise add an 'outside' call to the
   * counts of the other tests.
   */
  readonly watching = signal(false);
  readonly first = new Subject<number>();
  readonly second = new Subject<number>();
}

/**
 * Sends a bubbling, cancelable event with a chosen time and position, and returns it so that a
 * test can read `defaultPrevented`.
 */
function fire(target: Element, type: string, timeStamp = 0, x = 0): Event {
  const event = new Event(type, { bubbles: true, cancelable: true });
  // `timeStamp` has only a getter on the prototype, so a plain assignment can't set it; an own
  // property hides it.
  Object.defineProperty(event, 'timeStamp', { value: timeStamp });
  // A plain Event has no coordinates. `pageX` is what `stopEdgeSwipe` reads, and the touch list
  // serves handlers that look at `changedTouches`.
  Object.assign(event, { pageX: x, changedTouches: [{ identifier: 1, clientX: x, clientY: 0 }] });
  target.dispatchEvent(event);
  return event;
}

describe('shared directives', () => {
  beforeEach(() => void vi.useFakeTimers());
  afterEach(() => {
    vi.useRealTimers();
    vi.restoreAllMocks();
  });

  // The columns are the duration of the touch in ms, its travel in pixels and the number of
  // reports expected. The tap ends at 100 ms, 20 pixels away, and its click at 110 ms must not
  // count a second time.
  it.each([
    ['a tap', 100, 20, 1],
    ['a long press', 400, 0, 0],
  ])('activated: %s and the click that follows it', (_name, ms, travel, count) => {
    const { host, find } = render(Host);
    fire(find('i'), 'touchstart', 0, 50);
    expect(find('i').classList).toContain('activated');
    fire(find('i'), 'touchend', ms, 50 + travel);
    fire(find('i'), 'click', ms + 10);
    expect(host.heard).toHaveBeenCalledTimes(count);
    expect(find('i').classList).not.toContain('activated');
  });

  // The touch travels 150 pixels, from 50 to 200, and stays silent; the click on `u` comes with no
  // touch of its own there.
  it('activated: ignores a touch that wanders and takes a mouse click, through one listener', () => {
    const listen = vi.spyOn(document, 'addEventListener');
    const { host, find } = render(Host);
    fire(find('i'), 'touchstart', 0, 50);
    fire(find('i'), 'touchend', 50, 200);
    fire(find('u'), 'click', 900);
    expect(host.heard.mock.calls).toEqual([['other']]);
    // Two elements carry the directive, yet the document gets one `touchend` listener.
    expect(listen.mock.calls.filter(([type]) => type === 'touchend')).toHaveLength(1);
  });

  // With 500 the click at 0 ms passes and the one at 300 falls into the deaf time. With -500 the
  // second click restarts the wait, so the report comes at 300 + 500 = 800 ms, and at 799 there is
  // none yet.
  it.each([
    [500, 1],
    [-500, 0],
  ])('debouncedClick %i lets one of two clicks through', (ms, atOnce) => {
    const { host, find } = render(Host);
    host.debounced.set(ms);
    find('b').click();
    vi.advanceTimersByTime(300);
    find('b').click();
    vi.advanceTimersByTime(499);
    expect(host.heard).toHaveBeenCalledTimes(atOnce);
    vi.advanceTimersByTime(1);
    expect(host.heard).toHaveBeenCalledOnce();
  });

  it('clickOutside spares its element and action sheets', () => {
    const { host, root, find } = render(Host);
    host.watching.set(true);
    fire(find('s'), 'click');
    // The sheet stands outside `nav`, but `clickOverlayEnabled` is off by default, so a click in
    // it isn't reported.
    fire(root.appendChild(document.createElement('ion-action-sheet')), 'click');
    expect(host.heard).not.toHaveBeenCalled();
    // A reported click is also held back from others, because `clickOutsideBubble` is off.
    expect(fire(find('q'), 'click').defaultPrevented).toBe(true);
    expect(host.heard).toHaveBeenCalledExactlyOnceWith('outside');
  });

  it('stopEdgeSwipe prevents only touches at the edges', () => {
    const { find } = render(Host);
    // With the default threshold of 10, x = 5 and x = innerWidth - 5 lie in the edge zones and 50
    // lies between them.
    const prevented = [5, 50, innerWidth - 5].map(
      (x) => fire(find('i'), 'touchstart', 0, x).defaultPrevented,
    );
    expect(prevented).toEqual([true, false, true]);
  });

  // The bare attribute gives an empty string, which means the default wait: 400 + 100 = 500 ms.
  it('autofocus waits for the page to settle', () => {
    const { find } = render(Host);
    vi.advanceTimersByTime(499);
    expect(document.activeElement).not.toBe(find('input'));
    vi.advanceTimersByTime(1);
    expect(document.activeElement).toBe(find('input'));
  });

  it('autofocus leaves a field alone that the user has already been in', () => {
    const { find } = render(Host);
    // The `focusin` bubbles up to the label and cancels its timer, so leaving the field doesn't
    // bring the focus back later.
    find('input').focus();
    find('input').blur();
    vi.advanceTimersByTime(500);
    expect(document.activeElement).not.toBe(find('input'));
  });

  it('autofocus leaves the focus in a dialog that covers its page', () => {
    const modal = document.body.appendChild(document.createElement('ion-modal'));
    onTestFinished(() => modal.remove());
    const field = modal.appendChild(document.createElement('input'));
    render(Host);
    // The focus is in the overlay before the timer ends, and the label isn't inside that overlay,
    // so the directive gives way.
    field.focus();
    vi.advanceTimersByTime(500);
    expect(document.activeElement).toBe(field);
  });

  it('background-image quotes its URL and goes with it', () => {
    const { host, find } = render(Host);
    expect(find('u').style.backgroundImage).toBe('url("a.png")');
    // An empty string counts as no image and removes what was painted before.
    host.picture.set('');
    expect(find('u').style.backgroundImage).toBe('');
    // The quote becomes `\22 ` and the backslash `\5c `; the space ends each escape, so a
    // following hex digit can't join it.
    expect(cssUrl('x"), url(evil\\')).toBe('url("x\\22 ), url(evil\\5c ")');
  });

  it('ngSubscribe and ngVar hand their latest values to the template', () => {
    const { host, texts, fixture } = render(Host);
    expect(texts('p, q')).toEqual(['--', '1000']);
    // `first` has sent nothing and still shows as '-', while `second` shows its 7; ngVar
    // recomputes 2 * 2.
    host.second.next(7);
    host.debounced.set(2);
    expect(texts('p, q')).toEqual(['-7', '4']);
    fixture.destroy();
    expect(host.second.observed).toBe(false);
  });
});
