/*
 * Checks that tabs of one browser stay in step over decks, the life counter, a playtest and the
 * sign-in. Two pages of the same context share cookies and storage, which makes them such tabs.
 * The usual pattern is to act in one page and then wait for the result in the other before acting
 * there. Decks are created directly on the server and opened by their id.
 */
import type { BrowserContext, Page } from '@playwright/test';
import { expect, type Server, test } from '../support';
import { button, mainMenu, openAccount } from '../support/account';
import { choose } from '../support/catalogue';
import { deckEditor, serverDecks } from '../support/deck-editor';
import { rememberSignIn } from '../support/deck-owner';
import { gameTable } from '../support/game-table';

/** Signs in the owner of two decks of ten Mountains each. */
async function prepareDecks(context: BrowserContext, server: Server): Promise<string[]> {
  // The account is remembered in the context before a page is opened on the site, so both tabs
  // start signed in.
  const account = await server.signUp();
  await rememberSignIn(context, account);
  const create = (name: string) =>
    serverDecks(server, account).create({ name }, { main: { Mountain: 10 } });
  // The calls run one after the other, so the ids come back as Alpha, then Beta.
  return [await create('Alpha'), await create('Beta')];
}

/**
 * Waiting for the ten Mountains ensures that the deck has loaded before a test changes it. The id
 * is optional only because callers take it out of an array.
 */
async function edit(tab: Page, id?: string): Promise<void> {
  await tab.goto(`/decks/deck/${id}?edit=true`);
  await choose(tab, 'Display mode', 'List');
  await expectMountains(tab, 10);
}

const addMountain = (tab: Page) => deckEditor(tab).step('Mountain', 'Increase').click();
const expectMountains = (tab: Page, count: number) =>
  expect(deckEditor(tab).quantity('Mountain')).toHaveText(`${count}`);

test.use({ reducedMotion: 'reduce' });

test('two tabs that take turns at one deck keep all edits', async ({ page, context, server }) => {
  const [id] = await prepareDecks(context, server);
  const other = await context.newPage();
  for (const tab of [page, other]) await edit(tab, id);
  await addMountain(page);
  // The second tab must show 11 before it adds its own card. Had it gone on from the 10 it loaded,
  // the result would be 11 again and one edit lost.
  await expectMountains(other, 11);
  await addMountain(other);
  await expectMountains(page, 12);
  await other.close();
  // With the other tab closed, the 12 after a reload must come from what was saved.
  await page.reload();
  await expectMountains(page, 12);
});

test('a deck that was deleted elsewhere during an edit stays on screen', async ({
  page,
  context,
  server,
}) => {
  const account = await server.signUp();
  await rememberSignIn(context, account);
  const id = await serverDecks(server, account).create({}, { main: { Mountain: 10 } });
  await edit(page, id);
  await addMountain(page);
  const { user, token } = account;
  // Sent straight to the server with the owner's token, so the open editor has no part in the
  // deletion.
  await server.request(`DELETE /api/users/${user.id}/decks/${id}`, { token });
  await button(page, 'Save').first().click();
  // The deck leaves its old address, and the 10 + 1 Mountains stay on screen.
  await expect(page).not.toHaveURL(new RegExp(id));
  await expectMountains(page, 11);
  // As from a bookmark.
  await page.goto(`/decks/deck/${id}`);
  await expect(page).not.toHaveURL(new RegExp(id));
  await expectMountains(page, 11);
});

test('two tabs that are reloaded right after a change both keep it', async ({
  page,
  context,
  server,
}) => {
  const [alpha, beta] = await prepareDecks(context, server);
  // Installed before the pages load, so that their timers run on the fake clock. The pause below
  // is set 30 seconds after the page's present time, as pauseAt can only move forward.
  await context.clock.install();
  const other = await context.newPage();
  await edit(page, alpha);
  await edit(other, beta);
  // Time stands still, so only leaving the page can cause the write.
  await context.clock.pauseAt((await page.evaluate(() => Date.now())) + 30_000);
  for (const tab of [page, other]) await addMountain(tab);
  // Both tabs reload before time goes on. They hold different decks, so the write of one must not
  // replace that of the other.
  for (const tab of [page, other]) await tab.reload();
  await context.clock.resume();
  for (const tab of [page, other]) await expectMountains(tab, 11);
});

test('a game of the life counter goes on in whichever tab is tapped', async ({ page, context }) => {
  const tabs = [page, await context.newPage()] as const;
  const life = (tab: Page) =>
    tab.getByRole('group', { name: 'Player 1' }).getByLabel('Life', { exact: true });
  for (const tab of tabs) {
    await tab.goto('/cards');
    await button(tab, 'Life counter').click();
    await expect(button(tab, 'Start')).toBeVisible();
  }
  await button(page, 'Start').click();
  const [first, second] = tabs;
  // Each row names the tab that is tapped, the other one and the total for both. The first tap
  // gives 21, so the count starts from 20, and a tab that went on from an old total would repeat a
  // number.
  for (const [tab, other, total] of [
    [first, second, '21'],
    [second, first, '22'],
    [first, second, '23'],
  ] as const) {
    await button(tab.getByRole('group', { name: 'Player 1' }), 'Add life').press('Enter');
    for (const one of [tab, other]) await expect(life(one)).toHaveText(total);
  }
  await button(second, 'Game menu').click();
  await button(second, 'RESET').click();
  for (const tab of tabs) await expect(button(tab, 'Start')).toBeVisible();
});

test('a playtest goes on in the tab that is turned to', async ({ page, context, server }) => {
  const [id] = await prepareDecks(context, server);
  await page.goto(`/simulate/deck/${id}`);
  await gameTable(page).keep();
  // The event is sent by hand, as opening another page need not take the focus from this one under
  // test.
  await page.evaluate(() => window.dispatchEvent(new Event('blur')));

  const other = await context.newPage();
  await other.goto(`/simulate/deck/${id}`);
  await button(other, 'Dismiss').click();
  const tables = [page, other].map((tab) => gameTable(tab));
  // Goes through first, second and first again, with turn 0, 1 and 2. At turn 1 both tables must
  // show 7 + 1 = 8 cards before the draw, and the drawing table 9 after it.
  for (const [turn, table] of [...tables, tables[0]!].entries()) {
    for (const one of tables) await expect(one.cards('hand')).toHaveCount(7 + turn);
    await table.button('DRAW').click();
    await expect(table.cards('hand')).toHaveCount(8 + turn);
    // Both pages are told that they lost the focus, so the draw has to have reached the other
    // table by the next round.
    for (const tab of [page, other]) {
      await tab.evaluate(() => window.dispatchEvent(new Event('blur')));
    }
  }
});

test('a tab follows the sign-in and the sign-out of another', async ({ page, context, server }) => {
  const logIn = button(mainMenu(page), 'Log in');
  await page.goto('/about');
  await expect(logIn).toBeVisible();

  const other = await context.newPage();
  // The first page is not touched from here on; it has to notice the sign-in and later the
  // sign-out by itself.
  await openAccount(other, await server.signUp());
  await expect(logIn).toBeHidden();

  await button(other, 'Log out').click();
  await button(other, 'Yes').click();
  await expect(logIn).toBeVisible();
});
