import type { Page } from '@playwright/test';
import { inBrowser } from './browser';
import { type Benchmark, under } from './harness';

/** Runs in the page from its start, and notes when the first tile is there. */
function markFirstTile(): void {
  // The service worker's copy of the whole application is not what the page waits for.
  Reflect.deleteProperty(Navigator.prototype, 'serviceWorker');
  new MutationObserver((_, observer) => {
    if (!document.querySelector('a.tile')) return;
    performance.mark('first tile');
    observer.disconnect();
  }).observe(document, { childList: true, subtree: true });
}

/** The bytes of every script and style sheet that was asked for before then, needed or not. */
async function measureFirstLoad(page: Page): Promise<number> {
  await page.addInitScript(markFirstTile);
  await page.goto('/cards', { waitUntil: 'networkidle' });
  await page.locator('a.tile').first().waitFor();
  return page.evaluate(() => {
    const shown = performance.getEntriesByName('first tile')[0]?.startTime ?? Infinity;
    return (performance.getEntriesByType('resource') as PerformanceResourceTiming[])
      .filter(({ name, startTime }) => startTime < shown && /\.(js|css)$/.test(name))
      .reduce((sum, { encodedBodySize }) => sum + encodedBodySize, 0);
  });
}

const benchmark: Benchmark = async () => {
  const ours = (await inBrowser('app', measureFirstLoad)) / 1000;
  return [
    under(290, { work: 'cards page: scripts and styles of a first visit', ours, unit: 'kB' }),
  ];
};

export default benchmark;
