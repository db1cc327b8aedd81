/*
 * Works through the sample page for card menus: the image viewer, downloads, the clipboard, a sell
 * order and a list that loads on. Requests to the vendor are caught by `catchForm`, which has to
 * be in place before the page sends its form. What leaves the page is then read back from the
 * saved file, the posted fields or the clipboard, not just from a message on the screen.
 */
import { readFile } from 'node:fs/promises';
import type { BrowserContext, Page } from '@playwright/test';
import { expect, expectAccessible, SIZES, test } from '../support';
import { choose } from '../support/catalogue';

/**
 * Exact names keep `View` from also matching `View and stay`.
 */
const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true });
const viewerOf = (page: Page) => page.locator('qv-modal-card-image-viewer');

/** Plays the vendor, and resolves to the form that reaches it. */
async function catchForm(context: BrowserContext) {
  const posted = Promise.withResolvers<{ path: string; fields: object }>();
  // Anything sent to the vendor's host is answered here, so no order leaves the test. Only a POST
  // settles the promise, and after the first one further calls of `resolve` do nothing.
  await context.route('https://www.cardkingdom.com/**', (route) => {
    const request = route.request();
    if (request.method() === 'POST') {
      posted.resolve({ path: new URL(request.url()).pathname, fields: request.postDataJSON() });
    }
    return route.fulfill({ body: 'Thanks' });
  });
  // The promise is wrapped in an object because an async function that returned it bare would wait
  // for it. The caller would then hang before it could click the button that sends the form.
  return { posted: posted.promise };
}

test('the viewer turns a card over, keeps open under its menus, and closes beside the card', async ({
  page,
}) => {
  await page.goto('/card-menus?layout=transform');
  await button(page, 'View').click();
  const back = viewerOf(page).locator('.face.back');
  await expect(back).toHaveAttribute('inert');
  await viewerOf(page).locator('.picture').first().hover();
  await button(page, 'Flip').click();
  await expect(back).not.toHaveAttribute('inert');

  await button(page, 'Card actions').click();
  await button(page, 'Download').click();
  // The wait starts before the click, since a download that begins earlier would go unnoticed.
  const saving = page.waitForEvent('download');
  await button(page, 'Save as JSON').click();
  const record = JSON.parse(await readFile(await (await saving).path(), 'utf8'));
  expect([record.layout, record.prices]).toEqual(['transform', undefined]);
  // The sheets have to be gone first, or the click in the corner below could land on one of them
  // instead of the viewer.
  await expect(page.locator('ion-action-sheet')).toHaveCount(0);

  await expect(viewerOf(page)).toBeVisible();
  await page.mouse.click(5, 5);
  await expect(viewerOf(page)).toHaveCount(0);
});

for (const [name, viewport] of Object.entries(SIZES)) {
  test(`on a ${name} the viewer fills the window, so that only it decides on closing`, async ({
    page,
  }) => {
    await page.setViewportSize(viewport);
    await page.goto('/card-menus?layout=transform');
    await button(page, 'View and stay').click();
    // The box has to equal the window itself, from its origin to its full width and height, so no
    // strip beside the viewer can take a click.
    await expect.poll(() => viewerOf(page).boundingBox()).toEqual({ x: 0, y: 0, ...viewport });
    await expect(button(page, 'Flip')).toBeInViewport({ ratio: 1 });
    await page.keyboard.press('Escape');
    await expect(viewerOf(page)).toHaveCount(0);
  });
}

for (const [where, userAgent] of [
  ['a browser', undefined],
  ['a shell, over the form bridge', 'Mozilla/5.0 Electron/1.0'],
]) {
  // `test.use` applies to a whole group and can't be called inside a test, so each user agent gets
  // its own group. `undefined` keeps the browser's default.
  test.describe(() => {
    test.use({ userAgent });

    test(`a sell order reaches the vendor from ${where}`, async ({ page, context }) => {
      const { posted } = await catchForm(context);
      const urls: string[] = [];
      context.on('request', (request) => urls.push(request.url()));
      await page.goto('/card-menus');
      await button(page, 'Sell').click();
      await button(page, 'Sell on Card Kingdom').click();
      expect(await posted).toEqual({
        path: '/sellcart/load_json',
        fields: { json: '{"contents":[{"id":7,"qty":2}]}', po_origin: '1', source: '' },
      });
      // With the Electron user agent the form has to go through the bridge, and in a browser it
      // must not.
      expect(urls.some((url) => url.includes('/api/forms/submit'))).toBe(!!userAgent);
      // The name has to arrive as text: parsed as markup, it would leave no cell with this name.
      await expect(page.getByRole('cell', { name: '<img src=x onerror=alert(1)>' })).toBeVisible();
    });
  });
}

test('a list loads on as it is scrolled, and its controls work by keyboard', async ({ page }) => {
  await page.setViewportSize(SIZES.phone);
  await page.goto('/card-menus');
  const rows = page.locator('qv-infinite-scroll qv-card-list-item');
  await expect(rows).toHaveCount(12);
  await expectAccessible(page);

  await button(page, 'Creatures').press('Enter');
  await expect(page.locator('output')).toHaveText('header');
  await choose(page, 'Metric', 'Price +/-');
  await expect(page.getByRole('button', { name: 'Metric: Price +/-' })).toBeAttached();

  // Reaching the last of the 12 rows brings in 12 more.
  await rows.last().scrollIntoViewIfNeeded();
  await expect(rows).toHaveCount(24);
});

test("a set's checklist is written from the catalogue's cards and prices", async ({
  page,
  context,
}) => {
  await context.grantPermissions(['clipboard-read', 'clipboard-write']);
  await page.goto('/card-menus?layout=transform');
  await button(page, 'Set menu').click();
  await button(page, 'Download checklist').click();
  // The message is awaited first, so that the clipboard isn't read before it is written.
  await expect(page.locator('ion-toast')).toContainText('Copied to clipboard.');
  const text = await page.evaluate(() => navigator.clipboard.readText());
  // The `m` flag lets `^` match at any line, so the card may stand anywhere in the list, as in
  // `Delver of Secrets x (51) [$1.25]`.
  expect(text).toMatch(/^Delver of Secrets .* \(\d+\) \[\$\d+\.\d\d\]/m);
});

test('an image that is no PNG still reaches the clipboard', async ({ page, context }) => {
  await context.grantPermissions(['clipboard-read', 'clipboard-write']);
  await page.goto('/card-menus');
  await button(page, 'Card menu').click();
  await button(page, 'Download').click();
  await button(page, 'Copy image to clipboard').click();
  await expect(page.locator('ion-toast')).toContainText('Image copied to clipboard.');
  // `getType` rejects if the clipboard holds no PNG, and decoding the image shows that the data is
  // whole and not just labelled as one.
  const width = await page.evaluate(async () => {
    const [item] = await navigator.clipboard.read();
    return (await createImageBitmap(await item!.getType('image/png'))).width;
  });
  expect(width).toBeGreaterThan(400);
});
