/*
 * Runs whole tours through the injected services and checks what they leave in the page: boxes,
 * backdrop, focus, hook calls and events. Layout is mocked, so positions follow from the
 * `data-box` values of the targets. The clock is fake, so a test moves a tour on by calling `pass`
 * after `start` or `press`. Step events land in the `shown` array as they come, so one assertion
 * can compare the whole course of a tour.
 */
import { TestBed } from '@angular/core/testing';
import { Timer } from '#util';
import type { TourOptions } from './tour-options';
import { TourService } from './tour-service';
import type { TourStepConfig } from './tour-step';

const WAIT = 100;
const find = (selector: string) => document.querySelector<HTMLElement>(selector);
const textOf = (selector: string) => find(selector)?.textContent.trim();
const counter = () => textOf('.tour-step__counter');
const press = (key: string) =>
  document.activeElement?.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true }));

/**
 * The async variant also lets promises settle between timers. A tour awaits its hooks and waits in
 * turn, so its next timer may exist only after a promise has settled. `pass(0)` settles promises
 * without moving the clock.
 */
async function pass(ms = WAIT): Promise<void> {
  await vi.advanceTimersByTimeAsync(ms);
}

/** A page of 1000 × 800. A target's box is its `data-box`; a step box is 150 × 100 until sized. */
function layOut(): void {
  vi.spyOn(Element.prototype, 'clientWidth', 'get').mockReturnValue(1000);
  vi.spyOn(Element.prototype, 'clientHeight', 'get').mockReturnValue(800);
  // A plain function, since an arrow function has no `this` of its own and the mock must know
  // which element is measured. Without `data-box` the rectangle is 0 × 0, so the target counts as
  // having no size.
  vi.spyOn(Element.prototype, 'getBoundingClientRect').mockImplementation(function (this: Element) {
    const { dataset, style } = this as HTMLElement;
    if (!this.matches('.tour-step__container')) {
      return new DOMRect(...(dataset['box']?.split(' ').map(Number) ?? []));
    }
    return new DOMRect(0, 0, parseFloat(style.width) || 150, parseFloat(style.minHeight) || 100);
  });
  vi.spyOn(window, 'scrollTo').mockReturnValue();
  vi.spyOn(window, 'scrollBy').mockReturnValue();
}

function addTarget(id: string, box?: string): HTMLElement {
  const target = Object.assign(document.createElement('button'), { id, className: 'target' });
  if (box) target.dataset['box'] = box;
  return document.body.appendChild(target);
}

function step(name: string, fields: Partial<TourStepConfig> = {}): TourStepConfig {
  return { name, selector: `#${name}`, title: `Title ${name}`, text: 'Text', ...fields };
}

function start(steps: TourStepConfig[], options: Partial<TourOptions> = {}) {
  const [tours, finished, shown] = [TestBed.inject(TourService), vi.fn(), [] as string[]];
  tours
    .startTour({ steps, waitingTime: WAIT, finished, ...options })
    .subscribe(({ number, actionType }) => shown.push(`${actionType} ${number}`));
  return { tours, finished, shown };
}

