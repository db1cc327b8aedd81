/*
 * Opens the card picker from several buttons of a sample page and checks what it reports back in
 * the page's `output`. `open` starts each picker and waits for its rows; the tests then choose by
 * keyboard or by touch. One picker has to be closed before the next opens, since they are found by
 * the same locators.
 */
import type { Page } from '@playwright/test';
import { expect, expectAccessible, SIZES, test } from '../support';
import { button, settle } from '../support/account';
import { searchBar } from '../support/drivers';

/**
 * Locators look up their elements anew at each use, so `picker`, `rows` and `bar` from one call
 * also work for a picker opened later.
 */
async function open(page: Page, caller: string) {
  await button(page, caller).click();
  const picker = page.locator('qv-modal-card-picker');
  const rows = picker.locator('qv-virtual-list qv-card-list-item');
  await expect(rows.first()).toBeVisible();
  return { picker, rows, bar: searchBar(picker) };
}

async function press(page: Page, key: string, times = 1) {
  for (let count = 0; count < times; count++) await page.keyboard.press(key);
}

test('a keyboard alone chooses a card, and its cursor stays in view', async ({ page }) => {
  await page.goto('/card-picker');
  const { picker, rows, bar } = await open(page, 'Any card');
  await settle(page.locator('ion-modal'));
  await expect(bar.field).toBeFocused();
  await press(page, 'Enter');
  await bar.left();
  // As many steps up as down have to end on the first row, and both times at least nine tenths of
  // the active row must be in view.
  await press(page, 'ArrowDown', 30);
  await expect(picker.locator('.active')).toBeInViewport({ ratio: 0.9 });
  await press(page, 'ArrowUp', 30);
  await expect(rows.first()).toHaveClass(/active/);
  await expect(rows.first()).toBeInViewport({ ratio: 0.9 });

  await bar.submit('lightning bolt');
  await bar.left();
  await expect(rows).toHaveText([/Lightning Bolt/]);
  await press(page, 'ArrowDown');
  await press(page, 'Enter', 2);
  await expect(page.locator('output')).toHaveText(/foil \| Lightning Bolt$/);
});

test.describe('by touch', () => {
  test.use({ hasTouch: true, viewport: SIZES.phone });

  test('several cards of a zone are chosen, and a token in a typed quantity', async ({ page }) => {
    await page.goto('/card-picker');
    const { picker, rows, bar } = await open(page, 'Zone');
    // Rows 0, 9 and 10 make three chosen cards. They stay counted below even when the search finds
    // nothing.
    for (const position of [0, 9, 10]) await rows.nth(position).tap();
    await bar.type('zzz');
    await expect(picker).toContainText('No search results.');
    await expect(picker).toContainText('+ 2 more ...');
    await button(picker, 'Continue').tap();
    // Without this wait, the rows of the closing picker could be taken for those of the next.
    await expect(picker).toHaveCount(0);

    await open(page, 'Token');
    await expect(rows).toHaveCount(3);
    await bar.type('goblin');
    await rows.filter({ hasText: 'Goblin' }).first().tap();
    await expectAccessible(page, 'qv-modal-card-picker');
    await button(picker, 'Enter quantity').tap();
    // The typed 500 is more than can be had: `All` shows as pressed and the output begins with 10.
    await page.getByLabel('Amount').fill('500');
    await button(page, 'Okay').tap();
    await expect(button(picker, 'All')).toHaveAttribute('aria-pressed', 'true');
    await button(picker, 'Continue').tap();
    await expect(page.locator('output')).toHaveText(/^10 \| .*Goblin/);
  });

  test('an icon, a printing and a deletion are reported', async ({ page }) => {
    await page.goto('/card-picker');
    const { picker, rows } = await open(page, 'Icon');
    await rows.first().tap();
    // Each round finishes the picker that is already open and then opens the one for the next
    // round. `Continue` thus first answers `Icon`, opened above, and then `Printing`, while
    // `Delete` answers `Import`.
    for (const [control, outcome, next] of [
      ['Continue', /^[^|]+$/, 'Printing'],
      ['Continue', /^2 \| /, 'Import'],
      ['Delete', /^delete/, 'Any card'],
      ['Close', /^$/, ''],
    ] as const) {
      await button(picker, control).tap();
      await expect(page.locator('output')).toHaveText(outcome);
      if (next) await open(page, next);
    }
  });
});
