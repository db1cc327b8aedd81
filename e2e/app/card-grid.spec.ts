import type { Page } from '@playwright/test';
import { expect, SIZES, test } from '../support';
import { findCards, isCardSearch, storeBinder, storeState, tilesOf } from '../support/catalogue';

/** One page of results. Every number of columns up to ten makes another number of rows of it. */
const COUNT = 50;
const WIDTHS = [320, 391, 600, 769, 993, 1200, 1441, 1920, 2600];

const storeColumnSize = (page: Page, size: string) =>
  storeState(page, 'master-detail-ui-store', [[['columnSize'], size]]);

/** Compares the tiles that are drawn in a row with what the list counts for its height. */
function measure(page: Page) {
  return page.locator('app-card-results qv-virtual-list').evaluate((list, count) => {
    const boxes = [...list.querySelectorAll('.item--visual')].map((item) =>
      item.getBoundingClientRect(),
    );
    const { top = 0, width = 0, height = 1 } = boxes[0] ?? {};
    const drawn = boxes.filter((box) => box.top === top).length;
    return {
      spareRows: Math.round(list.clientHeight / height) - Math.ceil(count / drawn),
      // Also tells that the grid has caught up with the window.
      fillsRow: Math.abs(list.closest('.master')!.clientWidth - drawn * (width + 10)) < 60,
    };
  }, COUNT);
}

for (const [size, base] of Object.entries({ tiny: 120, small: 190, medium: 220, large: 245 })) {
  test(`the list counts the tiles that a row shows, in ${size} columns`, async ({ page }) => {
    await storeColumnSize(page, size);
    // Drawn images would only slow the measuring down.
    await page.route('**/api/images/**', (route) => route.fulfill({ path: 'public/icon.svg' }));
    // The second page never comes.
    await page.route(
      (url) => isCardSearch(url) && url.searchParams.get('page') === '2',
      () => undefined,
    );
    await page.goto('/cards?q=t:creature');
    await expect(page.locator(`.columns-${base}`)).toBeVisible();

    for (const docked of [false, true]) {
      if (docked) {
        await tilesOf(page).first().click();
        await expect(page.locator('.master.docked')).toBeVisible();
      }
      for (const width of WIDTHS.filter((width) => !docked || width > 768)) {
        await page.setViewportSize({ width, height: 900 });
        await expect
          .poll(() => measure(page), { message: `${width} px, docked: ${docked}` })
          .toEqual({ spareRows: 0, fillsRow: true });
      }
    }
  });
}

test('two prices and a ribbon stay below the image, however small', async ({ page, server }) => {
  const cards = await findCards(server, '~name=Goblin');
  await storeBinder(
    page,
    cards.map((card) => [card, 3]),
  );
  await storeColumnSize(page, 'tiny');
  await page.setViewportSize(SIZES.phone);
  await page.goto('/cards?q=goblin');
  const tile = page
    .locator('qv-card-block:has(.ribbon):has(qv-card-price + qv-card-price)')
    .first();
  await expect(tile.locator('img')).toHaveCSS('opacity', '1');
  await expect(tile.locator('qv-card-price').last()).toContainText(/\d/);
  const gap = await tile.evaluate((block) => {
    const box = (selector: string) => block.querySelector(selector)!.getBoundingClientRect();
    return box('qv-card-block-prices').top - box('img').bottom;
  });
  expect(gap).toBeGreaterThanOrEqual(0);
});
