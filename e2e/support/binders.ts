import { expect, type Page } from '@playwright/test';
import { type Card, indexify } from '#cards/core/pure';
import type { Binder } from '#collection/core/pure';
import { submitLogin } from './account';
import type { Server } from './server';

export type Account = Awaited<ReturnType<Server['signUp']>>;

/** Saves a binder of haves on the back end, and gives its id. */
export async function saveBinder(
  server: Server,
  { user, token }: Account,
  copies: [Card, number][],
  fields: Partial<Binder> = {},
): Promise<string> {
  const entries = copies.map(([{ id, oracle_id, finishes }, quantity]) => ({
    id,
    oracle_id,
    quantity,
    refId: crypto.randomUUID(),
    details: { finish: finishes?.[0] },
  }));
  const id = crypto.randomUUID();
  const body = {
    id,
    name: 'Top Shelf',
    type: 'haves',
    inventoryEnabled: true,
    cards: indexify(entries),
    ...fields,
  };
  await server.request(`PUT /api/users/${user.id}/binders/${id}`, { token, body });
  return id;
}

export async function binderOnServer(
  server: Server,
  { token }: Account,
  id: string,
): Promise<Binder | undefined> {
  return (await server.request<{ doc?: Binder }>(`GET /api/binders/${id}`, { token })).body.doc;
}

/** Signs in, and waits on the overview until the binder of this name has arrived. */
export async function openCollection(page: Page, account: Account, name = 'Top Shelf') {
  await page.goto('/login');
  await submitLogin(page, account);
  await expect(page).not.toHaveURL(/login/);
  await page.goto('/collection');
  const link = page.getByRole('link', { name });
  await expect(link).toBeVisible();
  return link;
}

/** The tiles of the binder view that are drawn now. */
export function binderTiles(page: Page) {
  const all = page.locator('app-binder-tile');
  return { all, of: (name: string) => all.filter({ hasText: name }) };
}
