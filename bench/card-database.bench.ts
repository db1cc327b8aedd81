/*
 * Measures how long reading many stored cards blocks the page. The page and its worker are bundled
 * and served through request routing, so no server is needed; the cards are stored once, then read
 * in several runs, and the middle run is held to the limit.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { chromium } from '@playwright/test';
import { findChromium } from '../scripts/chromium.mjs';
import { bundle } from './bundle';
import { type Benchmark, under } from './harness';

const CARDS = 20_000;
const RUNS = 3;

/** In a real browser with a profile on disk, as only there messages and reads cost what they do. */
const benchmark: Benchmark = async () => {
  const files: Record<string, string> = {
    '/page.js': await bundle('pages/card-database-page.ts'),
    '/card-cache.worker': await bundle('../src/cards/core/database/card-cache.worker.ts'),
  };
  const profile = mkdtempSync(join(tmpdir(), 'quivane-bench-'));
  const browser = await chromium.launchPersistentContext(profile, {
    executablePath: findChromium(),
  });
  try {
    // A known path gets its script and anything else the HTML that loads the page script, so the
    // root address works as the page.
    await browser.route('**', (route) => {
      const body = files[new URL(route.request().url()).pathname];
      return body
        ? route.fulfill({ contentType: 'text/javascript', body })
        : route.fulfill({
            contentType: 'text/html',
            body: '<script type="module" src="/page.js"></script>',
          });
    });
    const page = await browser.newPage();
    const open = async () => {
      await page.goto('http://localhost/');
      await page.waitForFunction(() => !!globalThis.cardDatabaseProbe);
    };

    await open();
    await page.evaluate((count) => cardDatabaseProbe!.store(count), CARDS);
    const runs = [];
    for (let run = 0; run < RUNS; run++) {
      // A fresh page drops what the last run held in memory, while the profile keeps the stored
      // cards.
      await open();
      runs.push(await page.evaluate((count) => cardDatabaseProbe!.read(count), CARDS));
    }
    // The median by longest block: of 30, 70 and 41 ms, index 1 after sorting gives 41. The total
    // comes from that same run.
    const { longestBlock, total } = runs.sort((a, b) => a.longestBlock - b.longestBlock)[
      RUNS >> 1
    ]!;
    const work = `populate 20,000 stored cards (${Math.round(total)} ms in all): longest block`;
    return [under(50, { work, ours: longestBlock })];
  } finally {
    // The browser has to close first, as it keeps files open in the profile that is deleted next.
    await browser.close();
    rmSync(profile, { recursive: true, force: true });
  }
};

export default benchmark;
