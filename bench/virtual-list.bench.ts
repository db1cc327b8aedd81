import type { Page } from '@playwright/test';
import { inBrowser } from './browser';
import { type Benchmark, within } from './harness';

/** The median cost of scrolling by a screen and a half, layout included, in the list's middle. */
async function scrollStep(page: Page, count: number) {
  await page.goto(`/virtual-list?count=${count}`);
  await page.locator('.row').first().waitFor();
  return page.locator('main').evaluate((main) => {
    const steps = 25;
    const times = Array.from({ length: 41 }, () => {
      const start = performance.now();
      for (let step = 0; step < steps; step++) {
        main.scrollTop = main.scrollHeight / 2 + step * 900;
        main.dispatchEvent(new Event('scroll'));
        // Reading it makes the browser lay out the new rows.
        void main.scrollHeight;
      }
      return (performance.now() - start) / steps;
    });
    return {
      ms: times.sort((a, b) => a - b)[20]!,
      elements: document.querySelectorAll('*').length,
    };
  });
}

export default (() =>
  inBrowser('gallery', async (page) => {
    // A first round lets the compiler warm up.
    await scrollStep(page, 1000);
    const short = await scrollStep(page, 1000);
    const long = await scrollStep(page, 100_000);
    const against = '1,000 items';
    return [
      within(1.5, {
        work: 'scroll step, 100,000 items',
        ours: long.ms,
        reference: short.ms,
        against,
      }),
      within(1, {
        work: 'page size, 100,000 items',
        ours: long.elements,
        reference: short.elements,
        unit: 'elements',
        against,
      }),
    ];
  })) satisfies Benchmark;
