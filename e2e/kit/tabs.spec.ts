/*
 * Opens two tabs of one browser context, which share their storage, and checks that a change in
 * one shows up in the other without a reload.
 */
import { expect, test } from '../support';

test('two tabs that take turns at one deck keep all edits', async ({ page, context }) => {
  const other = await context.newPage();
  for (const tab of [page, other]) await tab.goto('/tabs');
  const turns = [
    [page, other, 'Red', 'Red'],
    [other, page, 'Burn', 'Red Burn'],
  ] as const;
  for (const [editing, watching, word, name] of turns) {
    await editing.getByLabel('Word').fill(word);
    await editing.getByLabel('Word').press('Enter');
    // This wait makes them turns: the second tab must have `Red` before it adds `Burn`, or it
    // would build on an old name.
    await expect(watching.locator('output')).toHaveText(name);
  }
  await other.close();
  await page.reload();
  await expect(page.locator('output')).toHaveText('Red Burn');
});

test('a tab follows the sign-in and the sign-out of another', async ({
  page,
  context,
  server,
  expectedErrors,
}) => {
  // The gallery's requests are not signed, so its sync is refused.
  expectedErrors.push(/401/);
  const other = await context.newPage();
  await page.goto('/tabs');
  await other.goto('/theme');
  await expect(page.getByText('Nobody')).toBeVisible();

  const { user, token } = await server.signUp();
  await other.evaluate(
    (record) => {
      // Browsers report a storage change to the other tabs, not to the one that writes. So `other`
      // writes here and `page` is watched.
      localStorage.setItem('qv_a_t', JSON.stringify(record.token));
      localStorage.setItem('qv_a_t_user', JSON.stringify(record));
    },
    { ...user, token: { token, expires: Number.MAX_SAFE_INTEGER } },
  );
  await expect(page.getByText('@')).toBeVisible();
  // The renewal's answer would remember the user again.
  await other.waitForFunction(() => !localStorage['qv_a_t'].includes(Number.MAX_SAFE_INTEGER));

  await other.evaluate(() =>
    ['qv_a_t', 'qv_a_t_user'].forEach((key) => localStorage.removeItem(key)),
  );
  await expect(page.getByText('Nobody')).toBeVisible();
});
