/*
 * Guards how the application starts: what its first pages may load, what is visible before any
 * script runs, and how often the first card search is sent. The tests hold back, drop or count
 * requests through `page.route` and request listeners, which must be in place before the
 * navigation. A route handler that does nothing leaves its request pending for good, so a page
 * that still shows its content did not need that file.
 */
import { expect, test } from '../support';
import { readSourcesByFile } from '../support/build-stats';
import { choose, FAILED_REQUEST } from '../support/catalogue';

/** What neither of the two first pages may need to show. */
const NOT_AT_FIRST = [
  /node_modules\/(@angular\/forms|ionicons)\//,
  // The icon of the login page stands for those of all pages that load on demand.
  /icon-logoGoogle\.js$/,
  /node_modules\/(resclient\/|@angular\/cdk\/.*drag-drop)/,
  /node_modules\/(@?firebase|chart\.js|jspdf|dexie|papaparse|fast-xml-parser|diff-match-patch|qrcode|embla-[\w-]+)\//,
  /@ionic\/angular\/dist\/standalone\/.*(modal|popover|select|datetime|alert)(-controller)?\.js/,
  /^src\/(?!util|platform|core|navigation|ui|shell|cards|collection\/components|home|news\/core\/feed|app|theme|main)/,
  /^src\/home\/(tours|teaser|sections\/(?!skeleton))/,
  /^src\/ui\/tour\/.*tour-service/,
  /^src\/cards\/pages\/(?!overview|results|cards-routes|add-to-menu)/,
];

/**
 * `shown` is the element that proves the page is there, and `without` adds rules for that page
 * alone. The home page may thus load no card pages except their routes.
 */
const FIRST_PAGES = [
  { url: '/', shown: 'app-tutorial h2', without: [/^src\/cards\/pages\/(?!cards-routes)/] },
  { url: '/cards', shown: 'a.tile', without: [] },
];

for (const { url, shown, without } of FIRST_PAGES) {
  test(`"${url}" shows without the heavy libraries and the other areas`, async ({
    page,
    appDir,
  }) => {
    const sourcesByFile = readSourcesByFile(appDir);
    const rules = [...NOT_AT_FIRST, ...without];
    // Files are listed without the leading slash of the path. An unlisted file counts as having no
    // sources, and so as wanted.
    const sourcesOf = (file: URL) => sourcesByFile.get(file.pathname.slice(1)) ?? [];
    const unwantedIn = (file: URL) =>
      sourcesOf(file).filter((source) => rules.some((rule) => rule.test(source)));
    // Such files never arrive, so it does not matter how soon they are asked for.
    await page.route(
      (file) => unwantedIn(file).length > 0,
      () => undefined,
    );
    // The home page's first screen waits for no request.
    if (url === '/') await page.route('**/api/**', () => undefined);

    // The load event might never come while requests are pending, so the test waits only until the
    // response has begun.
    await page.goto(url, { waitUntil: 'commit' });
    const entry = page.locator('script[type=module]');
    const main = new URL((await entry.getAttribute('src')) ?? '', page.url());
    // Proves that the look-up works. If the main file were not listed, the next check would pass
    // with nothing examined.
    expect(sourcesOf(main)).toContain('src/main.ts');
    expect(unwantedIn(main)).toEqual([]);
    await expect(page.locator(shown).first()).toBeVisible();
  });
}

test('the page is dark and shows the mark before any script has run', async ({ page }) => {
  await page.route('**/*.js', () => undefined);
  await page.goto('/cards', { waitUntil: 'commit' });
  await expect(page.locator('body')).toHaveCSS('background-color', 'rgb(12, 18, 41)');
  await expect(page.getByRole('img', { name: 'Quivane is loading' })).toBeVisible();
});

for (const [reason, type] of [
  ['the line is back', 'online'],
  // The browser keeps a page that is left, and may show it again just as it was.
  ['the back button leads to it', 'pageshow'],
] as const) {
  test(`a page whose script could not be loaded starts when ${reason}`, async ({
    page,
    expectedErrors,
  }) => {
    expectedErrors.push(FAILED_REQUEST);
    await page.route('**/main-*.js', (route) => route.abort());
    await page.goto('/cards');
    // The script has to be reachable again before the event, since that is what sets off the new
    // attempt.
    await page.unroute('**/main-*.js');
    // `persisted` tells a page restored from the browser's cache from one loaded normally, for
    // which `pageshow` fires as well.
    const event = { persisted: true };
    await page.evaluate(([type, event]) => dispatchEvent(new PageTransitionEvent(type, event)), [
      type,
      event,
    ] as const);
    await expect(page.getByRole('searchbox', { name: 'Find cards' })).toBeVisible();
  });
}

test('the first search is sent ahead of the application, and not again', async ({ page }) => {
  const searches: string[] = [];
  page.on('request', (request) => {
    if (request.url().includes('/api/cards/?page=1&limit=50')) searches.push(request.url());
  });
  const search = page.waitForResponse('**/api/cards/?*');
  // The main script waits for the answer to the search. If only the application sent that search,
  // each would wait for the other and the test would time out.
  await page.route('**/main-*.js', (route) => search.then(() => route.continue()));
  await page.goto('/cards');
  await expect(page.locator('a.tile').first()).toBeVisible();
  expect(searches).toHaveLength(1);
});

test('a start with a stored order or a link asks once, with the right conditions', async ({
  page,
}) => {
  const bodies: unknown[] = [];
  page.on('request', (request) => {
    if (request.url().includes('/api/cards/?page=1&limit=50')) bodies.push(request.postDataJSON());
  });
  await page.goto('/cards');
  await choose(page, 'Sort cards by mode', 'Price: high to low');
  await expect.poll(() => bodies.length).toBe(2);
  // `splice(0)` returns all bodies and empties the list, so each later check sees only its own
  // load. The first body belongs to the opening, the second to the new order.
  const [, sorted] = bodies.splice(0);

  // The page still sends its guess ahead, and learns from it that the guess is wrong by now.
  await page.reload();
  await expect(page.locator('a.tile').first()).toBeVisible();
  expect(bodies.splice(0)).toEqual([{ q: [] }, sorted]);
  await page.reload();
  await expect(page.locator('a.tile').first()).toBeVisible();
  expect(bodies.splice(0)).toEqual([sorted]);

  await page.goto('/cards?q=elf');
  await expect(page.locator('a.tile').first()).toBeVisible();
  // A link must not be preceded by the empty guess: there is one request, and it holds exactly one
  // condition.
  expect(bodies).toEqual([expect.objectContaining({ q: [expect.anything()] })]);
});

test('the page runs no script that was slipped into it', async ({ page, expectedErrors }) => {
  expectedErrors.push(/Content Security Policy/);
  await page.goto('/cards');
  await expect(page.locator('a.tile').first()).toBeVisible();
  const hasRun = await page.evaluate(() => {
    const script = Object.assign(document.createElement('script'), { text: 'window.ran = true' });
    document.body.append(script);
    // An inline script runs as soon as it is appended, if it is allowed to, so the answer is known
    // without waiting.
    return 'ran' in window;
  });
  expect(hasRun).toBe(false);
});
