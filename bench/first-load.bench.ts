import type { Page } from '@playwright/test';
import { inBrowser } from './browser';
import { type Benchmark, under } from './harness';

/** Runs in the page from its start, and notes when the element is there. */
function markShown(selector: string): void {
  // The service worker's copy of the whole application is not what the page waits for.
  Reflect.deleteProperty(Navigator.prototype, 'serviceWorker');
  new MutationObserver((_, observer) => {
    if (!document.querySelector(selector)) return;
    performance.mark('shown');
    observer.disconnect();
  }).observe(document, { childList: true, subtree: true });
}

/** The kB of every script and style sheet that was asked for before then, needed or not. */
async function measureFirstLoad(page: Page, url: string, selector: string): Promise<number> {
  await page.addInitScript(markShown, selector);
  await page.goto(url, { waitUntil: 'networkidle' });
  await page.locator(selector).first().waitFor();
  return page.evaluate(() => {
    const shown = performance.getEntriesByName('shown')[0]?.startTime ?? Infinity;
    return (performance.getEntriesByType('resource') as PerformanceResourceTiming[])
      .filter(({ name, startTime }) => startTime < shown && /\.(js|css)$/.test(name))
      .reduce((sum, { encodedBodySize }) => sum + encodedBodySize / 1000, 0);
  });
}

const benchmark: Benchmark = async () => {
  const home = await inBrowser('app', (page) => measureFirstLoad(page, '/', 'app-tutorial'));
  const cards = await inBrowser('app', (page) => measureFirstLoad(page, '/cards', 'a.tile'));
  return [
    under(300, { work: 'home page: scripts and styles of a first visit', ours: home, unit: 'kB' }),
    under(350, {
      work: 'cards page: scripts and styles of a first visit',
      ours: cards,
      unit: 'kB',
    }),
  ];
};

export default benchmark;
