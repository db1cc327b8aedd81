import { chromium, type Page } from '@playwright/test';
import { execFileSync } from 'node:child_process';
import { existsSync } from 'node:fs';
import { startServer } from '../e2e/support/server';
import { findChromium } from '../scripts/chromium.mjs';

const BUILD_COMMANDS = {
  app: ['scripts/build.mjs'],
  gallery: ['node_modules/@angular/cli/bin/ng.js', 'build', '-c', 'gallery'],
  'gallery-release': [
    'node_modules/@angular/cli/bin/ng.js',
    'build',
    '-c',
    'gallery,gallery-release',
  ],
};

/** Measures in Chromium, on the application or the gallery. A missing build is made first. */
export async function inBrowser<T>(
  build: keyof typeof BUILD_COMMANDS,
  work: (page: Page) => Promise<T>,
  settings?: Record<string, string>,
): Promise<T> {
  const folder = `dist/${build}`;
  if (!existsSync(folder)) execFileSync(process.execPath, BUILD_COMMANDS[build]);

  const server = await startServer(folder, settings);
  try {
    const browser = await chromium.launch({ executablePath: findChromium() });
    const context = await browser.newContext({
      baseURL: server.url,
      viewport: { width: 1440, height: 900 },
    });
    // The loader names inner functions through this helper, which a page does not have.
    await context.addInitScript('globalThis.__name = (named) => named');
    return await work(await context.newPage()).finally(() => browser.close());
  } finally {
    await server.stop();
  }
}
