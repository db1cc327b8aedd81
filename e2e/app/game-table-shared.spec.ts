/*
 * Plays one shared game from three browser pages against a real server. The host opens a local
 * table, turns it into a shared one and passes on an invite link. Actions on one page are then
 * checked on another, so that each step also tests the connection between them. The order matters,
 * since the steps build on one game state: hands, turns, a restart, a removed player and finally
 * the host's untouched local game.
 */
import type { Browser, Page } from '@playwright/test';
import { expect, type Server, SIZES, startServer, test as base } from '../support';
import { openAccount } from '../support/account';
import { serverDecks } from '../support/deck-editor';
import { actionMenu } from '../support/drivers';
import { gameTable } from '../support/game-table';

/**
 * Handed to the server at its start. The part before the at sign must match the names that the
 * test passes to signIn, which builds the account's address from them.
 */
const ROLES = {
  ADMIN_EMAILS: 'host@example.org',
  BETA_EMAILS: 'second@example.org,third@example.org',
};

/**
 * Replaces the shared server by one with the roles above, started once for each worker. The test
 * restarts it, which would disturb tests that relied on a common one.
 */
const test = base.extend<object, { server: Server }>({
  server: [
    async ({ appDir }, use) => {
      const server = await startServer(appDir, ROLES);
      await use(server);
      await server.stop();
    },
    { scope: 'worker' },
  ],
});
test.use({ reducedMotion: 'reduce', viewport: SIZES.desktop });

/**
 * The deck bears the account's name, which is how join finds it in the picker. Sixty copies of one
 * land make every draw alike, so the test can play the first card in hand without looking. The
 * deck's id is returned.
 */
async function signIn(page: Page, server: Server, name: string): Promise<string> {
  const account = await server.signUpConfirmed(`${name}@example.org`);
  const id = await serverDecks(server, account).create({ name }, { main: { Mountain: 60 } });
  await openAccount(page, account);
  return id;
}

/**
 * Takes an invited player from sign-in to the opening hand, and returns the page before the hand
 * is kept, so the caller can still mulligan. A page made by newPage has its own context, and thus
 * its own session. The caller has to close it.
 */
async function join(browser: Browser, server: Server, name: string, link: string) {
  const page = await browser.newPage();
  await signIn(page, server, name);
  await page.goto(link);
  await page.getByRole('button', { name: 'Choose deck' }).click();
  await page.getByRole('option', { name }).click();
  await page
    .locator('qv-list-picker')
    .getByRole('button', { name: /^Continue/ })
    .click();
  await page.locator('app-seat-deck', { hasText: name }).waitFor();
  // The picker has a Continue button as well, so it must be closed before the next one is looked
  // up by that name.
  await expect(page.getByRole('listbox')).toHaveCount(0);
  await page.getByRole('button', { name: 'Continue' }).click();
  await gameTable(page).button('Keep 7').waitFor();
  return page;
}

/**
 * Needs a page whose turn it is, in the untap phase. Seven presses go through the phases, and the
 * last one passes the turn: UNTAP then belongs to the next player, so the button is disabled here.
 */
async function playTurn(page: Page): Promise<void> {
  const { phase } = gameTable(page);
  await expect(phase).toBeEnabled();
  for (const next of ['UPKEEP', 'DRAW', 'MAIN 1', 'COMBAT', 'MAIN 2', 'END', 'UNTAP']) {
    await page.keyboard.press('Space');
    // Each phase must show before the next press, so a key that is lost is noticed at the phase
    // where it happened.
    await expect(phase).toHaveText(next);
  }
  await expect(phase).toBeDisabled();
}

