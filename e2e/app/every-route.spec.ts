import type { Page, Request } from '@playwright/test';
import {
  expect,
  findingsOf,
  type Server,
  SIZES,
  startServer,
  test as base,
  useTheme,
} from '../support';
import { rememberSignIn } from '../support/deck-owner';
import { routePatterns, sampleFor, urlOf } from '../support/route-urls';

/** The routes are dealt out to this many tests, which run side by side. */
const SHARES = 4;
const SIZE_NAMES = ['phone', 'desktop'] as const;
type Size = (typeof SIZE_NAMES)[number];
const emailOf = (share: number) => `user-${share}@example.org`;

/** A folder for an image of every page in both themes, to look at them side by side. */
const SCREENSHOTS = process.env['SCREENSHOTS'];

const WAITING = 'ion-spinner, ion-loading, qv-loading-spinner, .q-skeleton';

const test = base.extend<object, { server: Server; patterns: string[] }>({
  server: [
    async ({ appDir }, use) => {
      // Administrators, since they are the ones to whom every route is open.
      const emails = Array.from({ length: SHARES }, (_, share) => emailOf(share));
      const server = await startServer(appDir, { ADMIN_EMAILS: emails.join() });
      await use(server);
      await server.stop();
    },
    { scope: 'worker' },
  ],
  patterns: [async ({ browser }, use) => use(await routePatterns(browser)), { scope: 'worker' }],
});
test.use({ reducedMotion: 'reduce' });

/** What a page that has come to rest shows wrongly. */
async function layoutFaultsOf(page: Page): Promise<string[]> {
  const faults: string[] = [];
  const overflows = () =>
    page.evaluate(() =>
      [
        document.documentElement,
        ...Array.from(document.querySelectorAll('ion-content'), ({ shadowRoot }) =>
          shadowRoot?.querySelector('.inner-scroll'),
        ),
      ].some((box) => box && box.scrollWidth > box.clientWidth + 1),
    );
  // For a moment after a resize, a part may still have its old width.
  await expect
    .poll(overflows, { intervals: [100], timeout: 5000 })
    .toBe(false)
    .catch(() => faults.push('scrolls sideways'));

  await page.addStyleTag({ content: '*, *::part(native) { transition: none !important }' });
  return [...faults, ...(await findingsOf(page))];
}

/**
 * Opens the URL, and lists what is wrong with the page in the first size, and once resized to each
 * of the others. `onRest` is called in each size when the page has come to rest.
 */
async function faultsOf(
  page: Page,
  url: string,
  sizes: readonly Size[],
  onRest: (size: Size) => unknown,
): Promise<string[]> {
  // One tab serves all routes: a new one would have to compile the application again.
  for (const event of ['request', 'requestfinished', 'requestfailed', 'pageerror', 'console']) {
    page.removeAllListeners(event);
  }
  const faults: string[] = [];
  const open = new Set<Request>();
  let lastRequest = Date.now();
  page.on('request', (request) => open.add(request));
  page.on('requestfinished', (request) => {
    open.delete(request);
    if (request.url().includes('/api/')) lastRequest = Date.now();
  });
  page.on('requestfailed', (request) => {
    open.delete(request);
    // The page itself drops the requests that it no longer needs.
    if (request.failure()?.errorText !== 'net::ERR_ABORTED') faults.push(`lost ${request.url()}`);
  });
  page.on('pageerror', (error) => faults.push(`threw ${error.stack}`));
  page.on('console', (message) => {
    if (message.type() === 'error')
      faults.push(`logged ${message.text()} ${message.location().url}`);
  });

  for (const [index, size] of sizes.entries()) {
    await page.setViewportSize(SIZES[size]);
    if (index === 0) await page.goto(url);
    lastRequest = Date.now();
    const unrest = async () => {
      if (!(await page.locator('ion-router-outlet > .ion-page:visible').count())) return 'no page';
      if (await page.locator(WAITING).filter({ visible: true }).count()) return 'a spinner stays';
      return open.size || Date.now() - lastRequest < 300 ? 'requests go on' : '';
    };
    await expect
      .poll(unrest, { intervals: [100] })
      .toBe('')
      .catch(async () => faults.push(`${size}: ${await unrest()}`));
    for (const fault of await layoutFaultsOf(page)) faults.push(`${size}: ${fault}`);
    await onRest(size);
  }
  return faults;
}

async function saveScreenshots(page: Page, name: string): Promise<void> {
  for (const theme of ['default', 'night'] as const) {
    await useTheme(page, theme);
    const file = `${theme} ${name}`.replace(/\W+/g, '-');
    await page.screenshot({ path: `${SCREENSHOTS}/${file}.jpg` });
  }
}

for (const who of ['a visitor', 'a user']) {
  for (let share = 0; share < SHARES; share++) {
    test(`every route opens for ${who} (${share + 1} of ${SHARES})`, async ({
      page,
      context,
      server,
      patterns,
      expectedErrors,
    }) => {
      test.slow();
      // `faultsOf` reports them, together with the route.
      expectedErrors.push(/./);
      const isUser = who === 'a user';
      const account = isUser ? await server.signUpConfirmed(emailOf(share)) : undefined;
      if (account) await rememberSignIn(context, account);
      const sample = await sampleFor(server, account);

      expect(patterns).toContain('detail>cards/price-motion');
      for (const [index, pattern] of patterns.entries()) {
        if (index % SHARES !== share) continue;
        // Starting the application takes long, so one start serves both sizes: on a phone for users,
        // on a desktop for visitors.
        const sizes = isUser ? SIZE_NAMES : SIZE_NAMES.toReversed();
        const onRest = (size: Size) =>
          SCREENSHOTS && saveScreenshots(page, `${size} ${who} ${pattern}`);
        expect
          .soft(await faultsOf(page, urlOf(pattern, sample), sizes, onRest), pattern)
          .toEqual([]);
      }
    });
  }
}
