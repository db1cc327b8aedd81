/*
 * Tests the row of a card in the deck editor: its quantity buttons, its sliding options and where
 * its card data comes from. Each test starts with `openDeck`, which prepares a new account on the
 * server, remembers its sign-in before the page loads, and returns the `deckEditor` driver that
 * finds the rows.
 */
import type { Page } from '@playwright/test';
import { expect, type Server, test } from '../support';
import { button, storedText } from '../support/account';
import { saveBinder } from '../support/binders';
import { choose, findCards, isCardSearch } from '../support/catalogue';
import { deckEditor, serverDecks } from '../support/deck-editor';
import { rememberSignIn } from '../support/deck-owner';
import { pointerOf, pointOf } from '../support/game-table';

/** Opens a deck of three Shocks for editing. Its owner has two of them. */
async function openDeck(page: Page, server: Server) {
  const account = await server.signUp();
  const [shock] = await findCards(server, 'name="Shock"');
  await saveBinder(server, account, [[shock!, 2]]);
  const id = await serverDecks(server, account).create({ name: 'Burn' }, { main: { Shock: 3 } });
  await rememberSignIn(page.context(), account);
  await page.goto(`/decks/burn/${id}?edit=true`);
  await choose(page, 'Display mode', 'List');
  return deckEditor(page);
}

test.use({ reducedMotion: 'reduce' });

test('the quantity steps by keyboard and mouse, explains itself, and never taps its row', async ({
  page,
  server,
}) => {
  const editor = await openDeck(page, server);
  const add = editor.step('Shock', 'Increase');
  await add.press('Enter');
  // The fourth copy is the last one allowed. The second Enter must do nothing: 4 - 1 gives the 3
  // expected below, while a counted fifth copy would leave 4.
  await expect(add).toBeDisabled();
  await expect(add).toBeFocused();
  await page.keyboard.press('Enter');
  await editor.step('Shock', 'Decrease').click();
  await expect(editor.quantity('Shock')).toHaveText('3');

  // The explanation goes by itself after a while.
  await expect(async () => {
    // The deck holds three and the owner has two, hence `need 1 more`. Every attempt clicks again,
    // because an explanation that has already gone cannot be waited for.
    await editor.quantity('Shock').dispatchEvent('click');
    await expect(page.locator('qv-quantity-explanation')).toContainText(/need 1 more.*Top Shelf/s, {
      timeout: 3000,
    });
  }).toPass({ timeout: 30_000 });
  // Options standing open here would mean that a click on the quantity had also reached the row.
  await expect(button(page, 'Close options')).toHaveCount(0);
});

test('a row slides by a drag and closes again, and its image opens the card instead', async ({
  page,
  server,
}) => {
  const row = (await openDeck(page, server)).row('Shock');
  const close = button(row, 'Close options');
  // The options must exist before the drag, which has nothing to uncover without them.
  await expect(row.locator('ion-item-options')).toHaveCount(1);
  await row.hover();
  const mouse = await pointerOf(page, false);
  const start = await pointOf(row, 0.6);
  await mouse.down(start);
  await mouse.move({ ...start, x: start.x - 140 });
  await mouse.up();
  await close.hover();
  // Opened again while it is still closing, it stays in working order.
  await close.evaluate(async (button: HTMLElement) => {
    const slider = button.closest('ion-item-sliding')!;
    await slider.close();
    await slider.open('end');
  });
  await close.click();
  await expect(close).toBeHidden();

  await row.locator('.thumbnail img.card-img--loaded').click();
  await expect(page.locator('app-cards-detail')).toBeVisible();
  await expect(close).toBeHidden();
});

test('the cards are fetched once, and come from the device after a reload', async ({
  page,
  server,
}) => {
  const editor = await openDeck(page, server);
  await expect(editor.row('Shock')).toBeVisible();
  // Reloading before the card is stored would force a second fetch and fail the test for the wrong
  // reason.
  await expect.poll(() => storedText(page)).toContain('"name":"Shock"');
  const lookUps: string[] = [];
  // Attached after the first load, so that only requests of the reload are collected.
  page.on('request', (request) => {
    if (isCardSearch(new URL(request.url()))) lookUps.push(request.postData() ?? request.url());
  });
  await page.reload();
  await expect(editor.row('Shock')).toBeVisible();
  // Just the look-ups by id must be missing; other card searches may still happen.
  expect(lookUps.filter((query) => query.includes('"id='))).toEqual([]);
});
