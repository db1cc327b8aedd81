import { defineConfig } from '@playwright/test';
import type { WorkerFixtures } from './e2e/support';
import { findChromium } from './scripts/chromium.mjs';

export default defineConfig<object, WorkerFixtures>({
  fullyParallel: true,
  forbidOnly: !!process.env['CI'],
  // A test that passes only when tried again is still listed, as "flaky".
  retries: process.env['CI'] ? 2 : 0,
  reporter: 'line',
  // Much of a test is waiting, so the default of half the cores leaves the machine idle.
  workers: '75%',
  timeout: 180_000,
  expect: { timeout: 30_000 },
  use: {
    viewport: { width: 1440, height: 900 },
    serviceWorkers: 'block',
    launchOptions: { executablePath: findChromium() },
  },
  projects: [
    { name: 'app', testDir: 'e2e/app', use: { appDir: 'dist/app' } },
    { name: 'kit', testDir: 'e2e/kit', use: { appDir: 'dist/gallery' } },
  ],
});
