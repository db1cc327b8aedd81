/*
 * Drives the list through a host page with 60-pixel rows and a container 600 high, and compares
 * the rendered text with the indices the list reports. Ten rows fill the viewport and up to one
 * more viewport is kept live on each side, so scroll offsets 900, 1200 and 3000 give first indices
 * 5, 10 and 40. The tests set scrollTop and dispatch the event themselves, and fake timers control
 * the throttle and the placeholders.
 */
import { Component, ErrorHandler, signal, viewChild } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import * as fc from 'fast-check';
import { VirtualScrollComponent } from './virtual-scroll-component';
import { VirtualScrollModule } from './virtual-scroll-module';

interface Row {
  id?: string;
  text: string;
}

const numbered = (length: number): Row[] =>
  Array.from({ length }, (_, index) => ({ id: `r${index}`, text: `r${index}` }));

@Component({
  imports: [VirtualScrollModule],
  template: `
    <qv-virtual-list
      [items]="items()"
      [itemHeight]="60"
      [trackBy]="trackBy()"
      [scrollContainer]="container"
      [viewCache]="viewCache()"
      [asyncRendering]="async()"
      [scrollResetOnClear]="resets()"
    >
      <p *qvVirtualItem="let row of items(); index as index; last as last">
        {{ index }}:{{ row.text }}{{ last ? '.' : '' }}
      </p>
    </qv-virtual-list>
  `,
})
class Page {
  readonly items = signal(numbered(100));
  readonly trackBy = signal((_: number, row: Row): unknown => row.id);
  readonly viewCache = signal<boolean | number>(false);
  readonly async = signal(false);
  readonly resets = signal(false);
  readonly list = viewChild.required(VirtualScrollComponent);
  /**
   * The list takes a container without height and width for a hidden one and renders nothing, so a
   * height is fixed here. It is writable for the test that hides the page.
   */
  readonly container = Object.defineProperty(document.createElement('div'), 'clientHeight', {
    value: 600,
    writable: true,
  });
}

function setUp() {
  const fixture = TestBed.createComponent(Page);
  const page = fixture.componentInstance;
  const { container } = page;
  const element: HTMLElement = fixture.nativeElement;
  // The list begins at the top of the container's content.
  container.getBoundingClientRect = () => ({ top: container.scrollTop }) as DOMRect;
  TestBed.tick();

  const rows = () => Array.from(element.querySelectorAll('p'));
  return {
    page,
    element,
    rows,
    texts: () => rows().map((row) => row.textContent.trim()),
    show(items: Row[]) {
      page.items.set(items);
      TestBed.tick();
    },
    scrollTo(top: number) {
      container.scrollTop = top;
      container.dispatchEvent(new Event('scroll'));
    },
  };
}

