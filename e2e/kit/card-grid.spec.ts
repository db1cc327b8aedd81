/*
 * Measures the card grid in a real layout, mostly by comparing three counts of the tiles in a row
 * over many window widths. `perRow` takes the measurements inside the page and returns
 * differences, so one expected object fits any width. The other tests check single tiles: where
 * their prices lie and how they open.
 */
import type { Page } from '@playwright/test';
import { expect, expectAccessible, SIZES, test } from '../support';

/**
 * Divides evenly by each number from 1 to 10, so rows of those lengths leave no partly filled last
 * row to blur the count in `perRow`.
 */
const COUNT = 2520;
const WIDTHS = [320, 391, 600, 769, 993, 1200, 1441, 1920, 2600];

/** The tiles in a row: as drawn, as the list counts them for its height, and as the grid means them. */
function perRow(page: Page) {
  // The function runs in the browser, where the constants of this module don't exist, so the count
  // is handed over as an argument.
  return page.evaluate((count) => {
    const boxes = [...document.querySelectorAll('.item--visual')].map((item) =>
      item.getBoundingClientRect(),
    );
    const list = document.querySelector('qv-virtual-list')!.getBoundingClientRect();
    const column = document.querySelector('.master')!;
    // With no tile drawn yet, the defaults let the measuring finish with a mismatch instead of
    // throwing, and the poll tries again.
    const { top = 0, width = 0, height = 1 } = boxes[0] ?? {};
    const drawn = boxes.filter((box) => box.top === top).length;
    // The list's height gives away its own count: 2520 tiles of height 300 in a list 151,200 high
    // make 2520 * 300 / 151,200 = 5 in a row. A positive difference means that more tiles are
    // drawn than were counted.
    return {
      countedLess: drawn - Math.round((count * height) / list.height),
      meantLess: drawn - Number(document.querySelector('output')!.textContent),
      // Also tells that the grid has caught up with the window.
      fillsRow: Math.abs(column.clientWidth - drawn * (width + 10)) < 60,
    };
  }, COUNT);
}

for (const size of ['tiny', 'small', 'medium', 'large']) {
  test(`the list counts the tiles that a row shows, in ${size} columns`, async ({ page }) => {
    // Each test measures 15 layouts, nine widths undocked and six docked, which takes more than
    // the usual time limit.
    test.slow();
    // Hundreds of drawn images would only slow the measuring down.
    await page.route('**/api/images/**', (route) => route.fulfill({ path: 'public/icon.svg' }));
    await page.setViewportSize(SIZES.desktop);
    await page.goto(`/shell/grid?count=${COUNT}`);
    await page.getByRole('button', { name: size }).click();

    for (const docked of [false, true]) {
      if (docked) {
        await page.locator('qv-card-block').first().click();
        await expect(page.locator('.master.docked')).toBeVisible();
      }
      for (const width of WIDTHS.filter((width) => !docked || width > 768)) {
        await page.setViewportSize({ width, height: 900 });
        await expect
          .poll(() => perRow(page), { message: `${width} px, docked: ${docked}`, timeout: 30_000 })
          .toEqual({ countedLess: 0, meantLess: 0, fillsRow: true });
      }
    }
  });
}

test('tiles show their images, with prices below them, and open by keyboard', async ({ page }) => {
  await page.goto('/shell/grid');
  const tile = page.locator('qv-card-block').nth(1);
  await expect(tile.locator('img')).toHaveCSS('opacity', '1');
  await expect(tile.locator('qv-card-price').first()).toContainText(/\$\d+\.\d\d/);
  const picture = (await tile.locator('img').boundingBox())!;
  const prices = (await tile.locator('qv-card-block-prices').boundingBox())!;
  expect(prices.y).toBeGreaterThanOrEqual(picture.y + picture.height);

  await tile.getByRole('button').press('Enter');
  await expect(page).toHaveURL(/detail:cards\/1/);
  await expect(tile.getByRole('button')).toHaveAttribute('aria-current', 'true');
  await expectAccessible(page);
});

test('two prices and a ribbon stay below the smallest image', async ({ page }) => {
  await page.setViewportSize(SIZES.phone);
  await page.goto('/shell/grid');
  await page.getByRole('button', { name: 'tiny' }).click();
  // Waits until the grid has left two tiles a row, or the old layout could be measured.
  await expect(page.locator('output')).not.toHaveText('2');
  // Needs a tile with a ribbon and two adjacent prices, the tallest case asked for here.
  const tile = page
    .locator('qv-card-block:has(.ribbon):has(qv-card-price + qv-card-price)')
    .first();
  await expect(tile.locator('qv-card-price').last()).toContainText(/\d/);
  const picture = (await tile.locator('img').boundingBox())!;
  const prices = (await tile.locator('qv-card-block-prices').boundingBox())!;
  expect(prices.y).toBeGreaterThanOrEqual(picture.y + picture.height);
});
