/*
 * Runs the directive on a bare host under fake timers, with the platform set to iOS. One case
 * follows the path on which styling fails, the other the scroll lock's answer to touch moves.
 */
import { Component, CUSTOM_ELEMENTS_SCHEMA, ErrorHandler } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideTestCore, provideTestPlatform } from '#core/testing';
import { render } from '../testing';
import { ContentElementDirective } from './content-element-directive';
import { ScrollLock } from './scroll-lock';

@Component({
  imports: [ContentElementDirective],
  schemas: [CUSTOM_ELEMENTS_SCHEMA],
  template: '<ion-content /><p></p><textarea></textarea><div class="scrollable"><b></b></div>',
})
class Host {}

describe('content elements', () => {
  const handleError = vi.fn();
  beforeEach(() => void vi.useFakeTimers());
  afterEach(() => {
    vi.useRealTimers();
    vi.restoreAllMocks();
  });
  beforeEach(() => {
    TestBed.configureTestingModule({
      providers: [
        provideTestCore(),
        provideTestPlatform('ios'),
        { provide: ErrorHandler, useValue: { handleError } },
      ],
    });
  });

  it('shows a page whose scrollbar could not be styled, and reports it', async () => {
    const content = render(Host).find('ion-content');
    // An own property hides the inherited getter, so each look at the shadow root finds null.
    Object.defineProperty(content, 'shadowRoot', { value: null });
    expect(content.style.visibility).toBe('hidden');
    // Ten retries of 15 ms take 150 ms, well within this second.
    await vi.advanceTimersByTimeAsync(1000);
    expect(content.style.visibility).toBe('');
    expect(String(handleError.mock.lastCall)).toMatch(
      /does not have a shadow root: .* > ion-content\.$/,
    );
  });

  it('cancels touch moves on iOS that have nothing to scroll, while a container is locked', () => {
    const { root, find } = render(Host);
    const cancels = (selector: string, touchType = 'direct') => {
      const move = new Event('touchmove', { bubbles: true, cancelable: true });
      // dispatchEvent returns false when a listener has cancelled the event, hence the negation. A
      // plain Event has no touches, so they are added.
      return !find(selector).dispatchEvent(Object.assign(move, { touches: [{ touchType }] }));
    };
    // The callback reads the variable anew, so the lock can be loosened below without registering
    // again.
    let allowsAll = false;
    const release = TestBed.inject(ScrollLock).register(root, () => allowsAll);
    expect([cancels('p'), cancels('p', 'stylus'), cancels('textarea'), cancels('b')]).toEqual([
      true,
      false,
      false,
      false,
    ]);
    allowsAll = true;
    expect(cancels('p')).toBe(false);
    allowsAll = false;
    release();
    expect(cancels('p')).toBe(false);
  });
});
