/*
 * Checks how breakpoint queries are translated and how the service reports results as the window
 * is resized. The service tests replace matchMedia with a stub that ignores its query and answers
 * from one shared flag, which the resize helper sets before it fires the event.
 */
import { TestBed } from '@angular/core/testing';
import { defaultMediaConfig } from './media-config';
import { MediaQueryParser } from './media-query-parser';
import { MediaService } from './media-service';

describe('MediaQueryParser', () => {
  it.each([
    ['>=hlg and >md', '(min-height: 992px) and (min-width: 769px)'],
    ['<sm , > xl', '(max-width: 575px),(min-width: 1201px)'],
    ['< = md&&portrait', '(max-width: 768px) and (orientation: portrait)'],
    ['>landscape', '(orientation: landscape)'],
    ['md', '(width: 768px)'],
    ['<550px', '(max-width: 549px)'],
    ['<40em', '(max-width: 39.9em)'],
    ['>1.15rem', '(min-width: 1.16rem)'],
    ['print and (hover: none)', 'print and (hover:none)'],
    ['constructor', 'constructor'],
  ])('translates %s', (query, css) => {
    expect(new MediaQueryParser(defaultMediaConfig().breakpoints).parseQuery(query)).toBe(css);
  });
});

describe('MediaService', () => {
  let media: MediaService;
  let narrow: boolean;
  beforeEach(() => void vi.useFakeTimers());
  afterEach(() => {
    vi.useRealTimers();
    vi.restoreAllMocks();
  });
  beforeEach(() => {
    narrow = false;
    vi.spyOn(window, 'matchMedia').mockImplementation(
      () => ({ matches: narrow }) as MediaQueryList,
    );
    media = TestBed.inject(MediaService);
  });

  // With the default throttle of 25 ms, one event notifies at once and again after 25 ms.
  // Advancing by 50 ms also lets the second throttle run out, so the next call starts afresh.
  function resize(toNarrow: boolean): void {
    narrow = toNarrow;
    window.dispatchEvent(new Event('resize'));
    vi.advanceTimersByTime(50);
  }

  it('keeps a stream alive that is subscribed only after a resize', () => {
    const stream = media.whenMedia('<md');
    // Leaves a subject without followers, which the next resize drops. The later subscription
    // needs a new one, which starts with true.
    stream.subscribe().unsubscribe();
    resize(true);
    const seen: boolean[] = [];
    stream.subscribe((matches) => seen.push(matches));
    resize(true);
    resize(false);
    expect(seen).toEqual([true, false]);
  });

  it('notifies twice for a burst, evaluating a shared query once each time', () => {
    // All three spellings clean to the same text and share one subject, so two notifications cost
    // two evaluations.
    for (const query of ['<md', ' <md ', '<md']) media.whenMedia(query).subscribe();
    const notified = vi.fn();
    media.whenResized().subscribe(notified);
    vi.mocked(window.matchMedia).mockClear();
    window.dispatchEvent(new Event('resize'));
    resize(true);
    vi.advanceTimersByTime(500);
    expect(notified).toHaveBeenCalledTimes(2);
    expect(window.matchMedia).toHaveBeenCalledTimes(2);
  });

  it('reflects queries onto components and elements until they deregister', () => {
    const component = { columns: 4 };
    const changed = vi.fn();
    const element = { showElement: vi.fn(), hideElement: vi.fn() };
    const reflection = media.register(component);
    reflection.when({ '<md': { columns: 1 } });
    reflection.onChange('<md', changed);
    media.registerElement(element, '<md');
    expect(component.columns).toBe(4);
    resize(true);
    reflection.deregister();
    media.deregisterElement(element);
    resize(false);
    expect(component.columns).toBe(1);
    expect(changed.mock.calls).toEqual([[false], [true]]);
    // Elements are updated without a check for change, so one resize shows this one twice. The
    // single hide comes from registration, when the query did not match.
    expect(element.showElement).toHaveBeenCalled();
    expect(element.hideElement).toHaveBeenCalledOnce();
  });
});
