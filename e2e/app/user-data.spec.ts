import type { Page } from '@playwright/test';
import { expect, test } from '../support';
import { isCardSearch } from '../support/catalogue';

/** The names of the decks and binders in the device's database, but for the featured deck. */
function namesOnDevice(page: Page): Promise<string[]> {
  return page.evaluate(async () => {
    const settle = <T>(request: IDBRequest<T>) =>
      new Promise<T>((resolve) => (request.onsuccess = () => resolve(request.result)));
    if (!(await indexedDB.databases()).some(({ name }) => name === 'quivane')) return [];
    const database = await settle(indexedDB.open('quivane'));
    const values = await settle(database.transaction('values').objectStore('values').getAll());
    database.close();
    const own = values.filter((value) => value?.sourceId && value.source !== 'paper_tournament');
    return own.map(({ name }) => name).sort();
  });
}

test("an account's decks and binders come with the sign-in, and go with the sign-out", async ({
  page,
  server,
}) => {
  test.slow();
  const { user, token, email, password } = await server.signUp();
  const store = (kind: string, fields: object, id = crypto.randomUUID()) =>
    server.request(`PUT /api/users/${user.id}/${kind}/${id}`, { token, body: { id, ...fields } });
  await store('decks', { name: 'Burn', format: 'modern', main: [] });
  await store('binders', { name: 'Rares', type: 'custom', cards: {} });
  const onDevice = () => expect.poll(() => namesOnDevice(page), { timeout: 30_000 });
  const button = (name: string) => page.getByRole('button', { name, exact: true });

  await page.goto('/login');
  await page.getByRole('textbox', { name: 'Email', exact: true }).fill(email);
  await page.getByRole('textbox', { name: 'Password', exact: true }).fill(password);
  await page.locator('form').getByRole('button', { name: 'Log in', exact: true }).click();
  await onDevice().toEqual(['Burn', 'Rares']);

  // A start with the remembered sign-in syncs too, on a page that shows no deck.
  await store('decks', { name: 'Elves', format: 'modern', main: [] });
  await page.goto('/account');
  await onDevice().toEqual(['Burn', 'Elves', 'Rares']);

  await button('Log out').click();
  await button('Yes').click();
  await onDevice().toEqual([]);
});

test("a visitor's start is spared the code that syncs decks", async ({ page }) => {
  // The deck and binder pages bring that code along, and are preloaded once the first page has its
  // data. It never gets any here, so all that loads is what the start itself asks for, at last
  // without waiting for the page any longer.
  await page.route(isCardSearch, () => undefined);
  const scripts: Promise<string>[] = [];
  page.on('response', (reply) => {
    if (reply.url().endsWith('.js')) scripts.push(reply.text().catch(() => ''));
  });
  await Promise.all([
    page.waitForResponse(/content\/announcements/, { timeout: 90_000 }),
    page.goto('/cards'),
  ]);
  const texts = await Promise.all(scripts);
  expect(texts.length).toBeGreaterThan(0);
  expect(texts.filter((text) => /SYNC_EVENT ?=/.test(text)).length).toBe(0);
});
