import type { Page } from '@playwright/test';
import { expect, test } from '../support';

/** The names of the decks and binders in the device's database. */
function namesOnDevice(page: Page): Promise<string[]> {
  return page.evaluate(async () => {
    const settle = <T>(request: IDBRequest<T>) =>
      new Promise<T>((resolve) => (request.onsuccess = () => resolve(request.result)));
    if (!(await indexedDB.databases()).some(({ name }) => name === 'quivane')) return [];
    const database = await settle(indexedDB.open('quivane'));
    const values = await settle(database.transaction('values').objectStore('values').getAll());
    database.close();
    return values.flatMap((value) => (value?.sourceId ? value.name : [])).sort();
  });
}

test("an account's decks and binders come with the sign-in, and go with the sign-out", async ({
  page,
  server,
  expectedErrors,
}) => {
  const { user, token, email } = await server.signUp();
  const store = (kind: string, fields: object, id = crypto.randomUUID()) =>
    server.request(`PUT /api/users/${user.id}/${kind}/${id}`, { token, body: { id, ...fields } });
  await store('decks', { name: 'Burn', format: 'modern', main: [] });
  await store('binders', { name: 'Rares', type: 'custom', cards: {} });

  await page.goto('/');
  await page.evaluate(
    (record) => {
      localStorage.setItem('qv_a_t', JSON.stringify(record.token));
      localStorage.setItem('qv_a_t_user', JSON.stringify(record));
    },
    { ...user, token: { token, expires: Date.now() + 3_600_000 } },
  );
  await page.reload();
  const slowly = { timeout: 30_000 };
  await expect
    .poll(() => namesOnDevice(page), slowly)
    .toEqual(expect.arrayContaining(['Burn', 'Rares']));

  expectedErrors.push(/401/);
  const elsewhere = await server.request<{ token: string }>(
    'POST /api/v1/auth/local/authenticate',
    { body: { email, password: 'a long password' } },
  );
  await server.request(`PUT /api/v1/users/${user.id}`, {
    token: elsewhere.body.token,
    body: { local: { email, password: 'another long password' } },
  });
  await page.reload();
  await expect.poll(() => namesOnDevice(page), slowly).toEqual([]);
});
