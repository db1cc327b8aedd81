/*
 * Runs HintsService on test storage and fake timers, with plain objects in place of tooltips. The
 * first tests pass a callback to show() and watch counting, dismissal and failure. The later ones
 * call showTooltip() and then raise the events and states that remove or withhold a hint. Mocks
 * record calls to trigger and removeTooltip, while the stored state tells what was counted.
 */
import { TestBed } from '@angular/core/testing';
import { NEVER } from 'rxjs';
import { provideTestStorage } from '#platform/testing';
import { TourControlService } from '../tour';
import { HintsService } from './hints-service';
import type { TooltipDirective } from './tooltip-directive';
import { TooltipManagerService } from './tooltip-manager-service';

describe('HintsService', () => {
  let hints: HintsService;

  async function show(display: () => unknown = () => undefined) {
    // Not awaited yet: the promise cannot settle until the fake clock has passed the delay.
    const shown = hints.show('filters', display, 500);
    await vi.advanceTimersByTimeAsync(500);
    return shown;
  }

  beforeEach(() => {
    vi.useFakeTimers();
    TestBed.configureTestingModule({ providers: [provideTestStorage()] });
    hints = TestBed.inject(HintsService);
  });

  afterEach(() => {
    vi.useRealTimers();
    vi.restoreAllMocks();
  });

  it('shows a hint three times, and again after a reset', async () => {
    // The fourth call would make the count 4, above the limit of 3, so it is refused before its
    // delay begins.
    expect([await show(), await show(), await show(), await show()]).toEqual([
      true,
      true,
      true,
      false,
    ]);
    expect((await hints.get('filters')).shownTimes).toBe(3);
    await hints.reset('filters');
    expect(await show()).toBe(true);
  });

  it('does not show a hint that is dismissed during its delay, or later', async () => {
    const display = vi.fn();
    const shown = hints.show('filters', display, 500);
    await vi.advanceTimersByTimeAsync(499);
    // At 499 ms the first check has already passed. The dismissal enters the queue ahead of the
    // count, which then reads a disabled state.
    void hints.dismiss('filters');
    await vi.advanceTimersByTimeAsync(1);
    expect([await shown, await show(display)]).toEqual([false, false]);
    expect(display).not.toHaveBeenCalled();
  });

  it('counts a hint that fails to show', async () => {
    const logged = vi.spyOn(console, 'error').mockReturnValue();
    // The parse error is thrown inside display, where show() catches and logs it; the state is
    // saved all the same.
    expect(await show(() => JSON.parse('{'))).toBe(true);
    expect(logged).toHaveBeenCalledWith('Could not show hint', 'filters', expect.any(SyntaxError));
  });

  it('removes a hint when its page is left, or a modal or tour covers it, and withholds it under those', async () => {
    const [host, modal] = [document.createElement('b'), document.createElement('ion-modal')];
    const page = document.createElement('div');
    page.className = 'ion-page';
    onTestFinished(() => [page, modal].forEach((element) => element.remove()));
    const tooltip = {
      host,
      tooltipClickOutside: false,
      // A false here would end the display before it subscribes to any of the events below.
      trigger: () => true,
      removeTooltip: vi.fn(),
      tooltipVisibilityChanged: NEVER,
    };
    const showTooltip = async () => {
      const shown = hints.showTooltip('filters', tooltip as unknown as TooltipDirective);
      // Even a delay of 0 goes through setTimeout, so the clock must move.
      await vi.advanceTimersByTimeAsync(1);
      return shown;
    };
    document.body.append(page);
    page.append(host);
    expect(await showTooltip()).toBe(true);
    // The press that removes it still does what it was meant for.
    expect(tooltip.tooltipClickOutside).toBe(true);
    host.insertAdjacentHTML('afterend', '<p role="alert">Some cards could not be loaded.</p>');
    // A MutationObserver reports asynchronously, so the removal is seen only after this wait.
    await vi.advanceTimersByTimeAsync(1);
    expect(tooltip.removeTooltip).toHaveBeenCalledOnce();
    expect(await showTooltip()).toBe(false);
    // Takes the alert out again, or it would withhold the hint in the steps that follow.
    page.replaceChildren(host);
    tooltip.removeTooltip.mockClear();
    // This event doesn't bubble, as with Ionic's own; the capturing listener on the document still
    // gets it, and the body holds the host.
    document.body.dispatchEvent(new Event('ionViewWillLeave'));
    expect(tooltip.removeTooltip).toHaveBeenCalledOnce();
    tooltip.removeTooltip.mockClear();
    const tours = TestBed.inject(TourControlService);
    tours.startTour();
    expect(tooltip.removeTooltip).toHaveBeenCalledOnce();
    tours.isTourInProgress = true;
    expect(await showTooltip()).toBe(false);
    tours.isTourInProgress = false;
    tooltip.removeTooltip.mockClear();
    document.body.append(modal);
    modal.dispatchEvent(new Event('ionModalWillPresent', { bubbles: true }));
    expect(tooltip.removeTooltip).toHaveBeenCalledOnce();
    expect(await showTooltip()).toBe(false);
    // Four attempts, of which three were withheld, leave a count of 1, and no removal has disabled
    // the hint.
    expect(await hints.get('filters')).toMatchObject({ shownTimes: 1, enabled: true });
  });

  it('takes the place of another hint, but not of a tooltip that the user opened', async () => {
    const trigger = vi.fn(() => true);
    const make = () => {
      const host = document.createElement('b');
      document.body.append(host);
      onTestFinished(() => host.remove());
      return { host, trigger, tooltipVisibilityChanged: NEVER } as unknown as TooltipDirective;
    };
    const [older, newer, opened] = [make(), make(), make()];
    const manager = TestBed.inject(TooltipManagerService);
    const showTooltip = async (tooltip: TooltipDirective) => {
      const shown = hints.showTooltip('filters', tooltip);
      await vi.advanceTimersByTimeAsync(1);
      return shown;
    };
    expect(await showTooltip(older)).toBe(true);
    // The stubs don't register themselves with the manager, so the standing tooltip is set by
    // hand. This one was passed to showTooltip() and is known as a hint.
    manager.activeTooltips = [older];
    expect(await showTooltip(newer)).toBe(true);
    // This one never went through showTooltip(), so it counts as opened by the user.
    manager.activeTooltips = [opened];
    expect(await showTooltip(newer)).toBe(false);
    expect(trigger).toHaveBeenCalledTimes(2);
    expect((await hints.get('filters')).shownTimes).toBe(2);
  });
});
