/*
 * Changes the storage from two tabs and reloads both at once, to show that neither write is lost
 * or overwrites the other.
 */
import { expect, test } from '../support';

test('two tabs that are reloaded right after a change both keep it', async ({ page, context }) => {
  const other = await context.newPage();
  const tabs = { burn: page, elves: other };
  for (const tab of [page, other]) {
    await tab.goto('/storage');
    await expect(tab.getByLabel('New deck')).toBeVisible();
  }
  // Time stands still, so only leaving the page can cause the write.
  await context.clock.install({ time: 0 });
  await context.clock.pauseAt(3_600_000);
  for (const [name, tab] of Object.entries(tabs)) {
    await tab.getByLabel('New deck').fill(name);
    await tab.getByLabel('New deck').press('Enter');
  }
  for (const tab of [page, other]) await tab.reload();
  await context.clock.resume();
  for (const tab of [page, other]) await expect(tab.getByLabel('New deck')).toBeVisible();
  // The first tab was reloaded before the second one had left its page, so it may not know `elves`
  // yet. One more reload reads what both have stored.
  await page.reload();
  await expect(page.locator('output')).toHaveText('burn,elves');
});
