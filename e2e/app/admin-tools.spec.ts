/*
 * Tests the administrator's tools on a server of their own, started with the administrator's
 * address in its environment. Each worker starts that server and signs up the administrator once,
 * so tests in a worker share both and must not count on an empty user list. A test signs in as the
 * administrator, opens the tools by holding the logo, and confirms the action with the password.
 * Results are read from the page, from the requests sent and from the server's output.
 */
import type { Locator, Page } from '@playwright/test';
import type { TestAccount } from '#backend/testing';
import { expect, expectAccessible, type Server, startServer, test as base } from '../support';
import { button, field, mainMenu, openAccount } from '../support/account';
import { serverDecks } from '../support/deck-editor';
import { typeText } from '../support/drivers';

const ADMIN = 'chief@example.org';

/**
 * The admin fixture asks for server, so the server is started before the account is signed up and
 * stopped after the account is done with. What follows use() runs at the end of the worker.
 */
const test = base.extend<object, { server: Server; admin: TestAccount }>({
  server: [
    async ({ appDir }, use) => {
      const server = await startServer(appDir, { ADMIN_EMAILS: ADMIN });
      await use(server);
      await server.stop();
    },
    { scope: 'worker' },
  ],
  admin: [async ({ server }, use) => use(await server.signUpConfirmed(ADMIN)), { scope: 'worker' }],
});
test.use({ reducedMotion: 'reduce' });

/** Holds the logo down until the tools have opened. */
async function openTools(page: Page): Promise<Locator> {
  const tools = page.locator('app-admin-tools');
  // mouse.down acts wherever the pointer is, so it has to be moved over the logo first.
  await mainMenu(page).locator('a.logo').hover();
  await page.mouse.down();
  // The button stays pressed during this wait. A ratio of 1 asks for the whole "Close" button
  // inside the viewport, so a panel that is still sliding in doesn't count as open.
  await expect(button(tools, 'Close')).toBeInViewport({ ratio: 1 });
  await page.mouse.up();
  return tools;
}

async function confirmPassword(page: Page, password: string): Promise<void> {
  await page.getByLabel('Confirm your password', { exact: true }).fill(password);
  await button(page, 'Confirm').click();
}

test('an administrator broadcasts a notice after a dry run', async ({ page, server, admin }) => {
  const posted: string[] = [];
  page.on('request', (request) => {
    if (request.url().endsWith('/admin/notify/all')) posted.push(request.postData() ?? '');
  });
  await openAccount(page, admin);
  const tools = await openTools(page);
  await expect(button(tools, 'Send')).toBeDisabled();
  // The keys are the labels of the fields. Data is typed as JSON text: the list [7,8] is expected
  // in the payload as the entries 0: 7 and 1: 8, next to the link.
  const notice = { Title: 'Hi', Text: 'News', Data: '[7,8]', Link: '/decks' };
  for (const [name, text] of Object.entries(notice)) await typeText(field(tools, name), text);
  await expect(tools.getByRole('checkbox', { name: 'Force navigation' })).toBeVisible();
  await expectAccessible(page, 'app-admin-tools');

  await button(tools, 'Send').click();
  // The number isn't fixed, because other tests in the same worker may have added users.
  await expect(page.getByText(/^Send this broadcast to ALL \(\d+\) users\?$/)).toBeVisible();
  await confirmPassword(page, admin.password);
  await expect.poll(() => server.output()).toContain(`Push to ${ADMIN}: "Hi"`);
  // The untouched "Force navigation" box is sent as the text 'false', not as a boolean.
  const payload = { 0: 7, 1: 8, target: '/decks', target_force: 'false' };
  const sent = {
    title: 'Hi',
    message: 'News',
    image: '',
    payload,
    nomail: true,
    type: 'quivaneUpdates',
  };
  // Order and number matter: first the dry run, marked pretend, then the same message without that
  // key. A second body with pretend: false would fail too.
  expect(posted.map((body): unknown => JSON.parse(body))).toEqual([
    { ...sent, pretend: true },
    sent,
  ]);
});

test('"Debug user" ends as that user, who cannot reach the tools', async ({
  page,
  server,
  admin,
}) => {
  const user = await server.signUp();
  // One deck for each user, with different names, tells whose data is on the screen after the
  // switch.
  await serverDecks(server, admin).create({ name: 'Deck of the chief' });
  await serverDecks(server, user).create({ name: 'Deck of the user' });
  await openAccount(page, admin);
  await page.goto('/decks');
  await expect(page.getByText('Deck of the chief')).toBeVisible();

  const tools = await openTools(page);
  await tools.locator('ion-segment-button', { hasText: 'Debug' }).click();
  // Typed in capitals, so the lookup has to ignore case.
  await typeText(field(tools, 'User ID or email address'), user.email.toUpperCase());
  await button(tools, 'Debug user').click();
  await confirmPassword(page, admin.password);
  await expect(tools).toHaveCount(0, { timeout: 20_000 });

  // The tools close at the sign-out. The sign-in comes two seconds later, and leads to "/" again.
  await expect(mainMenu(page).getByRole('link', { name: 'Account' })).toBeVisible();
  // A page kept in the DOM but hidden may hold the same deck, so only visible matches count.
  const deck = page.getByText('Deck of the user').filter({ visible: true }).first();
  // The late navigation to "/" can undo a click on "Decks", so click and check are repeated
  // together.
  await expect(async () => {
    await mainMenu(page).getByRole('link', { name: 'Decks' }).first().click();
    await expect(deck).toBeVisible({ timeout: 10_000 });
  }).toPass();
  await expect(page.getByText('Deck of the chief')).toHaveCount(0);

  // Opens the tools by their address, without the logo, now as the ordinary user. The visit has to
  // be redirected and the tools must not appear.
  await page.goto('/cards(tools:tools/admin)');
  await expect(page).toHaveURL(/originURL=/);
  await expect(tools).toHaveCount(0);
});
