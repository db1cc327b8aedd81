/*
 * Scrolls down a page of numbered lines and checks that the footer stays in view and that a button
 * leads back to the first line by keyboard.
 */
import { expect, test } from '../support';

test('a natively scrolling page has its footer and its way back up', async ({ page }) => {
  await page.goto('/native-frame');
  await expect(page.getByText('Footer')).toBeInViewport();
  await page.getByText('Line 70').scrollIntoViewIfNeeded();
  await expect(page.getByText('Footer')).toBeInViewport();
  const hint = page.getByRole('button', { name: 'Scroll back' });
  await expect(hint).toBeInViewport();
  await hint.press('Enter');
  await expect(page.getByText('Line 0')).toBeInViewport();
});
