import AxeBuilder from '@axe-core/playwright';
import type { Page, Request } from '@playwright/test';
import { expect, type Server, SIZES, startServer, test as base, useTheme } from '../support';
import { rememberSignIn } from '../support/deck-owner';
import { routePatterns, sampleFor, urlOf } from '../support/route-urls';

/** The routes are dealt out to this many tests, which run side by side. */
const SHARES = 4;
const SIZE_NAMES = ['phone', 'desktop'] as const;
const emailOf = (size: string, share: number) => `${size}-${share}@example.org`;

/** A folder for an image of every page in both themes, to look at them side by side. */
const SCREENSHOTS = process.env['SCREENSHOTS'];

const WAITING = 'ion-spinner, ion-loading, qv-loading-spinner, .q-skeleton';

const test = base.extend<object, { server: Server; patterns: string[] }>({
  server: [
    async ({ appDir }, use) => {
      // Administrators, since they are the ones to whom every route is open.
      const emails = SIZE_NAMES.flatMap((size) =>
        Array.from({ length: SHARES }, (_, share) => emailOf(size, share)),
      );
      const server = await startServer(appDir, { ADMIN_EMAILS: emails.join() });
      await use(server);
      await server.stop();
    },
    { scope: 'worker' },
  ],
  patterns: [async ({ browser }, use) => use(await routePatterns(browser)), { scope: 'worker' }],
});
test.use({ reducedMotion: 'reduce' });

/** Opens the URL, waits until the page has come to rest, and lists what is wrong with it. */
async function faultsOf(page: Page, url: string): Promise<string[]> {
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

  await page.goto(url);
  const unrest = async () => {
    if (!(await page.locator('ion-router-outlet > .ion-page:visible').count())) return 'no page';
    if (await page.locator(WAITING).filter({ visible: true }).count()) return 'a spinner stays';
    return open.size || Date.now() - lastRequest < 300 ? 'requests go on' : '';
  };
  await expect
    .poll(unrest, { intervals: [100] })
    .toBe('')
    .catch(async () => faults.push(await unrest()));

  const overflows = await page.evaluate(() =>
    [
      document.documentElement,
      ...Array.from(document.querySelectorAll('ion-content'), ({ shadowRoot }) =>
        shadowRoot?.querySelector('.inner-scroll'),
      ),
    ].some((box) => box && box.scrollWidth > box.clientWidth + 1),
  );
  if (overflows) faults.push('scrolls sideways');

  await page.addStyleTag({ content: '*, *::part(native) { transition: none !important }' });
  const axe = new AxeBuilder({ page }).options({ resultTypes: ['violations'] }).setLegacyMode();
  for (const { id, impact, nodes } of (await axe.analyze()).violations) {
    if (impact === 'serious' || impact === 'critical') faults.push(`${id}: ${nodes[0]?.html}`);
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

for (const size of SIZE_NAMES) {
  for (const who of ['a visitor', 'a user']) {
    for (let share = 0; share < SHARES; share++) {
      test(`every route opens for ${who} on a ${size} (${share + 1} of ${SHARES})`, async ({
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
        const account = isUser ? await server.signUpConfirmed(emailOf(size, share)) : undefined;
        if (account) await rememberSignIn(context, account);
        const sample = await sampleFor(server, account);

        await page.setViewportSize(SIZES[size]);

        expect(patterns).toContain('detail>cards/price-motion');
        for (const pattern of patterns.filter((_, index) => index % SHARES === share)) {
          expect.soft(await faultsOf(page, urlOf(pattern, sample)), pattern).toEqual([]);
          if (SCREENSHOTS) await saveScreenshots(page, `${size} ${who} ${pattern}`);
        }
      });
    }
  }
}
