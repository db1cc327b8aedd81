/*
 * Types two searches into the quick search and checks the exact names and their order, where `gi
 * gr` finds `Giant Growth` by word beginnings.
 */
import { expect, test } from '../support';

test('the quick search answers each term from a real worker', async ({ page }) => {
  await page.goto('/quick-search');
  await page.getByLabel('Card name').fill('bolt');
  await expect(page.getByRole('listitem')).toHaveText(['Firebolt', 'Lightning Bolt']);
  await page.getByLabel('Card name').fill('gi gr');
  await expect(page.getByRole('listitem')).toHaveText(['Giant Growth']);
});
