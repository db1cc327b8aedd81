import { chromium, type Page } from '@playwright/test';
import { type Server, startServer } from '../e2e/support/server';
import { type BuildName, ensureBuild } from '../scripts/builds.mjs';
import { findChromium } from '../scripts/chromium.mjs';
import { bundle } from './bundle';

/** The loader names inner functions through this helper, which a page does not have. */
export const NAME_HELPER = 'globalThis.__name = (named) => named';

/** Measures in Chromium, on the application or the gallery. A stale build is made again first. */
export async function inBrowser<T>(
  build: BuildName,
  work: (page: Page, serverUrl: string, server: Server) => Promise<T>,
  settings?: Record<string, string>,
): Promise<T> {
  await ensureBuild(build);
  const server = await startServer(`dist/${build}`, settings);
  try {
    const browser = await chromium.launch({ executablePath: findChromium() });
    const context = await browser.newContext({
      baseURL: server.url,
      viewport: { width: 1440, height: 900 },
      // Some benchmarks put a script of their own into the page.
      bypassCSP: true,
    });
    await context.addInitScript(NAME_HELPER);
    return await work(await context.newPage(), server.url, server).finally(() => browser.close());
  } finally {
    await server.stop();
  }
}

/** Without these a browser rounds its clock to a tenth of a millisecond. */
const PRECISE_CLOCK = {
  'cross-origin-opener-policy': 'same-origin',
  'cross-origin-embedder-policy': 'require-corp',
};

/** Measures in an empty page without a back end, once its script has set the global `probe`. */
export async function inBlankPage<T>(
  entry: string,
  probe: string,
  work: (page: Page) => Promise<T>,
): Promise<T> {
  const script = await bundle(entry);
  const browser = await chromium.launch({ executablePath: findChromium() });
  try {
    const page = await browser.newPage();
    await page.route('**', (route) => route.abort());
    await page.route('http://localhost/', (route) =>
      route.fulfill({ contentType: 'text/html', headers: PRECISE_CLOCK, body: '' }),
    );
    await page.goto('http://localhost/');
    await page.addScriptTag({ type: 'module', content: script });
    await page.waitForFunction((name) => name in globalThis, probe);
    return await work(page);
  } finally {
    await browser.close();
  }
}
