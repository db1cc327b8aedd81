/*
 * Tests TooltipDirective in a small page, with the real popover and a fake clock. DOM events or
 * direct calls open and close the tooltips, pass() moves time and rendering on together, and
 * shown() reads the text of the visible bubbles. An element that has left the view but is still
 * fading counts as not shown, so tests of full removal look for qv-popover itself.
 */
import {
  Component,
  Injector,
  signal,
  viewChild,
  viewChildren,
  ViewContainerRef,
} from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Router } from '@angular/router';
import { NEVER } from 'rxjs';
import { DynamicComponentService } from '#platform';
import { createTooltip } from './create-tooltip';
import { TooltipDirective } from './tooltip-directive';
import type { TooltipOptions } from './tooltip-options';

/**
 * The first search field is empty and the second holds text, which matters for who gets the Escape
 * key.
 */
@Component({
  imports: [TooltipDirective],
  template: `
    @if (present()) {
      <b tooltip="First" tooltipEvent="hover"></b>
    }
    <i tooltip="Second" tooltipEvent="click"></i>
    <input type="search" />
    <input type="search" value="elf" />
    <ng-container #root />
  `,
})
class Page {
  readonly present = signal(true);
  readonly tooltips = viewChildren(TooltipDirective);
  readonly root = viewChild.required('root', { read: ViewContainerRef });
}

/** Lets time pass, with the rendering that goes with it. */
async function pass(ms: number) {
  // All but the last 200 ms pass at once; the rest goes in steps of 20 ms with a render in each.
  // So pass(600) jumps 400 ms and then takes ten steps.
  await vi.advanceTimersByTimeAsync(Math.max(0, ms - 200));
  for (let step = 0; step < Math.min(ms, 200); step += 20) {
    await vi.dynamicImportSettled();
    TestBed.tick();
    await vi.advanceTimersByTimeAsync(20);
  }
  TestBed.tick();
}

const shown = () =>
  Array.from(document.querySelectorAll('qv-popover .visible'), (box) => box.textContent.trim());
const fire = (selector: string, type: string) =>
  document
    .querySelector(selector)
    ?.dispatchEvent(new Event(type, { bubbles: type !== 'mouseenter' }));

function setUp(options: Partial<TooltipOptions> = {}) {
  const page = TestBed.createComponent(Page).componentInstance;
  TestBed.tick();
  // Gives the service the place in this page where it creates popovers.
  TestBed.inject(DynamicComponentService).setRootViewContainerRef(page.root());
  // The first render has already started the tooltip, so the options are set on a live directive.
  const tooltip = Object.assign(page.tooltips()[0]!, options);
  const dismissed = vi.fn();
  tooltip.tooltipDismissed.subscribe(dismissed);
  return { page, tooltip, dismissed };
}

