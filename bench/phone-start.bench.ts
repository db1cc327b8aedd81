import type { BrowserContext, Page } from '@playwright/test';
import { missingOfflineFiles } from '../e2e/support/offline';
import { inBrowser } from './browser';
import { type Benchmark, type Row, under } from './harness';
import { startSlowLine } from './slow-line';

const PHONE = { width: 390, height: 844 };
const PROCESSOR_SLOWED = 4;

/** Milliseconds since the navigation began. */
interface Visit {
  paint: number;
  tiles: number;
}

/** Runs in the page from its start, and notes when a frame with the first tile has been drawn. */
function markFirstTile(): void {
  new MutationObserver((_, observer) => {
    if (!document.querySelector('a.tile')) return;
    requestAnimationFrame(() => setTimeout(() => performance.mark('first tile')));
    observer.disconnect();
  }).observe(document, { childList: true, subtree: true });
}

async function visit(context: BrowserContext, url: string): Promise<[Visit, Page]> {
  const page = await context.newPage();
  await page.setViewportSize(PHONE);
  await page.addInitScript(markFirstTile);
  const devTools = await context.newCDPSession(page);
  await devTools.send('Emulation.setCPUThrottlingRate', { rate: PROCESSOR_SLOWED });
  await page.goto(`${url}/cards`, { waitUntil: 'commit' });
  const times = await page.evaluate(async () => {
    const timeOf = (name: string) => performance.getEntriesByName(name)[0]?.startTime ?? NaN;
    while (Number.isNaN(timeOf('first tile'))) await new Promise((done) => setTimeout(done, 250));
    return { paint: timeOf('first-contentful-paint'), tiles: timeOf('first tile') };
  });
  await devTools.send('Emulation.setCPUThrottlingRate', { rate: 1 });
  return [times, page];
}

/** A first visit, and in a new tab a second one, after `between` has ended. */
async function visitTwice(blank: Page, serverUrl: string, between?: (page: Page) => Promise<void>) {
  const line = await startSlowLine(serverUrl);
  try {
    const [first, page] = await visit(blank.context(), line.url);
    await between?.(page);
    await page.close();
    const [second] = await visit(blank.context(), line.url);
    return { first, second };
  } finally {
    line.stop();
  }
}

async function finishOfflineCopy(page: Page): Promise<void> {
  while ((await missingOfflineFiles(page)).length) await page.waitForTimeout(1000);
}

function tilesRow(visitName: string, limit: number, ours: Visit, blank: Visit): Row {
  return {
    work: `slow phone, ${visitName} visit: tiles`,
    ours: ours.tiles,
    reference: blank.tiles,
    against: 'a blank Ionic page',
    goal: `under ${limit} ms, or within 1.5 times`,
    met: ours.tiles <= Math.max(limit, blank.tiles * 1.5),
  };
}

const benchmark: Benchmark = async () => {
  const ours = await inBrowser('app', (page, url) => visitTwice(page, url, finishOfflineCopy));
  const blank = await inBrowser('blank', (page, url) => visitTwice(page, url));
  return [
    under(1000, { work: 'slow phone, first visit: first paint', ours: ours.first.paint }),
    under(1000, { work: 'slow phone, second visit: first paint', ours: ours.second.paint }),
    tilesRow('first', 3000, ours.first, blank.first),
    tilesRow('second', 1500, ours.second, blank.second),
  ];
};

export default benchmark;
