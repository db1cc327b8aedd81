/*
 * Tests the dialog for picking cards in the places that open it: the icon of a new binder, a
 * library search in a simulated game, and the making of tokens. `openTable` brings a game to the
 * point where the dialog can be called up, and `openPicker` then waits until it is ready and hands
 * out its rows and search bar. The results are checked outside the dialog, on the binder form or
 * on the game table.
 */
import type { Page } from '@playwright/test';
import { expect, expectAccessible, type Server, test } from '../support';
import { button, mainMenu, settle } from '../support/account';
import { serverDecks } from '../support/deck-editor';
import { actionMenu, searchBar } from '../support/drivers';
import { gameTable } from '../support/game-table';

/**
 * Call this after the action that opens the dialog. It returns once a first row shows and the
 * surrounding modal has settled, so that taps don't hit rows that are still moving.
 */
async function openPicker(page: Page) {
  const picker = page.locator('qv-modal-card-picker');
  const rows = picker.locator('qv-virtual-list qv-card-list-item');
  await expect(rows.first()).toBeVisible();
  await settle(page.locator('ion-modal', { has: picker }));
  return { picker, rows, bar: searchBar(picker) };
}

async function openTable(page: Page, server: Server) {
  // Sixty cards, 40 of them Cultivate: an opening hand of seven without one comes up about once in
  // 5000 games, so the test can count on holding it.
  const main = { Cultivate: 40, Forest: 10, Mountain: 10 };
  const id = await serverDecks(server, await server.signUp()).create({ name: 'Ramp' }, { main });
  await page.goto(`/simulate/deck/${id}`);
  const table = gameTable(page, { isTouch: true });
  await table.keep();
  return table;
}

async function press(page: Page, key: string, times = 1) {
  for (let count = 0; count < times; count++) await page.keyboard.press(key);
}

test.use({ reducedMotion: 'reduce' });

test('a keyboard alone chooses a card, and its cursor stays in view', async ({ page }) => {
  await page.goto('/collection(detail:collection/binder-add)');
  await page.getByRole('button', { name: /icon/i }).press('Enter');
  const { picker, rows, bar } = await openPicker(page);
  await expect(bar.field).toBeFocused();
  await press(page, 'Enter');
  await bar.left();
  // Thirty steps lead well past the rows that fit in the dialog, so the list has to scroll along;
  // thirty steps back must end on the first row.
  await press(page, 'ArrowDown', 30);
  await expect(picker.locator('.active')).toBeInViewport({ ratio: 0.9 });
  await press(page, 'ArrowUp', 30);
  await expect(rows.first()).toHaveClass(/active/);
  await expect(rows.first()).toBeInViewport({ ratio: 0.9 });

  await bar.submit('lightning bolt');
  await bar.left();
  await expect(picker).toContainText('End of search results.');
  await press(page, 'ArrowDown');
  await press(page, 'Enter', 2);
  await expect(picker).toHaveCount(0);
  await expect(page.locator('qv-icon-row img')).toHaveAttribute('alt', 'Lightning Bolt');
});

test.describe('by touch', () => {
  test.use({ hasTouch: true });

  test('several cards of a zone stay chosen through a search', async ({ page, server }) => {
    const table = await openTable(page, server);
    await table.act(await table.inHand('Cultivate'), /Search Library for cards/);
    // Counted after the action rather than before it, so that a card which leaves the hand through
    // it doesn't spoil the sum below.
    const held = await table.cards('hand').count();
    const { picker, rows, bar } = await openPicker(page);
    for (const position of [0, 1, 2]) await rows.nth(position).tap();
    await bar.type('zzz');
    await expect(picker).toContainText('No search results.');
    // The three chosen cards are summed up as one and "2 more", although the search for "zzz"
    // lists none of them.
    await expect(picker).toContainText('+ 2 more ...');
    await button(picker, 'Continue').tap();
    await actionMenu(page).choose(/Hand/);
    await expect(table.cards('hand')).toHaveCount(held + 3);
  });

  test('tokens are made in a typed quantity', async ({ page, server }) => {
    const table = await openTable(page, server);
    await mainMenu(page).getByText('Create Token').tap();
    const { picker, rows, bar } = await openPicker(page);
    await bar.type('goblin');
    await expect(picker).toContainText('End of search results.');
    await rows.filter({ hasText: 'Goblin' }).first().tap();
    await expectAccessible(page, 'qv-modal-card-picker');
    await button(picker, 'Enter quantity').tap();
    await page.getByLabel('Amount').pressSequentially('7');
    await button(page, 'Okay').tap();
    await button(picker, 'Continue').tap();
    // The typed 7 must arrive as seven separate tokens on the table, not as one with a number.
    await expect(table.cards('interactive', 'Goblin')).toHaveCount(7);
  });
});
