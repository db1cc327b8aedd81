/*
 * Takes the select box through choosing several items or one, adding items in a panel and loading
 * further pages. Each test opens a dialog by the field's button, whose name also lists the chosen
 * items and so shows what was written. `open` returns only when the dialog is ready for keys and
 * clicks.
 */
import type { Page } from '@playwright/test';
import { expect, expectAccessible, test } from '../support';
import { selectable } from '../support/drivers';

/**
 * `exact` applies to strings only; a pattern such as `/^Sets/` also matches the longer names that
 * list a selection.
 */
const button = (page: Page, name: string | RegExp) =>
  page.getByRole('button', { name, exact: true });

/** Opens a select box and waits until its dialog has arrived and taken the focus. */
async function open(page: Page, field: RegExp) {
  // Not awaited here on purpose: the listener has to be in place before the click, as the event is
  // sent just once, and awaiting it first would wait for ever.
  const presented = page.evaluate(
    () =>
      new Promise<void>((done) =>
        addEventListener('ionModalDidPresent', () => done(), { once: true }),
      ),
  );
  await button(page, field).click();
  await presented;
}

test.beforeEach(({ page }) => page.goto('/select-box'));

test('several items of any group are written on OK, and dropped on closing', async ({ page }) => {
  await open(page, /^Sets/);
  await page.getByRole('checkbox', { name: 'Ninth Door 3 [s3]' }).click();
  // There are items numbered up to at least 599, but only those near the view may be in the
  // document.
  expect(await page.getByRole('checkbox').count()).toBeLessThan(40);
  await expectAccessible(page);
  await page
    .locator('ion-content')
    .evaluate((content: HTMLIonContentElement) => content.scrollToBottom(0));
  // The hint must leave the last row free.
  await expect(button(page, 'Scroll back')).toBeVisible();
  await page.getByRole('checkbox', { name: 'Starling 599' }).click();
  await button(page, 'OK').click();
  await expect(page.locator('output')).toHaveText('s3 s599');
  // The old dialog has to be gone, or its controls could be found instead of those of the next.
  await expect(page.locator('ion-modal')).toHaveCount(0);

  await open(page, /^Sets: Ninth Door 3, Starling 599/);
  // The cleared selection is dropped because the dialog is left by `Close`, so the set is still
  // checked when it opens again.
  await button(page, 'Clear').click();
  await selectable(page.locator('body')).filter('no such set');
  await expect(page.getByText('No items found.')).toBeVisible();
  await button(page, 'Close').click();
  await expect(page.locator('ion-modal')).toHaveCount(0);

  await open(page, /^Sets: Ninth Door 3, Starling 599/);
  await expect(page.getByRole('checkbox', { name: 'Ninth Door 3 [s3]' })).toBeChecked();
});

test('one item is chosen with the keyboard', async ({ page }) => {
  await expect(button(page, /^Currency/)).toBeDisabled();
  await open(page, /^Latest set: Ninth Door 0/);
  // Starts from the chosen item, `Ninth Door 0`. One step down is `Ninth Door 3`, so the rows
  // don't simply follow the numbers.
  await page.getByRole('radio', { checked: true }).focus();
  await page.keyboard.press('ArrowDown');
  await page.keyboard.press('Space');
  // With a single choice, picking the item closes the dialog without `OK`.
  await expect(page.locator('ion-modal')).toHaveCount(0);
  await expect(button(page, 'Latest set: Ninth Door 3')).toBeVisible();
});

test('the arrow keys lead from the search bar to the items and back', async ({ page }) => {
  await open(page, /^Sets/);
  await page.getByRole('searchbox').press('ArrowDown');
  await expect(page.getByRole('checkbox').first()).toBeFocused();
  await page.keyboard.press('ArrowUp');
  await expect(page.getByRole('searchbox')).toBeFocused();
});

test('items are added in a panel', async ({ page }) => {
  await open(page, /^Words/);
  await button(page, 'Edit ward').click();
  await expect(button(page, 'Save ward')).toBeVisible();
  await button(page, 'Back').click();
  await button(page, 'Add').click();
  await button(page, 'Save').click();
  // A list of texts has to match in number and order, so the new `ward` must come last and just
  // once.
  await expect(page.getByRole('checkbox')).toHaveText(['haste', 'flying', 'trample', 'ward']);
});

test('the end of the list asks for one page after another', async ({ page }) => {
  await open(page, /^Pages/);
  // One jump reaches only the end of what has been loaded so far. Each try goes to the new end and
  // asks for more, until at least 90 items are there.
  await expect(async () => {
    await page
      .locator('ion-content')
      .evaluate((content: HTMLIonContentElement) => content.scrollToBottom(0));
    expect(await page.getByRole('radio').count()).toBeGreaterThanOrEqual(90);
  }).toPass();
});
