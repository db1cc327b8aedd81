/*
 * Scrolls long lists and checks which items exist in the page and where they stand. `scrollTo`
 * moves the list, and `layout` reports the first and last live item together with the place of one
 * chosen item. Rows are 60 px high, and about ten more are kept live on either side of the visible
 * ones. The tests poll `layout`, since the list updates some time after a scroll or a resize.
 */
import type { Page } from '@playwright/test';
import { expect, test } from '../support';

const scrollTo = (page: Page, top: number, scroller = 'main') =>
  page.locator(scroller).evaluate((element, y) => element.scrollTo(0, y), top);

/** The first and the last live item, and where `item` stands in the viewport of the list. */
const layout = (page: Page, item: number) =>
  page.locator('main').evaluate((main, wanted) => {
    const rows = Array.from(main.querySelectorAll('.row'));
    const numbers = rows.map((row) => Number(row.textContent.replace('Item', '')));
    const box = rows[numbers.indexOf(wanted)]?.getBoundingClientRect();
    // An item that isn't live has no box, so `at` stays undefined and the poll goes on.
    const at = box && [box.left, box.top - main.getBoundingClientRect().top];
    return { live: [numbers[0], numbers.at(-1)], at };
  }, item);

for (const sizes of ['given', 'measured']) {
  test(`rows of ${sizes} height stand where they would in a plain list`, async ({ page }) => {
    await page.goto(`/virtual-list?count=100000&${sizes}`);
    await expect.poll(() => layout(page, 0)).toEqual({ live: [0, 17], at: [0, 200] });
    await scrollTo(page, 3_000_200);
    // The list starts 200 px down, so item 50,000 stands at 200 + 50,000 × 60 = 3,000,200, just
    // where the scroller is.
    await expect.poll(() => layout(page, 50_000)).toEqual({ live: [49_990, 50_020], at: [0, 0] });
    await scrollTo(page, 7_000_000);
    // The scroll goes beyond the end and stops there, so the last row fills the last 60 of 600 px
    // and starts at 540.
    await expect.poll(() => layout(page, 99_999)).toEqual({ live: [99_980, 99_999], at: [0, 540] });

    await page.getByRole('button', { name: 'Shorten' }).click();
    // The shortened list has 30 rows, far less than the old scroll position; the list has to show
    // its new end, not a void.
    await expect.poll(() => layout(page, 29)).toEqual({ live: [10, 29], at: [0, 540] });
  });

  test(`a grid of ${sizes} cells follows its width`, async ({ page }) => {
    await page.setViewportSize({ width: 1050, height: 800 });
    await page.goto(`/virtual-list?grid&${sizes}`);
    await expect(page.getByText('Item 0')).toBeVisible();
    await scrollTo(page, 3200);
    // At 1050 px five cells of 200 px fit. Item 252 = 50 × 5 + 2 is in row 50 and column 2, hence
    // 400 px from the left.
    await expect.poll(() => layout(page, 252)).toEqual({ live: [200, 350], at: [400, 0] });
    await page.setViewportSize({ width: 450, height: 800 });
    // Two columns remain, and row 50 stays at the top: 101 = 50 × 2 + 1 is its second cell.
    await expect.poll(() => layout(page, 101)).toEqual({ live: [80, 140], at: [200, 0] });
  });
}

test('cells stay in their rows until the list has taken up a new width', async ({ page }) => {
  await page.setViewportSize({ width: 1050, height: 800 });
  await page.goto('/virtual-list?grid');
  await expect(page.getByText('Item 0')).toBeVisible();
  await scrollTo(page, 3200);
  await expect.poll(() => layout(page, 252)).toEqual({ live: [200, 350], at: [400, 0] });
  const places = await page.getByText('Item 252').evaluate((cell) => {
    const main = cell.closest('main')!;
    // All widths are tried within one script, before the list can hear of them. Reading the box
    // forces a layout each time, and the cell must not wrap into another row.
    return [1050, 450, 1450].map((width) => {
      main.style.width = `${width}px`;
      const { left, top } = cell.getBoundingClientRect();
      return [left, top - main.getBoundingClientRect().top];
    });
  });
  expect(places).toEqual([1, 2, 3].map(() => [400, 0]));
});

test('a list that scrolls by itself is virtual too', async ({ page }) => {
  await page.goto('/virtual-list?own');
  await expect.poll(() => layout(page, 0)).toEqual({ live: [0, 20], at: [0, 0] });
  await scrollTo(page, 3000, 'qv-virtual-list');
  await expect.poll(() => layout(page, 50)).toEqual({ live: [40, 70], at: [0, 0] });
});

test('the place is kept over a refresh and while the page is hidden', async ({ page }) => {
  await page.goto('/virtual-list?grid&count=700');
  await expect(page.getByText('Item 0')).toBeVisible();
  await scrollTo(page, 3200);
  // Seven columns fit here, so item 350 = 50 × 7 starts row 50, which 3200 px brings to the top.
  const place = { live: [280, 490], at: [0, 0] };
  for (const name of ['Next page', 'Hide or show', 'Hide or show']) {
    await page.getByRole('button', { name }).click();
  }
  // 6480 px are 108 rows, while the first 700 items need 100. So the new items have arrived before
  // the place is checked.
  await expect(page.locator('qv-virtual-list')).toHaveCSS('height', '6480px');
  await expect.poll(() => layout(page, 350)).toEqual(place);
});
