import type { Page } from '@playwright/test';
import { inBrowser } from './browser';
import { type Benchmark, under } from './harness';
import { CATALOGUES, withCatalogue } from './prepared-catalogue';

/** The search bar's typing pause, and the time in which the page gathers its inputs. */
const FIXED_WAITS = 250 + 50;
const TERMS = 'angel blade bolt cinder dragon dream ember fang forge frost ghost'.split(' ');

/** From the last keystroke to the frame after the first tile of the new results is in the page. */
function timeSearch(page: Page, term: string): Promise<number> {
  return page.evaluate(async (term) => {
    const frame = () => new Promise(requestAnimationFrame);
    const firstTile = () => document.querySelector('a.tile');
    const before = firstTile();
    const field = document.querySelector('qv-search-bar input') as HTMLInputElement;
    field.value = term;
    const start = performance.now();
    field.dispatchEvent(new InputEvent('input'));
    while (!firstTile() || firstTile() === before) await frame();
    await frame();
    return performance.now() - start;
  }, term);
}

async function measureSearches(page: Page): Promise<number> {
  await page.goto('/cards');
  await page.locator('a.tile').first().waitFor();
  const times: number[] = [];
  for (const term of TERMS) {
    // The images of the last search would compete with this one.
    await page.waitForTimeout(1000);
    times.push(await timeSearch(page, `t:creature mv<=3 ${term}`));
  }
  return (times.sort((a, b) => a - b)[times.length >> 1] ?? NaN) - FIXED_WAITS;
}

const benchmark: Benchmark = async () => {
  const ours = await withCatalogue(CATALOGUES.large, (settings) =>
    inBrowser('app', measureSearches, settings),
  );
  return [under(150, { work: 'cards page: results of 100,000 printings are drawn', ours })];
};

export default benchmark;
