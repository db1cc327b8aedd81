import { test as base, expect, type Page } from '@playwright/test';
import { findingsOf } from './axe';
import { type Server, startServer } from './server';

export { expect };
export * from './axe';
export * from './server';

export const SIZES = {
  phone: { width: 390, height: 844 },
  tablet: { width: 820, height: 1180 },
  desktop: { width: 1440, height: 900 },
};

interface TestFixtures {
  /** Console errors that the test provokes on purpose; push patterns. Any other fails the test. */
  expectedErrors: RegExp[];
}

export interface WorkerFixtures {
  appDir: string;
  server: Server;
}

export const test = base.extend<TestFixtures, WorkerFixtures>({
  appDir: ['dist/app', { scope: 'worker', option: true }],
  server: [
    async ({ appDir }, use) => {
      const server = await startServer(appDir);
      await use(server);
      await server.stop();
    },
    { scope: 'worker' },
  ],
  baseURL: ({ server }, use) => use(server.url),
  expectedErrors: [
    async ({ context }, use) => {
      const expected: RegExp[] = [];
      const errors: string[] = [];
      context.on('weberror', (event) => errors.push(String(event.error().stack)));
      context.on('console', (message) => {
        // An icon that nobody registered is only a warning, but leaves a blank button.
        const failed = message.type() === 'error' || message.text().includes('[Ionicons');
        if (failed) errors.push(`${message.text()} ${message.location().url}`);
      });
      await use(expected);
      expect(errors.filter((text) => !expected.some((pattern) => pattern.test(text)))).toEqual([]);
    },
    { auto: true },
  ],
});

export async function useTheme(page: Page, theme: 'night' | 'default'): Promise<void> {
  await page.evaluate((name) => {
    document.documentElement.classList.remove('theme-night', 'theme-default');
    document.documentElement.classList.add(`theme-${name}`);
  }, theme);
}

/** Fails on any serious or critical finding of axe, in either theme. */
export async function expectAccessible(page: Page, within = 'html'): Promise<void> {
  // Colours that are still fading would be measured halfway.
  await page.addStyleTag({ content: '*, *::part(native) { transition: none !important }' });
  for (const theme of ['default', 'night'] as const) {
    await useTheme(page, theme);
    // Half faded in, a text has too little contrast.
    const findings = expect.poll(() => findingsOf(page, within), {
      message: theme,
      timeout: 20_000,
    });
    await findings.toEqual([]);
  }
}
