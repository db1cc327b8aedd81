/*
 * Drives the card viewer and the action menus in a browser and checks what comes out of them: a
 * downloaded record, a posted sell order, an image on the clipboard, computed styles. The viewer
 * tests start from `openViewer`, whose locator is looked up afresh at each use, so it can also
 * show that the viewer is gone. The sell order runs twice, once per user agent, against a
 * catalogue answer that is changed on its way to the page.
 */
import { readFile } from 'node:fs/promises';
import type { Page } from '@playwright/test';
import type { Card } from '#cards/core/pure';
import { expect, SIZES, test } from '../support';
import { button } from '../support/account';
import { saveBinder } from '../support/binders';
import { findCards, tilesOf } from '../support/catalogue';
import { rememberSignIn } from '../support/deck-owner';
import { actionMenu } from '../support/drivers';

async function openViewer(page: Page) {
  await page.goto('/cards?q=Delver of Secrets');
  await tilesOf(page).first().click();
  await page.locator('qv-card-picture').getByLabel('View full image').first().click();
  return page.locator('qv-modal-card-image-viewer');
}

test.use({ reducedMotion: 'reduce' });

test('the viewer turns a card over, keeps open under its menus, and closes beside the card', async ({
  page,
}) => {
  const viewer = await openViewer(page);
  const back = viewer.locator('.face.back');
  // While inert, the back is out of reach of the keyboard and of screen readers.
  await expect(back).toHaveAttribute('inert');
  // Without the mouse, since the buttons fade when they are left alone.
  await button(viewer, 'Flip').dispatchEvent('click');
  await expect(back).not.toHaveAttribute('inert');

  await button(viewer, 'Card actions').dispatchEvent('click');
  await actionMenu(page).choose('Download');
  // Not awaited yet: the download starts with the next choice, and a wait begun after that could
  // miss it.
  const saving = page.waitForEvent('download');
  await actionMenu(page).choose('Save as JSON');
  const record = JSON.parse(await readFile(await (await saving).path(), 'utf8'));
  // Delver of Secrets has two faces, hence the layout; the undefined demands a record without
  // prices.
  expect([record.layout, record.prices]).toEqual(['transform', undefined]);

  await expect(viewer).toBeVisible();
  await page.mouse.click(5, 5);
  await expect(viewer).toHaveCount(0);
});

for (const [name, viewport] of Object.entries(SIZES)) {
  test(`on a ${name} the viewer fills the window, so that only it decides on closing`, async ({
    page,
  }) => {
    await page.setViewportSize(viewport);
    const viewer = await openViewer(page);
    // Spreading `viewport` adds its width and height, so the box must start at 0, 0 and measure
    // the same as the window.
    await expect.poll(() => viewer.boundingBox()).toEqual({ x: 0, y: 0, ...viewport });
    await expect(button(viewer, 'Flip')).toBeInViewport({ ratio: 1 });
    await page.keyboard.press('Escape');
    await expect(viewer).toHaveCount(0);
  });
}

for (const [where, userAgent] of [
  ['a browser', undefined],
  ['a shell, over the form bridge', 'Mozilla/5.0 Electron/1.0'],
]) {
  // `test.use` holds for its whole group, so each round needs a group of its own to have its own
  // user agent.
  test.describe(() => {
    test.use({ userAgent });

    test(`a sell order reaches the vendor from ${where}`, async ({ page, context, server }) => {
      const account = await server.signUp();
      const [abrade] = await findCards(server, 'name=Abrade');
      const id = await saveBinder(server, account, [[abrade!, 2]]);
      await rememberSignIn(context, account);
      // The sample catalogue knows no vendor's products.
      await page.route(/api\/cards\/?(\?|$)/, async (route) => {
        // The server's real answer is kept except for the product id, which becomes 7 on each
        // card.
        const json = (await (await route.fetch()).json()) as { docs: Card[] };
        for (const card of json.docs) card.cardkingdom_id = 7;
        await route.fulfill({ json });
      });
      // Set on the context, so that it also covers a tab which the order may open. The empty
      // answer keeps the test off the real shop.
      await context.route('https://www.cardkingdom.com/**', (route) => route.fulfill({ body: '' }));
      const urls: string[] = [];
      context.on('request', (request) => urls.push(request.url()));

      await page.goto(`/collection/${id}(detail:collection/binder-tools/${id})`);
      await expect(page.locator('app-binder-tile')).toBeVisible();
      await button(page, 'Buy all').click();
      const posted = context.waitForEvent('request', (request) =>
        request.url().startsWith('https://www.cardkingdom.com/sellcart/load_json'),
      );
      await actionMenu(page).choose('Sell on Card Kingdom');
      // The 7 comes from the changed catalogue answer, the 2 from the copies in the binder.
      expect((await posted).postDataJSON()).toEqual({
        json: '{"contents":[{"id":7,"qty":2}]}',
        po_origin: '1',
        source: '',
      });
      // The shell must send its form through the bridge, and the browser, whose `userAgent` is
      // undefined, must not.
      expect(urls.some((url) => url.includes('/api/forms/submit'))).toBe(!!userAgent);
      // A handler may still be busy when the test ends, and its error would then fail the test.
      await page.unrouteAll({ behavior: 'ignoreErrors' });
    });
  });
}

test('an image that is no PNG still reaches the clipboard', async ({ page, context }) => {
  await context.grantPermissions(['clipboard-read', 'clipboard-write']);
  await button(await openViewer(page), 'Card actions').dispatchEvent('click');
  await actionMenu(page).choose('Download');
  await actionMenu(page).choose('Copy image to clipboard');
  // Runs inside the page, so it can use nothing from the test around it. Without a PNG on the
  // clipboard it returns 0, which keeps the poll going until the copy has arrived.
  const copiedWidth = async () => {
    const [item] = await navigator.clipboard.read();
    if (!item?.types.includes('image/png')) return 0;
    return (await createImageBitmap(await item.getType('image/png'))).width;
  };
  await expect.poll(() => page.evaluate(copiedWidth)).toBeGreaterThan(400);
});

test('the menus of iPhones hide the page below them', async ({ page }) => {
  await page.goto('/cards?ionic:mode=ios');
  await button(page, 'Sort cards by mode: Name').click();
  const menu = page.locator('.action-sheet-translucent .action-sheet-group').first();
  await expect(menu).toHaveCSS('backdrop-filter', 'none');
  // A computed colour with an alpha below 1 reads `rgba(…)`, so this pattern demands an opaque
  // background.
  await expect(menu).toHaveCSS('background-color', /^rgb\(/);
});