describe('TourService', () => {
  beforeEach(() => {
    vi.useFakeTimers();
    layOut();
    addTarget('a', '900 100 40 40');
    addTarget('b', '100 -10 40 40');
  });
  afterEach(() => {
    // Goes first: it destroys the services, which stops a tour that is still running while the
    // fake timers and the mocked layout are in place.
    TestBed.resetTestingModule();
    document.querySelectorAll('.target').forEach((target) => target.remove());
    vi.restoreAllMocks();
    vi.useRealTimers();
  });

  it('sizes the box, keeps it off the edge, and cuts the target out of the backdrop', async () => {
    start([step('a'), step('b')], { themeBackdropColor: '#000000', themeBackdropOpacity: 0.3 });
    await pass();
    const { width, minHeight } = find('.tour-step__container')!.style;
    expect([width, parseFloat(minHeight).toFixed(2)]).toEqual(['200px', '165.02']);
    // The target spans 900 to 940, so a box of 200 centred on 920 would end at 1020. At 790 it
    // ends at 990, inside the page. Its top lies 15 below the target's bottom edge of 140.
    expect(find('#tour-step-a')?.style).toMatchObject({ left: '790px', top: '155px' });
    expect(find('tour-arrow')?.style.left).toBe('120px');
    expect(find('.tour-backdrop-left')?.style).toMatchObject({
      width: '900px',
      backgroundColor: 'rgba(0, 0, 0, 0.3)',
    });

    // No event announces this move; the tour's regular look at the target finds it. The target's
    // bottom edge is now 340, which puts the box at 355.
    find('#a')!.dataset['box'] = '900 300 40 40';
    await pass(2 * WAIT);
    expect(find('#tour-step-a')?.style.top).toBe('355px');
    expect(find('.tour-backdrop-top')?.style.height).toBe('300px');

    press('ArrowRight');
    await pass();
    // Target b begins at -10, so there is nothing above it to cover, and 30 of its 40 pixels are
    // on the page.
    expect(find('.tour-backdrop-top')?.style.height).toBe('0px');
    expect(find('.tour-backdrop-middle-container')?.style.height).toBe('30px');
  });

  it('walks both ways, holds the focus and gives it back', async () => {
    find('#b')?.focus();
    const { tours, finished, shown } = start([step('a'), step('b')]);
    await pass();
    expect(find('[role=dialog]')?.getAttribute('aria-label')).toBe('Title a');
    find('#a')?.focus();
    expect(document.activeElement?.textContent.trim()).toBe('next');
    // A second start during a tour returns the running one. Its own steps are ignored, and the
    // event already reported is replayed to it.
    expect(start([step('b')]).shown).toEqual(['NEXT 1']);

    // The first press does nothing on the first step, nor does the last one on the last step, so
    // five presses add three events.
    for (const key of ['ArrowLeft', 'ArrowRight', 'ArrowLeft', 'ArrowRight', 'ArrowRight']) {
      press(key);
      await pass();
    }
    expect(shown).toEqual(['NEXT 1', 'NEXT 2', 'PREV 1', 'NEXT 2']);
    expect(counter()).toBe('2/2');

    find('.tour-step__done-button button')?.click();
    // Focus is given back only after the promise around `finished` has settled.
    await pass(0);
    expect(finished).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ name: 'b' }));
    expect(tours.isTourInProgress()).toBe(false);
    expect(document.activeElement?.id).toBe('b');
  });

  it('runs the hooks in order, goes on after a failed one, and leaves none for the next tour', async () => {
    const raise = vi.spyOn(Timer, 'raise').mockReturnValue();
    const calls: string[] = [];
    const hook = (name: string) => () => calls.push(name);
    const hooks = (name: string) => ({
      beforeShow: hook(`before ${name}`),
      afterShow: hook(`after ${name}`),
      beforeHide: hook(`hide ${name}`),
    });
    start([step('a', hooks('a')), step('b', { ...hooks('b'), route: ['b'] })], {
      beforeNext: hook('next'),
      navigate: () => Promise.reject(new Error('No way')),
    });
    await pass();
    press('ArrowRight');
    await pass();
    press('Escape');
    await pass();
    start([step('a')]);
    await pass();
    // `beforeNext` runs for the first step too. Closing runs no `beforeHide`, hence no `hide b`,
    // and the second tour adds nothing.
    expect(calls.join()).toBe('next,before a,after a,next,hide a,before b,after b');
    expect(raise).toHaveBeenCalledOnce();
  });

  it('skips targets that are missing or have no size, and waits for late ones', async () => {
    addTarget('closed');
    const opened = addTarget('opened');
    const open = () => (opened.dataset['box'] = '0 0 40 40');
    const steps = ['missing', 'closed'].map((name) => step(name));
    const { shown, finished } = start(
      [...steps, step('opened', { beforeShow: open }), step('late'), step('never')],
      { targetTimeout: 300 },
    );
    // Each of the first two steps takes 100 ms of waiting and 300 ms of looking, and the third is
    // shown after another 100: 900 in all. Events keep the place in the list, so the first one
    // says 3.
    await pass(9 * WAIT);
    press('ArrowRight');
    await pass(2 * WAIT);
    addTarget('late', '0 0 40 40');
    await pass();
    press('ArrowRight');
    await pass(5 * WAIT);
    expect(shown).toEqual(['NEXT 3', 'NEXT 4']);
    expect(finished).toHaveBeenCalledOnce();
  });

  it.each(['waitingTime', 'navigate', 'beforeNext', 'beforeHide', 'beforeShow', 'targetTimeout'])(
    'ends for good when it is closed during %s',
    async (during) => {
      let isSlow = false;
      // Step a is shown without delay; only the move to b is slow, and only in the hook that
      // `during` names.
      const hook = (name: string) => () => isSlow && name === during && Timer.fn(() => 0, 500);
      const afterShow = vi.fn();
      const second = step('b', { route: ['b'], beforeShow: hook('beforeShow'), afterShow });
      const { finished, shown, tours } = start(
        [step('a', { beforeHide: hook('beforeHide') }), second],
        { navigate: hook('navigate'), beforeNext: hook('beforeNext'), targetTimeout: 500 },
      );
      await pass();
      isSlow = true;
      if (during === 'targetTimeout') find('#b')?.remove();
      press('ArrowRight');
      // Stops midway: 50 ms is half the waiting time, and 200 ms falls within the slow hook or the
      // search for the target.
      await pass(during === 'waitingTime' ? WAIT / 2 : 2 * WAIT);
      // Whichever call ends the tour, `finished` may run only once. The 2000 ms then outlast
      // whatever was pending, so a step that still went on would show up below.
      find('.tour-backdrop-top')?.click();
      tours.closeTour();
      await pass(2000);

      expect(shown).toEqual(['NEXT 1']);
      expect(afterShow).not.toHaveBeenCalled();
      expect(finished).toHaveBeenCalledOnce();
      expect(find('tour-step, .tour-backdrop-container')).toBeNull();
      expect(vi.getTimerCount()).toBe(0);
    },
  );
});
