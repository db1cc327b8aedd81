/*
 * Checks on a gallery page how a sync conflict is described and which decision each button
 * reports. The page loads anew before each test, so the log in `output` starts empty.
 */
import { expect, expectAccessible, SIZES, test } from '../support';

test.beforeEach(({ page }) => page.goto('/sync'));

test('a conflict shows both versions, and what differs', async ({ page }) => {
  // A list of patterns fixes the number and order of the rows too. The last is anchored at both
  // ends, so a further difference would fail it.
  await expect(page.locator('#different').getByRole('row')).toHaveText([
    /This Version\s*Incoming Version/,
    /Saved\s*3 days ago\s*2 hours ago/,
    /Modified\s*20 minutes ago\s*2 hours ago/,
    /^Changes\s*• Main\s+\(4\)\s*• Name\s*• Side\s+\(2\)\s*$/,
  ]);
  await expect(page.locator('#bare').getByRole('cell', { name: 'N/A' })).toHaveCount(4);
  await expect(page.locator('#bare ion-button')).toHaveText(['Keep This', 'Keep Incoming']);
  await expect(page.locator('#equivalent ion-button')).toHaveText(['Resolve']);
  await expect(page.locator('#equivalent')).not.toContainText(/Changes|is lost/);
  await expect(page.locator('#dirty')).toBeEmpty();
  await page.setViewportSize(SIZES.phone);
  await expectAccessible(page);
});

test('every button keeps the version that it names', async ({ page }) => {
  // The third column is the event that a press adds to `output`. The order matters, as the whole
  // log is compared: `compare ours theirs theirs` and so on up to `save`.
  const presses = [
    ['#different', 'Compare', 'compare'],
    ['#different', 'Keep This', 'ours'],
    ['#different', 'Keep Incoming', 'theirs'],
    ['#equivalent', 'Resolve', 'theirs'],
    ['#OBSOLETE-false', 'Keep these changes', 'ours'],
    ['#OBSOLETE-true qv-sync-resolution-status', 'Resolve', 'theirs'],
    ['#OBSOLETE-true qv-sync-resolution-button', 'Resolve', 'theirs'],
    ['#SYNCED-false', 'Save', 'save'],
  ] as const;
  for (const [place, name] of presses) {
    await page.locator(place).getByRole('button', { name }).click();
  }
  await expect(page.locator('output')).toHaveText(presses.map(([, , event]) => event).join(' '));
  await expect(page.locator('#SYNCED-true').getByRole('button', { name: 'Save' })).toBeDisabled();
});
