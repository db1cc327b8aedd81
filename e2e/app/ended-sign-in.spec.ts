/*
 * Checks which data stays on the device when the server ends a sign-in: a running playtest and the
 * players of a new tournament. `endSignIns` acts behind the page's back, so the page learns of it
 * only at its next request, warns and goes home. Signing in again as the same user brings the
 * things back, while a different user must not see them.
 */
import type { Page } from '@playwright/test';
import { expect, type Server, SIZES, test } from '../support';
import { button, mainMenu, openAccount, openLoginModal, submitLogin } from '../support/account';
import { serverDecks } from '../support/deck-editor';
import { gameTable } from '../support/game-table';

type Account = Awaited<ReturnType<Server['signUp']>>;

test.use({ reducedMotion: 'reduce', viewport: SIZES.desktop });

/** Ends the sign-ins of all devices, as a change of the password on another one does. */
async function endSignIns(server: Server, account: Account): Promise<void> {
  // Signs in separately and sets the same password again, so `account` stays valid for the later
  // `logIn`.
  const { token, user, password } = await server.signIn(account);
  await server.request(`PUT /api/v1/users/${user.id}`, { token, body: { local: { password } } });
}

async function logIn(page: Page, account: Account): Promise<void> {
  await submitLogin(await openLoginModal(page), account);
  await expect(button(mainMenu(page), 'Log in')).toBeHidden();
  // A modal that is still closing would cover the menu that the test clicks next.
  await expect(page.locator('ion-modal')).toHaveCount(0);
}

test('what needs no account outlives a sign-in that was ended, but for no other user', async ({
  page,
  server,
  expectedErrors,
}) => {
  test.slow();
  expectedErrors.push(/401/);
  const account = await server.signUp();
  const name = 'Secret plan';
  // With nothing but Mountains, the draw cannot affect the outcome.
  const id = await serverDecks(server, account).create({ name }, { main: { Mountain: 60 } });
  const warning = page.locator('ion-toast', { hasText: 'Your sign-in has expired.' });
  const games = page.locator('app-simulation-row', { hasText: name });
  const players = page.locator('qv-tournament-player-list li');

  await openAccount(page, account);
  await page.goto(`/simulate/deck/${id}`);
  await gameTable(page).keep();
  await gameTable(page).button('DRAW').click();
  await page.goto('/tourneys');
  await button(page, 'Create new').click();
  await page.getByPlaceholder('Name (Jace Beleren)').click();
  // The line break presses Enter, which adds the player and leaves the field ready for the next
  // name.
  for (const player of ['Ann', 'Bo']) await page.keyboard.type(`${player}\n`);
  await endSignIns(server, account);
  await button(page, 'Start first round').click();
  await expect(warning).toBeVisible();
  await expect(page).toHaveURL('/');

  await logIn(page, account);
  await mainMenu(page).getByRole('link', { name: 'Tourneys' }).click();
  await button(page, 'Create new').click();
  await expect(players).toHaveText(['Ann', 'Bo']);

  await endSignIns(server, account);
  await page.goto('/simulate');
  await expect(warning).toBeVisible();
  await page.goto(`/simulate/deck/${id}`);
  // Seven cards kept and one drawn make eight. A newly dealt game would show seven, so this is the
  // old one.
  await expect(gameTable(page).cards('hand')).toHaveCount(8);

  // As the back button leads to them, when the user has been sent home.
  for (const things of ['decks', 'binders']) {
    const path = things === 'decks' ? '/decks/private' : '/collection';
    await page.goto(`${path}/${crypto.randomUUID()}`);
    await expect(page.getByText(`Log in again to see your ${things}.`)).toBeVisible();
  }

  await page.goto('/simulate');
  await expect(games).toHaveCount(1);
  await logIn(page, await server.signUp());
  await expect(games).toHaveCount(0);
  await page.reload();
  // Without waiting for the heading, a count of zero would already pass on a page that is still
  // empty.
  await expect(page.getByRole('heading', { name: 'Playtest' }).first()).toBeVisible();
  await expect(games).toHaveCount(0);
});
