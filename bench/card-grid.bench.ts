/*
 * Flicks through the gallery's grid of priced tiles and reports two figures: the longest task
 * during the long flick, and how far the heap has grown after it. A short flick comes first and
 * its heap reading serves as the reference, so the cost of starting the page and the grid is in
 * both readings.
 */
import type { Page } from '@playwright/test';
import { inBrowser } from './browser';
import { type Benchmark, under, within } from './harness';

/** Scrolls as a fast flick does, and gives the longest task of the page meanwhile (0 below 50 ms). */
function flick(page: Page, frames: number): Promise<number> {
  return page.evaluate(async (frames) => {
    const scroller = await document
      .querySelector<HTMLIonContentElement>('.master ion-content')!
      .getScrollElement();
    let longest = 0;
    const tasks = new PerformanceObserver((list) => {
      for (const { duration } of list.getEntries()) longest = Math.max(longest, duration);
    });
    tasks.observe({ type: 'longtask' });
    for (let frame = 0; frame < frames; frame++) {
      scroller.scrollTop += 100;
      // One step of 100 pixels per frame, so 150 frames move 15,000 pixels and the page gets to
      // draw between the steps.
      await new Promise(requestAnimationFrame);
    }
    tasks.disconnect();
    return longest;
  }, frames);
}

export default (() =>
  inBrowser('gallery-release', async (page) => {
    const tools = await page.context().newCDPSession(page);
    const megabytes = async () => {
      // Without this, garbage still waiting to be collected would count as memory that the tiles
      // hold.
      await tools.send('HeapProfiler.collectGarbage');
      return (await tools.send('Runtime.getHeapUsage')).usedSize / 2 ** 20;
    };
    await page.goto('/card-grid');
    await page.locator('qv-card-price .price').first().waitFor();

    await flick(page, 150);
    const atFirst = await megabytes();
    const longest = await flick(page, 450);
    return [
      under(50, {
        work: 'longest task while scrolling 20,000 priced tiles (0: none is long)',
        ours: longest,
      }),
      within(1.1, {
        work: 'memory after 65 screens of tiles',
        ours: await megabytes(),
        reference: atFirst,
        unit: 'MB',
        against: 'after 15 screens',
      }),
    ];
  })) satisfies Benchmark;
