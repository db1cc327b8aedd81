import { chromium } from '@playwright/test';
import { findChromium } from '../scripts/chromium.mjs';
import { bundle } from './bundle';
import { type Benchmark, under, within } from './harness';

/** Without these a browser rounds its clock to a tenth of a millisecond. */
const PRECISE_CLOCK = {
  'cross-origin-opener-policy': 'same-origin',
  'cross-origin-embedder-policy': 'require-corp',
};

const benchmark: Benchmark = async () => {
  const script = await bundle('pages/active-deck-page.ts');
  const browser = await chromium.launch({ executablePath: findChromium() });
  try {
    const page = await browser.newPage();
    await page.route('**', (route) => route.abort());
    await page.route('http://localhost/', (route) =>
      route.fulfill({ contentType: 'text/html', headers: PRECISE_CLOCK, body: '' }),
    );
    await page.goto('http://localhost/');
    await page.addScriptTag({ type: 'module', content: script });
    await page.waitForFunction(() => !!globalThis.activeDeckProbe);
    const [ours = NaN, reference = NaN] = await page.evaluate(() => activeDeckProbe!([500, 5]));

    const work = 'one more copy in a 250-entry deck among 500, through every stream of the editor';
    return [under(4, { work, ours }), within(1.5, { work, ours, reference, against: '5 decks' })];
  } finally {
    await browser.close();
  }
};

export default benchmark;
