/*
 * Reads the about, terms and privacy pages as a visitor, and expects plain notes where the
 * operator's details are not set.
 */
import { expect, expectAccessible, test } from '../support';

test.use({ reducedMotion: 'reduce' });

test('a visitor reads what Quivane is, its terms and its privacy policy', async ({ page }) => {
  await page.goto('/about');
  await expect(page.locator('app-about')).toContainText('No support address is set.');

  await page.goto('/terms');
  const terms = page.locator('app-about-terms article');
  await expect(terms).toContainText('(no operator is named)');
  await terms.getByRole('link', { name: 'Privacy Policy' }).click();
  await expect(page).toHaveURL('/privacy');
  await expect(page.locator('app-about-privacy address')).toContainText('no postal address');
  // Holds both for a page that is kept out of sight and for one that is removed.
  await expect(terms).toBeHidden();
  await expectAccessible(page, 'app-about-privacy');
});
