import { expect, SIZES, test } from '../support';
import { tilesOf } from '../support/catalogue';

test('a card outlasts the start-up work and a turn of the screen, and back leads out', async ({
  page,
}) => {
  await page.setViewportSize(SIZES.phone);
  const addresses: string[] = [];
  page.on('framenavigated', (frame) => addresses.push(frame.url()));
  // The question for announcements is the last thing that a start does.
  const started = page.waitForRequest(/content\/announcements/, { timeout: 60_000 });
  await page.goto('/cards?q=goblin');
  await page.locator('startup-initializer').waitFor({ state: 'attached' });
  await tilesOf(page).first().dispatchEvent('click');
  const detail = await page.locator('ion-modal qv-template-detail').elementHandle();
  await started;
  await expect(page.locator('startup-initializer')).toHaveCount(0);
  await expect(page.locator('ion-modal')).toBeVisible();

  await page.setViewportSize(SIZES.desktop);
  const panel = page.locator('.detail.docked qv-template-detail');
  expect(await panel.evaluate((now, before) => now === before, detail)).toBe(true);

  await page.goBack();
  await expect(page).toHaveURL('/cards?q=goblin');
  await expect(page.locator('ion-modal, qv-template-detail')).toHaveCount(0);
  expect(addresses.filter((address) => address.includes('loader'))).toEqual([]);
});
