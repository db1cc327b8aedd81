/*
 * Takes a host and a guest through a shared simulation, from the host's table to the guest's
 * departure, and shows that a third account is kept out. The server is started with the first two
 * addresses in its settings, which is why this suite replaces the shared one. Each person has a
 * browser context of their own, since a context holds one sign-in, and the four-digit code in the
 * host's address is what connects them.
 */
import type { Page } from '@playwright/test';
import type { TestAccount } from '#backend/testing';
import { expect, expectAccessible, type Server, startServer, test as base } from '../support';
import { button, openAccount } from '../support/account';
import { serverDecks } from '../support/deck-editor';

/**
 * The accounts must sign up with exactly these addresses, because the server's settings below name
 * them.
 */
const [HOST, GUEST] = ['host@example.org', 'guest@example.org'];

const test = base.extend<object, { server: Server }>({
  server: [
    async ({ appDir }, use) => {
      const server = await startServer(appDir, { ADMIN_EMAILS: HOST, BETA_EMAILS: GUEST });
      await use(server);
      await server.stop();
    },
    { scope: 'worker' },
  ],
});
test.use({ reducedMotion: 'reduce' });

/**
 * The deck is created through the back end before the account is opened in the browser. Waiting
 * for its name on the decks page makes sure that the picker has something to offer later.
 */
async function signInWithDeck(
  page: Page,
  server: Server,
  email: string,
  name: string,
): Promise<TestAccount> {
  const account = await server.signUpConfirmed(email);
  await serverDecks(server, account).create(
    { name },
    { main: { Mountain: 40, 'Lightning Bolt': 4 } },
  );
  await openAccount(page, account);
  await page.goto('/decks');
  await expect(page.getByText(name)).toBeVisible();
  return account;
}

/**
 * Confirms with the last button of the footer, then waits until the picker is gone, so that it
 * can't cover what the test clicks next.
 */
async function pickDeck(page: Page, name: string): Promise<void> {
  const picker = page.locator('qv-list-picker');
  await picker.getByText(name).click();
  await picker.locator('ion-footer ion-button').last().click();
  await expect(picker).toHaveCount(0);
}

test('a guest joins a hosted table by its link, and leaves it again', async ({
  page,
  browser,
  server,
}) => {
  // Three people sign in and load pages here, so the test gets three times the usual time.
  test.slow();
  const guest = await (
    await browser.newContext({ baseURL: server.url, reducedMotion: 'reduce' })
  ).newPage();
  await Promise.all([
    signInWithDeck(page, server, HOST, 'Hosts Burn'),
    signInWithDeck(guest, server, GUEST, 'Guests Burn'),
  ]);

  await page.goto('/simulate');
  await button(page, 'Host').click();
  await pickDeck(page, 'Hosts Burn');
  await expect(page).toHaveURL(/\/simulate\/\d{4}\?/);
  // The address is read without waiting, so the check above must come first. It also guarantees
  // the match: /simulate/1234?… gives the code 1234.
  const code = /\/simulate\/(\d{4})/.exec(page.url())![1]!;

  // Codes have four digits, so 1 belongs to no table and the page has to say so.
  await guest.goto('/simulate?join=1');
  await expect(guest.getByText('Simulation could not be loaded')).toBeVisible();
  await guest.goto(`/simulate?join=${code}`);
  await expect(guest.locator('app-seat-deck')).toContainText('Hosts Burn');
  await expect(button(guest, 'Continue')).toBeDisabled();
  await button(guest, 'Choose deck').click();
  await pickDeck(guest, 'Guests Burn');
  await button(guest, 'Continue').click();
  await expect(guest).toHaveURL(new RegExp(`/simulate/${code}\\?`));

  // This account is confirmed but named in neither setting. Both the invitation and the table's
  // own address must refuse it, even though the code is right.
  const stranger = await (await browser.newContext({ baseURL: server.url })).newPage();
  await openAccount(stranger, await server.signUpConfirmed('stranger@example.org'));
  for (const link of [`/simulate?join=${code}`, `/simulate/${code}`]) {
    await stranger.goto(link);
    await expect(stranger.getByRole('alert')).toContainText(
      'Your account does not have access to join simulations.',
    );
  }
  await stranger.context().close();

  // The host's list names both decks, which shows that the guest's choice has reached the other
  // side.
  await page.goto('/simulate');
  await expect(page.locator('app-simulation-row')).toContainText('Hosts Burn vs. Guests Burn');
  await expectAccessible(page);

  await guest.goto('/simulate');
  await guest.locator('app-simulation-row').getByRole('button', { name: 'Actions' }).click();
  await button(guest, 'Leave simulation').click();
  // The last button of the alert confirms. After that the guest has no table left, and the list
  // gives way to its introduction.
  await guest.locator('ion-alert button').last().click();
  await expect(guest.getByText('Try any decks, any time, anywhere.')).toBeVisible();
  await guest.context().close();
});