describe('TooltipDirective', () => {
  // Loaded beforehand, since the fake clock doesn't govern how long the directive's dynamic import
  // takes.
  beforeAll(() => import('./tooltip-bubble'));
  beforeEach(() => vi.useFakeTimers());
  afterEach(() => vi.useRealTimers());

  it('shows after the pointer has rested, for as long as it stays', async () => {
    setUp();
    fire('b', 'mouseenter');
    await pass(380);
    fire('b', 'mouseleave');
    await pass(1000);
    expect(shown()).toEqual([]);

    fire('b', 'mouseenter');
    await pass(600);
    // Hovering makes the tooltip active, and an active one gets no display timer, however long the
    // pointer rests.
    await pass(10_000);
    expect(shown()).toEqual(['First']);
    fire('b', 'mouseleave');
    // Covers the fade of 300 ms, after which the popover is destroyed.
    await pass(300);
    expect(document.querySelector('qv-popover')).toBeNull();
  });

  it('holds an interactive tooltip while the pointer is on it, then for its duration', async () => {
    setUp({ tooltipInteractive: true, tooltipHoverDelay: 0 });
    fire('b', 'mouseenter');
    await pass(200);
    // An interactive tooltip only starts its timer here, which gives the pointer time to reach the
    // bubble.
    fire('b', 'mouseleave');
    fire('qv-popover', 'mouseenter');
    await pass(10_000);
    fire('qv-popover', 'mouseleave');
    // The duration counts from leaving the bubble: still there after 2900 ms, gone by 3100.
    await pass(2900);
    expect(shown()).toEqual(['First']);
    await pass(200);
    expect(shown()).toEqual([]);
  });

  it('puts the others away, and lets only a triggered tooltip outlast a navigation', async () => {
    const { tooltip } = setUp();
    const navigate = async (query: number) => {
      // The number makes each URL a new one, as a navigation to the current URL removes nothing.
      void TestBed.inject(Router).navigateByUrl(`/?${query}`);
      // Longer than the fade of 300 ms, because a tooltip cannot show again until its removal has
      // ended.
      await pass(400);
    };
    tooltip.tooltipActive = true;
    await pass(200);
    await navigate(1);
    expect(shown()).toEqual([]);

    tooltip.tooltipActive = true;
    await pass(200);
    // A click goes through trigger(), which leaves the tooltip inactive, with a time limit
    // instead.
    fire('i', 'click');
    await pass(200);
    await navigate(2);
    expect(shown()).toEqual(['Second']);
    await pass(3000);
    expect(shown()).toEqual([]);
  });

  it.each([
    ['Escape', () => document.body.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape' }))],
    ['a press outside', () => fire('i', 'mousedown')],
  ])('is dismissed by %s, unless that is forbidden', async (_, act) => {
    const { tooltip, dismissed } = setUp();
    for (const tooltipCanDismiss of [true, false]) {
      Object.assign(tooltip, { tooltipCanDismiss }).trigger();
      await pass(200);
      act();
      // Waits out the fade, or the second round's trigger() would be refused.
      await pass(400);
      expect(shown()).toEqual(tooltipCanDismiss ? [] : ['First']);
    }
    // Two rounds but one event: the round that forbids dismissal must not report any.
    expect(dismissed).toHaveBeenCalledOnce();
  });

  it.each([
    { from: 'b', tooltipClickOutside: false, reachesPage: false },
    { from: 'b', tooltipClickOutside: true, reachesPage: true },
    { from: 'input', tooltipClickOutside: true, reachesPage: true },
    { from: 'input[value=elf]', tooltipClickOutside: true, reachesPage: false },
  ])(
    'keeps Escape from the page beneath, unless a press outside would reach it too and nobody types: %o',
    async ({ from, tooltipClickOutside, reachesPage }) => {
      const { tooltip } = setUp();
      const heard = vi.fn();
      // The window comes last as the event bubbles, so it hears only a key that nothing stopped on
      // the way.
      window.addEventListener('keydown', heard);
      onTestFinished(() => window.removeEventListener('keydown', heard));
      Object.assign(tooltip, { tooltipClickOutside }).trigger();
      await pass(200);
      // Without bubbles the window would never hear the key, and without cancelable
      // defaultPrevented would stay false.
      const event = new KeyboardEvent('keydown', {
        key: 'Escape',
        bubbles: true,
        cancelable: true,
      });
      document.querySelector(from)!.dispatchEvent(event);
      await pass(400);
      expect(shown()).toEqual([]);
      expect(heard).toHaveBeenCalledTimes(Number(reachesPage));
      // A browser's own answer to the key is to empty a search field.
      expect(event.defaultPrevented).toBe(!reachesPage);
    },
  );

  it('can be removed while it waits for a context that never comes', async () => {
    // The popover is created but never drawn, so removal destroys it at once and doesn't ask it to
    // hide.
    const { tooltip } = setUp({ tooltipTemplateContext: NEVER });
    tooltip.trigger();
    await pass(200);
    expect(document.querySelector('qv-popover')).not.toBeNull();
    tooltip.dismiss();
    await pass(300);
    expect(document.querySelector('qv-popover')).toBeNull();
    // True only if the removal has ended and left nothing behind that blocks a new showing.
    expect(tooltip.trigger()).toBe(true);
  });

  it('goes with its element, also one that is only about to show', async () => {
    const { page, tooltip } = setUp();
    tooltip.tooltipActive = true;
    // The element goes while open() still awaits its import. The removal that this starts makes
    // open() return before it creates a popover.
    page.present.set(false);
    TestBed.tick();
    await pass(200);
    expect(document.querySelector('qv-popover')).toBeNull();
  });

  it('sanitises markup, also when it was made by code', async () => {
    setUp();
    // Angular warns on the console when it strips markup; the mock keeps that out of the test
    // output.
    const warned = vi.spyOn(console, 'warn').mockReturnValue();
    const markup = '<em>Rare</em><img src="x" onerror="alert(1)">';
    const options = { tooltipHtml: markup, tooltipTitleHtml: markup };
    createTooltip(TestBed.inject(Injector), document.querySelector('i')!, options).trigger();
    await pass(200);
    warned.mockRestore();
    // One from the title and one from the content: harmless markup survives in both.
    expect(document.querySelectorAll('qv-popover em')).toHaveLength(2);
    expect(document.querySelector('qv-popover [onerror]')).toBeNull();
  });

  it('does not show without content', () => {
    // With no title, markup or template either, trigger() refuses at once, so no time need pass.
    expect(setUp({ tooltip: '' }).tooltip.trigger()).toBe(false);
  });
});
