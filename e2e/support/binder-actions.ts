/*
 * Prepares binder tests: one function creates an account with binders through the back end and
 * signs the page in, the other drives the import dialog of a binder that is already open. A test
 * can import through the page and then compare with what `saved` reads from the server.
 */
import { expect, type Page } from '@playwright/test';
import type { Binder } from '#collection/core/pure';
import { button, openAccount } from './account';
import { actionMenu } from './drivers';
import type { Server } from './server';

/** Signs a new user in, who owns these binders. Gives their ids, and what the back end holds. */
export async function signInWithBinders(page: Page, server: Server, ...given: Partial<Binder>[]) {
  const account = await server.signUp();
  const { user, token } = account;
  const ids: string[] = [];
  for (const fields of given) {
    // The given fields come last and so replace the defaults, even the id, which the path then
    // follows.
    const body = { id: crypto.randomUUID(), type: 'custom', cards: {}, ...fields };
    await server.request(`PUT /api/users/${user.id}/binders/${body.id}`, { token, body });
    ids.push(body.id);
  }
  await openAccount(page, account);
  // Asks the server anew on each call, by default for the first binder given.
  const saved = async (id = ids[0]) =>
    (await server.request<{ doc: Binder }>(`GET /api/binders/${id}`, { token })).body.doc;
  return { account, ids, saved };
}

/** The import dialog of the open binder. */
export async function openImport(page: Page) {
  await button(page.locator('app-binder-header'), 'Actions').click();
  await actionMenu(page).choose('Import cards');
  const dialog = page.locator('qv-modal-binder-import');
  await expect(dialog).toBeVisible();
  return {
    dialog,
    async importFile(file: string | { name: string; mimeType: string; buffer: Buffer }) {
      // Listening starts before the click, or the chooser could open unnoticed.
      const choosing = page.waitForEvent('filechooser');
      await button(dialog, 'Open file').click();
      await (await choosing).setFiles(file);
      await button(dialog, 'Import').click();
    },
    async finish(): Promise<void> {
      await button(dialog, 'Finish').click();
      await expect(page.locator('qv-modal-binder-import, ion-loading')).toHaveCount(0);
    },
  };
}
