/*
 * Checks the rows and tiles that show a card, each sample found by its id on one page. The
 * `output` element tells which action was reported, so an empty one shows that a click on an inner
 * control did not reach the row or tile around it.
 */
import { expect, expectAccessible, test } from '../support';

test.beforeEach(async ({ page, expectedErrors }) => {
  // Has to be listed before the page loads, as the missing image can fail during loading.
  expectedErrors.push(/lost\.jpg/);
  await page.goto('/card-pieces');
});

test('a row shows what the page gives instead of its own lines', async ({ page }) => {
  // `innerText` leaves out what CSS hides, while the default `textContent` would include it.
  await expect(page.locator('#replaced')).toHaveText(/^\s*Own text\s+Own second line\s*$/, {
    useInnerText: true,
  });
  await expect(page.locator('#replaced qv-card-symbol')).toBeHidden();
  await expect(page.locator('#plain qv-card-name')).toBeVisible();

  await page.locator('#plain img').click();
  await expect(page.locator('output')).toBeEmpty();
  await page.locator('#plain qv-card-name').click();
  await expect(page.locator('output')).toHaveText('row');
  await expectAccessible(page);
});

test('a row slides to the side that has options, by a drag and by a call', async ({ page }) => {
  const row = page.locator('#sliding');
  const option = row.getByText('Delete');
  await expect(row.locator('ion-item-options')).toHaveCount(1);
  await row.getByRole('button', { name: 'Options' }).click();
  await option.click();
  await expect(page.locator('output')).toHaveText('delete');
  // The event goes straight to the button, without the checks for a clear view that a row slid
  // aside may not pass.
  await row.getByRole('button', { name: 'Options' }).dispatchEvent('click');
  await expect(option).toBeHidden();

  const { x, y } = (await row.boundingBox())!;
  await page.mouse.move(x + 220, y + 30);
  await page.mouse.down();
  // Moves 140 pixels to the left in eight steps, so that the gesture sees a movement and not a
  // single jump.
  await page.mouse.move(x + 80, y + 30, { steps: 8 });
  await page.mouse.up();
  await expect(option).toBeVisible();
});

test('the buttons of a tile count without opening it, and can wait for the pointer', async ({
  page,
}) => {
  await page.locator('#counter').getByLabel('Increase quantity').click();
  await expect(page.locator('#counter .ribbon')).toHaveText('6');
  await expect(page.locator('#counter .remainder')).toHaveText('+2');
  await expect(page.locator('output')).toBeEmpty();

  await expect(page.locator('#hover .bar')).toHaveCount(0);
  await page.locator('#hover').hover();
  await expect(page.locator('#hover .bar')).toBeVisible();
});
