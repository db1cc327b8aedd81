/*
 * Checks the quantity control and the badge that explains a missing copy. The first number in
 * `output` is the quantity; the others must stay as they are whatever is pressed.
 */
import { expect, expectAccessible, test } from '../support';

test.beforeEach(({ page }) => page.goto('/quantities'));

test('steps by mouse and keyboard, and never taps the row around it', async ({ page }) => {
  const control = page.locator('#limited');
  const add = control.getByRole('button', { name: 'Increase quantity' });
  await add.focus();
  await page.keyboard.press('Enter');
  await expect(add).toBeDisabled();
  // At its limit the button keeps the focus though disabled, so the second Enter does nothing: 3
  // becomes 4 and stays 4. The double click then takes off two.
  await expect(add).toBeFocused();
  await page.keyboard.press('Enter');
  await expect(page.locator('output')).toHaveText('4 10 0');

  await control.getByRole('button', { name: 'Decrease quantity' }).dblclick();
  await expect(page.locator('output')).toHaveText('2 10 0');
  await expectAccessible(page);
});

for (const gesture of ['hover', 'click'] as const) {
  test(`the badge explains itself on ${gesture}`, async ({ page }) => {
    // The gesture's name picks the locator's method, so both ways run the same checks.
    await page.getByRole('button', { name: '3, owned, missing' })[gesture]();
    await expect(
      page.getByText('You need 1 more copy of Starling Pact for this deck.'),
    ).toBeVisible();
    await expect(page.getByRole('group', { name: 'Decks' })).toContainText('Nine Small Fires');
    await expect(page.locator('output')).toHaveText('3 10 0');
  });
}