describe('VirtualScrollComponent', () => {
  beforeEach(() => vi.useFakeTimers());
  afterEach(() => vi.useRealTimers());

  it('gives rows without a key a view each', () => {
    const { show, texts } = setUp();
    // Both rows without an id have the key undefined; the second gets a substitute key, or the two
    // would share one view.
    show([{ text: '' }, { id: 'a', text: 'A' }, { text: '' }, { id: 'b', text: 'B' }]);
    expect(texts()).toEqual(['0:', '1:A', '2:', '3:B.']);
  });

  it('shows its slice exactly, whatever is scrolled, changed, repeated or cached', async () => {
    const { page, show, scrollTo, texts } = setUp();
    // Nine possible ids for up to 60 rows make repeated and missing keys common.
    const row = fc.record({
      id: fc.constantFrom(undefined, ...'abcdefgh'),
      text: fc.constantFrom(...'xyz'),
    });
    const step = fc.oneof(fc.array(row, { maxLength: 60, size: 'max' }), fc.nat(3000));
    await fc.assert(
      fc.property(
        fc.constantFrom<boolean | number>(false, true, 5),
        fc.array(step),
        (cache, steps) => {
          page.viewCache.set(cache);
          for (const next of steps) {
            if (typeof next === 'number') scrollTo(next);
            else show(next);
            // Longer than the 50 ms throttle, so a scroll that was held back has been taken up.
            vi.advanceTimersByTime(100);
            const all = page
              .items()
              .map(({ text }, at, { length }) => `${at}:${text}${at === length - 1 ? '.' : ''}`);
            // An empty list reports -1 for both indices, which gives the slice from 0 to 0.
            expect(texts()).toEqual(
              all.slice(Math.max(0, page.list().minIndex()), page.list().maxIndex() + 1),
            );
          }
        },
      ),
      { numRuns: 25 },
    );
  });

  it('keeps the views of items that move, and builds all anew for another track function', () => {
    const { page, show, rows, texts } = setUp();
    show(numbered(3));
    const before = rows();
    show(numbered(3).reverse());
    expect(texts()).toEqual(['0:r2', '1:r1', '2:r0.']);
    expect(rows().map((row) => before.indexOf(row))).toEqual([2, 1, 0]);

    page.trackBy.set((_, row) => row.text);
    TestBed.tick();
    expect(rows().map((row) => before.indexOf(row))).toEqual([-1, -1, -1]);
  });

  it('throttles scrolling unless the viewport outruns the live rows', () => {
    const { page, scrollTo } = setUp();
    scrollTo(900);
    scrollTo(1200);
    // Offset 1200 is held back, because the live rows 5 to 35 from the jump to 900 still fill the
    // viewport, which now begins at row 20.
    expect(page.list().minIndex()).toBe(5);
    vi.advanceTimersByTime(50);
    expect(page.list().minIndex()).toBe(10);
    scrollTo(3000);
    // At 3000 the viewport begins at row 50, past the live rows 10 to 40, so the throttle is
    // bypassed.
    expect(page.list().minIndex()).toBe(40);
  });

  it('brings a cached view back with its new index, and keeps the cache within its limit', () => {
    const { page, show, scrollTo, rows } = setUp();
    page.viewCache.set(true);
    TestBed.tick();
    const first = rows()[0];
    scrollTo(3000);
    // While the view of r0 is cached, the new row in front moves its item from index 0 to 1.
    show([{ id: 'new', text: 'new' }, ...page.items()]);
    scrollTo(0);
    expect(rows()[1]).toBe(first);
    expect(first?.textContent).toContain('1:r0');

    page.viewCache.set(5);
    TestBed.tick();
    // All 21 rows at the top leave the window at once, far more than the limit of 5.
    scrollTo(5400);
    expect(page.list().cachedViews.size).toBe(5);
    page.viewCache.set(false);
    TestBed.tick();
    expect(page.list().cachedViews.size).toBe(0);
  });

  it('shows placeholders first, and takes up a change that came meanwhile', () => {
    const { page, element, scrollTo, texts } = setUp();
    page.async.set(true);
    TestBed.tick();
    scrollTo(3000);
    // Rows 40 to 70: eleven that can touch the viewport and ten on each side.
    expect(element.querySelectorAll('.virtual-placeholder')).toHaveLength(31);
    vi.advanceTimersByTime(100);
    expect(texts()[0]).toBe('40:r40');

    scrollTo(0);
    // The list changes while placeholders stand, so the first tick leaves it alone and the tick
    // after the timer takes it up.
    page.items.set([{ id: 'r0', text: 'changed' }]);
    TestBed.tick();
    vi.advanceTimersByTime(1);
    TestBed.tick();
    expect(texts()).toEqual(['0:changed.']);
  });

  it('comes back by itself after a refresh, with what was added in place', async () => {
    const { page, show, scrollTo, texts } = setUp();
    show(numbered(1));
    // Pushing into the same array does not notify the signal; refresh makes the list read it
    // again.
    page.items().push({ id: 'x', text: 'x' });
    await page.list().refresh();
    TestBed.tick();
    expect(texts()).toEqual(['0:r0', '1:x.']);

    page.resets.set(true);
    show(numbered(100));
    scrollTo(3000);
    await page.list().refresh();
    TestBed.tick();
    expect(texts()[0]).toBe('0:r0');
  });

  it('leaves a hidden page as it is', async () => {
    const { page, texts } = setUp();
    Object.assign(page.container, { clientHeight: 0 });
    await page.list().update();
    TestBed.tick();
    expect(texts()).toHaveLength(21);
  });

  it('fails without an item template', () => {
    const handleError = vi.fn();
    TestBed.overrideProvider(ErrorHandler, { useValue: { handleError } });
    // Created without content, so the lookup of the item template throws in an effect and ends in
    // the ErrorHandler.
    TestBed.createComponent(VirtualScrollComponent);
    TestBed.tick();
    expect(handleError).toHaveBeenCalledWith(new Error('qvVirtualItem directive is not defined.'));
  });
});
