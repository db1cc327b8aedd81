import type { Page } from '@playwright/test';
import { inBrowser } from './browser';
import { countLeftovers } from './count-leftovers';
import { type Benchmark, type Row, under } from './harness';
import { CATALOGUES, withCatalogue } from './prepared-catalogue';

const WARM_UP = 15;
const VISITS = 200;

/**
 * Opens and closes tile after tile down the list, none twice. Gives the times from the tap to the
 * card's first frame.
 */
function visit(page: Page, count: number): Promise<number[]> {
  return page.evaluate(async (count) => {
    const find = (selector: string) => document.querySelector<HTMLElement>(selector);
    const until = async (test: () => unknown) => {
      while (!test()) await new Promise(requestAnimationFrame);
    };
    const opened = ((window as { opened?: Set<string> }).opened ??= new Set());
    const nextTile = () =>
      [...document.querySelectorAll<HTMLAnchorElement>('a.tile')].find(
        ({ pathname }) => !opened.has(pathname),
      );
    const times: number[] = [];
    while (times.length < count) {
      await until(nextTile);
      const tile = nextTile()!;
      tile.scrollIntoView({ block: 'center' });
      // The grid draws the new rows first.
      await new Promise((resolve) => setTimeout(resolve, 100));
      // It may drop this very tile, and a link without its listener would load the page anew.
      if (!tile.isConnected) continue;
      opened.add(tile.pathname);
      const start = performance.now();
      tile.click();
      await until(() => find('qv-card-picture'));
      await new Promise(requestAnimationFrame);
      times.push(performance.now() - start);
      await until(() => find('qv-owned-copies p'));
      find('app-cards-detail ion-buttons ion-button')?.click();
      await until(() => !find('app-cards-detail'));
    }
    return times;
  }, count);
}

/** Lets `visit` begin at the first tile again. */
function goBackUp(page: Page): Promise<void> {
  return page.evaluate(async () => {
    delete (window as { opened?: Set<string> }).opened;
    await document.querySelector('a.tile')?.closest('ion-content')?.scrollToTop(0);
  });
}

async function measureVisits(page: Page): Promise<Row[]> {
  await page.goto('/cards?q=t:creature');
  await page.locator('a.tile').nth(10).waitFor();
  await visit(page, WARM_UP);
  await goBackUp(page);
  const times = await visit(page, VISITS);
  // The first round has also brought more results and tiles, which belong to the list. The second
  // one opens the same cards, and ends at the same tile.
  const before = await countLeftovers(page);
  await goBackUp(page);
  await visit(page, VISITS);
  const after = await countLeftovers(page);
  const median = times.sort((a, b) => a - b)[times.length >> 1] ?? NaN;
  const left = (unit: keyof typeof before) => ({
    work: `card page: left over for each of ${VISITS} visits`,
    ours: (after[unit] - before[unit]) / VISITS,
    unit,
  });
  return [
    under(100, { work: 'card page: drawn after a tap, of 100,000 printings', ours: median }),
    under(0.1, left('listeners')),
    under(0.5, left('nodes')),
    under(1, left('kB')),
  ];
}

const benchmark: Benchmark = () =>
  withCatalogue(CATALOGUES.large, (settings) => inBrowser('app', measureVisits, settings));

export default benchmark;