test('three players share a table, through a restart of the server', async ({
  page,
  browser,
  server,
  expectedErrors,
}) => {
  test.setTimeout(240_000);
  // Open connections break when the server restarts, and the browser reports this as errors.
  expectedErrors.push(/WebSocket|ERR_CONNECTION/);
  await page.goto(`/simulate/deck/${await signIn(page, server, 'host')}`);
  const host = gameTable(page);
  await host.keep();
  await host.button('Menu').click();
  await actionMenu(page).choose('Share / Host this simulation');
  // This browser refuses the clipboard, so the link is shown.
  const link = await page.getByRole('textbox', { name: 'Invite link' }).inputValue();
  await page.getByRole('button', { name: 'Done' }).click();
  // Only the path and query are kept, so that the address is resolved against the test's own base.
  const invitation = link.slice(link.indexOf('/simulate?join='));

  const secondPage = await join(browser, server, 'second', invitation);
  const second = gameTable(secondPage);
  await second.button('Mulligan').click();
  await expect(page.locator('ion-toast')).toContainText('P-2: Took mulligan');
  await second.tap(second.cards('active').first());
  await second.keep();

  await second.button('P-1').click();
  for (const count of [1, 2, 3]) {
    await host.tap(host.cards('hand').first());
    // Checked after each card, so that the second player is seen to receive every play and not
    // just the final state.
    await expect(second.cards('mana')).toHaveCount(count);
  }
  for (const card of await host.cards('mana').all()) await host.tap(card);
  await host.button(/^Decrease quantity/).click();
  await expect(second.cards('mana').locator('.turned')).toHaveCount(3);
  await expect(second.life).toHaveText(/Life:\s*19/);
  // The other player may know how many cards are in the hand but not which. Hidden cards carry the
  // same alternative text, so the set shrinks to one entry, whatever their number.
  expect(new Set(await second.names('hand'))).toEqual(new Set(['Card image']));
  await second.button('CHAT').click();
  await actionMenu(secondPage).choose('"Your go."');
  await expect(page.locator('ion-toast').last()).toContainText('P-2: "Your go."');

  await second.button('You').click();
  await host.button('UNTAP').first().click();
  // The gift goes to the receiver's stack first and is accepted by dragging it into play. It comes
  // back the same way, over the host's stack, and the count of three at the end shows that no copy
  // was lost or left behind.
  await host.act(host.cards('mana').first(), 'Give to P-2 (Second)');
  await second.drag(second.cards('stack').first(), second.grid('interactive'));
  await expect(second.cards('interactive', 'Mountain')).toHaveCount(1);
  await expect(host.cards('stack')).toHaveCount(0);
  await second.act(second.cards('interactive').first(), 'Return control');
  await host.act(host.cards('stack').first(), 'Re-take control');
  await expect(host.cards('mana')).toHaveCount(3);

  await playTurn(page);
  await playTurn(secondPage);
  // The port is kept, so that the open pages can reconnect and the invite link stays valid.
  await server.restart({ PORT: new URL(server.url).port });
  await playTurn(page);
  // The second page may still be reconnecting, hence the longer limit.
  await expect(second.phase).toBeEnabled({ timeout: 30_000 });
  await playTurn(secondPage);
  await expect(host.button('Turn 2')).toBeVisible();

  const thirdPage = await join(browser, server, 'third', invitation);
  await gameTable(thirdPage).keep();
  await host.button('P-2').click({ button: 'right' });
  await actionMenu(page).choose('Remove participant');
  await expect(secondPage.getByText('You are no longer part of this simulation.')).toBeVisible();
  // Seats are numbered anew after a removal: the third player becomes P-2 for the host, and each
  // page calls its own seat You.
  await expect(gameTable(thirdPage).root.locator('.seat')).toHaveText(['P-1', 'You']);
  await expect(host.root.locator('.seat')).toHaveText(['You', 'P-2']);

  // The local table lay in the page stack all the while, and still has its own game.
  await page.goBack();
  await expect(host.button('NEXT')).toBeVisible();
  // Seven cards are in hand as before the sharing, although three lands were played at the shared
  // table, so the two games do not mix.
  await expect(host.cards('hand')).toHaveCount(7);
  await page.goto('/simulate/no-such-code');
  await expect(host.root.getByRole('alert')).toContainText('No simulation has the invite code');
  await Promise.all([secondPage.close(), thirdPage.close()]);
});
