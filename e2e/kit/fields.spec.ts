/*
 * Takes a date field through choosing, resetting and clearing, and compares the text in the field
 * with the value in `output`. The time zone matters: Auckland is 13 hours ahead in December, so
 * its midnight of the 13th is 11:00 on the 12th in universal time, and a mix-up of the two would
 * show.
 */
import { expect, expectAccessible, test } from '../support';

// There it is the next day already.
test.use({ timezoneId: 'Pacific/Auckland' });

test('a date is chosen, reset and cleared, in universal days', async ({ page }) => {
  await page.goto('/fields?ionic:animated=false');
  const field = page.getByRole('textbox', { name: 'Date added' });
  const press = (name: string | RegExp) => page.getByRole('button', { name }).click();
  const open = async () => {
    // A calendar that is still closing has the same buttons, so it must be gone first.
    await expect(page.getByRole('dialog')).toBeHidden();
    await press('Open calendar');
    await expect(page.locator('ion-datetime')).toHaveClass(/datetime-ready/);
  };
  await expect(field).toHaveValue('Dec 30, 2024');
  await expectAccessible(page);

  await open();
  await press(/December 12/);
  await press('Close');
  await expect(field).toHaveValue('Dec 30, 2024');

  await open();
  await press(/December 13/);
  await press('Done');
  await expect(field).toHaveValue('Dec 13, 2024');
  await expect(page.locator('output')).toHaveText(/^2024-12-13T.*Z$/);

  await open();
  await press('Reset');
  await press('Close');
  // `Reset` empties the field here, yet the output keeps the date chosen before.
  await expect(field).toHaveValue('');
  await expect(page.locator('output')).toHaveText(/^2024-12-13/);

  await open();
  await expect(page.getByRole('button', { name: 'Clear date' })).toBeDisabled();
  await press(/^Today$/);
  await press('Done');
  await expect(page.locator('output')).not.toHaveText(/^2024/);

  await open();
  await press('Clear date');
  await expect(page.locator('output')).toBeEmpty();
});
