import type { Page } from '@playwright/test';
import { inBrowser } from './browser';
import { type Benchmark, within } from './harness';

const ROUNDS = 41;

async function openList(page: Page, count: number) {
  await page.goto(`/virtual-list?count=${count}`);
  await page.locator('.row').first().waitFor();
  return { page, times: [] as number[] };
}

/** What it costs to scroll by a screen and a half in the middle of the list, layout included. */
function scrollStep(page: Page): Promise<number> {
  return page.evaluate(() => {
    const main = document.querySelector('main')!;
    const steps = 25;
    const start = performance.now();
    for (let step = 0; step < steps; step++) {
      // Reading the height makes the browser lay out the rows of the step before.
      main.scrollTop = main.scrollHeight / 2 + step * 900;
      main.dispatchEvent(new Event('scroll'));
    }
    return (performance.now() - start) / steps;
  });
}

const median = (times: number[]) => times.toSorted((a, b) => a - b)[times.length >> 1] ?? NaN;
const elementsOf = (page: Page) => page.locator('*').count();

export default (() =>
  inBrowser('gallery', async (page) => {
    const short = await openList(page, 1000);
    const long = await openList(await page.context().newPage(), 100_000);
    // By turns, so that a busy moment of the machine falls on both.
    for (let round = 0; round < ROUNDS; round++) {
      for (const list of [short, long]) list.times.push(await scrollStep(list.page));
    }

    const against = '1,000 items';
    return [
      within(1.5, {
        work: 'scroll step, 100,000 items',
        ours: median(long.times),
        reference: median(short.times),
        against,
      }),
      within(1, {
        work: 'page size, 100,000 items',
        ours: await elementsOf(long.page),
        reference: await elementsOf(short.page),
        unit: 'elements',
        against,
      }),
    ];
  })) satisfies Benchmark;
