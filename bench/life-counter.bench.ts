/*
 * Measures how fast a tap on the life counter is laid out, whether it changes nodes outside the
 * tapped seat, and whether visits to the counter leave listeners behind. The taps are timed twice
 * on one page: in a new game, and again once an account with many decks and entries is open and
 * the history is filled. The first figure is the reference for the second, so the order of the
 * steps matters.
 */
import type { Page } from '@playwright/test';
import { button, openAccount } from '../e2e/support/account';
import { inBrowser } from './browser';
import { countLeftovers } from './count-leftovers';
import { type Benchmark, under, within } from './harness';
import { createBinder, createDecks } from './large-account';

const TAPS = 200;
const SNAPSHOTS = 500;
const VISITS = 100;

async function startGame(page: Page): Promise<void> {
  await button(page, 'Life counter').click();
  await button(page, '6 players').click();
  await button(page, 'Start').click();
  // The popover and the `.ringed` element have to be gone before taps are timed.
  await page.locator('qv-popover-close-button').click();
  await page.locator('.ringed').waitFor({ state: 'detached' });
}

/** The median time from a tap to the end of its layout, and the changes outside its seat. */
function timeTaps(page: Page) {
  return page.evaluate(async (taps) => {
    const seat = document.querySelector<HTMLElement>('app-life-counter-seat')!;
    let outside = 0;
    let drawn = () => {};
    const observer = new MutationObserver((changes) => {
      // Counts mutation records, not distinct nodes. A change to the seat element itself counts as
      // inside, since `contains` includes the element it is called on.
      outside += changes.filter(({ target }) => !seat.contains(target)).length;
      drawn();
    });
    const all = { subtree: true, childList: true, attributes: true, characterData: true };
    observer.observe(document.querySelector('app-life-counter')!, all);
    const times: number[] = [];
    for (let tap = 0; tap < taps; tap++) {
      await new Promise((resolve) => setTimeout(resolve, 40));
      const start = performance.now();
      seat.querySelectorAll<HTMLElement>('.zone')[tap % 2]?.click();
      // Mutation callbacks run as microtasks, after the current script has yielded. So the
      // callback for changes made during the click can't come before `drawn` is set here. A tap
      // that changed nothing in the counter would wait forever.
      await new Promise<void>((resolve) => (drawn = resolve));
      // Reading the box forces the pending layout, which brings it into the measured time.
      seat.getBoundingClientRect();
      times.push(performance.now() - start);
    }
    observer.disconnect();
    return { ms: times.sort((a, b) => a - b)[taps >> 1] ?? NaN, outside };
  }, TAPS);
}

/** Taps every seat again and again, with the 1.5 s before each snapshot cut out. */
function fillHistory(page: Page): Promise<void> {
  return page.evaluate(async (snapshots) => {
    // The original timer is kept for the pauses below, and to be put back at the end.
    const wait = window.setTimeout.bind(window);
    // Only a delay of exactly 1500 is cut, to 0; others pass through unchanged.
    const hurried = (run: () => void, ms?: number) => wait(run, ms === 1500 ? 0 : ms);
    Object.assign(window, { setTimeout: hurried });
    for (let turn = 0; turn < snapshots; turn++) {
      for (const zone of document.querySelectorAll<HTMLElement>('[aria-label="Add life"]')) {
        zone.click();
      }
      await new Promise((resolve) => wait(resolve, 40));
    }
    Object.assign(window, { setTimeout: wait });
  }, SNAPSHOTS);
}

async function visit(page: Page, times: number): Promise<void> {
  for (let turn = 0; turn < times; turn++) {
    await page.keyboard.press('Escape');
    await page.locator('ion-menu.global-tools:not(.show-menu)').waitFor({ state: 'attached' });
    await button(page, 'Life counter').click();
    // Hovering waits until the button is visible and still, so a visit ends with the counter on
    // screen.
    await button(page, 'Game menu').hover();
  }
}

const benchmark: Benchmark = () =>
  inBrowser('app', async (page, _url, server) => {
    await page.emulateMedia({ reducedMotion: 'reduce' });
    await page.goto('/cards');
    await startGame(page);
    const empty = await timeTaps(page);
    // Five visits go first, so that listeners added once and then kept are already in the count
    // taken before the 100 visits.
    await visit(page, 5);
    const before = await countLeftovers(page);
    await visit(page, VISITS);
    const after = await countLeftovers(page);

    const account = await server.signUp();
    await createDecks(server, account, 500);
    await createBinder(server, account);
    await openAccount(page, account);
    await page.goto('/cards');
    await page.waitForLoadState('networkidle');
    // `startGame` is not called again, so the counter has to open with its seats already there.
    await button(page, 'Life counter').click();
    await button(page, 'Game menu').hover();
    await fillHistory(page);
    const full = await timeTaps(page);

    const work = 'life counter: a tap among 500 snapshots, 500 decks and 20,000 entries';
    const against = 'a new game on an empty device';
    return [
      under(8, { work, ours: full.ms }),
      within(1.5, { work, ours: full.ms, reference: empty.ms, against }),
      under(0, {
        work: 'life counter: changes outside the seat',
        ours: full.outside,
        unit: 'nodes',
      }),
      under(0, {
        work: `life counter: left by ${VISITS} visits`,
        ours: after.listeners - before.listeners,
        unit: 'listeners',
      }),
    ];
  });

export default benchmark;
