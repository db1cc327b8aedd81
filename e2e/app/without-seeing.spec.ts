/*
 * Edits a deck and then a binder with the keyboard, and checks what a screen reader would be told.
 * Each test prepares its data on the server, opens it in the page, changes quantities, searches
 * and saves. After nearly every action it checks where the focus went or which status message
 * appeared, since these are all that someone who can't see the page has to go by. The order
 * matters: later counts build on earlier key presses, and the focus left by one step is where the
 * next key lands.
 */
import type { Page } from '@playwright/test';
import { listify } from '#cards/core/pure';
import { expect, expectAccessible, test } from '../support';
import { button } from '../support/account';
import { binderOnServer, openCollection, saveBinder } from '../support/binders';
import { choose, findCards } from '../support/catalogue';
import { deckEditor, serverDecks, signUpAndIn } from '../support/deck-editor';
import { actionMenu, searchBar } from '../support/drivers';

const panel = (page: Page) => page.getByRole('group', { name: 'Detail panel' });
/**
 * Asks only that the message is in the document, not that it is visible, because a status may be
 * meant for screen readers alone.
 */
const expectSaid = (page: Page, text: string | RegExp) =>
  expect(page.getByRole('status').filter({ hasText: text })).toBeAttached();

test('a deck is edited by keys and speech alone', async ({ page, server }) => {
  const account = await signUpAndIn(page, server);
  const id = await serverDecks(server, account).create(
    { name: 'Burn' },
    { main: { 'Lightning Bolt': 3, Opt: 2 } },
  );
  await page.goto(`/decks/burn/${id}`);
  const { root, rows } = deckEditor(page);
  const header = root.locator('qv-deck-header');
  await button(header, 'Edit').press('Enter');
  await expect(button(header, 'Save')).toBeFocused();

  // In both modes the minus stands before the name of its card.
  for (const mode of ['Compact', 'Arena']) {
    await choose(page, 'Display mode', mode);
    for (const [name, count] of [
      ['Lightning Bolt', 3],
      ['Opt', 2],
    ])
      for (const way of ['Decrease', 'Increase'])
        await expect(
          button(rows.filter({ hasText: `${name}` }), `${way} quantity of ${name}: ${count}`),
        ).toBeVisible();
  }

  // The label tells whether filters are on, so either form is accepted and the locator still finds
  // the button if that state changes.
  const filters = button(root, 'Filters, off').or(button(root, 'Filters, on'));
  // Enter and Space must both work. Opened by key, the panel takes the focus, and Done gives it
  // back to the button that opened it.
  for (const key of ['Enter', ' ']) {
    await filters.press(key);
    await expect(panel(page)).toBeFocused();
    await button(panel(page), 'Done').press('Enter');
    await expect(filters).toBeFocused();
  }
  await filters.click();
  // Waiting for the open panel comes first. Without it, the check below could pass simply because
  // the panel had not appeared yet.
  await expect(button(panel(page), 'Done')).toBeVisible();
  await expect(panel(page)).not.toBeFocused();

  // A card keeps the focus, since its plus comes next.
  const opt = rows.filter({ hasText: 'Opt' }).getByRole('button', { name: /^Opt/ });
  await opt.press('Enter');
  await expect(panel(page).locator('app-cards-detail')).toBeVisible();
  await expect(opt).toBeFocused();
  // Tab goes from the card to its plus, and Enter raises the 2 copies to 3. The button carries the
  // count in its label, so it has to be looked up by the new one.
  await page.keyboard.press('Tab');
  await page.keyboard.press('Enter');
  await expect(button(root, 'Increase quantity of Opt: 3')).toBeFocused();
  await expectSaid(page, 'Opt: 3');

  // The next card has it when the last copy has gone, and none of its buttons.
  const minus = rows.filter({ hasText: 'Lightning Bolt' }).getByRole('button', { name: /^Dec/ });
  // The locator matches only the start of the label, since the count in it changes with each
  // press: 3, 2, 1, and then the row is gone.
  for (let copies = 3; copies > 0; copies--) await minus.press('Enter');
  await expect(rows.filter({ hasText: 'Opt' })).toBeFocused();

  const { type } = searchBar(root);
  await type('t:goblin');
  await expect(root.locator('[aria-live]', { hasText: /\d+\s*Results/ })).toBeVisible();
  await type('no such card');
  await expectSaid(page, 'No search results.');
  await type('');
  await button(header, 'Save').press('Enter');
  await expectSaid(page, 'Synced');
  await expect(button(header, 'Edit')).toBeFocused();
  await expectAccessible(page, 'app-decklist-view');
});

test("an entry's price is edited by keys and speech alone", async ({ page, server }) => {
  const account = await server.signUp();
  const [opt] = await findCards(server, 'name=Opt');
  // The binder starts with 2 copies of one card. The single plus below makes them 3, which is the
  // quantity expected from the server at the end.
  const id = await saveBinder(server, account, [[opt!, 2]]);
  await (await openCollection(page, account)).press('Enter');
  const row = page.locator('app-binder-row');
  await choose(page, 'Display cards by mode', 'List');
  const header = page.locator('app-binder-header');
  await button(header, 'Edit').press('Enter');
  await button(row, 'Increase quantity of Opt: 2').press('Enter');
  await expectSaid(page, 'Opt: 3');

  const { type } = searchBar(page.locator('app-binder-view'));
  await type('no such card');
  await expectSaid(page, 'No search results.');
  await type('abrade');
  await expectSaid(page, '2 results');
  await expect(button(row, 'Abrade (foil)')).toBeVisible();
  await type('');

  // The name alone is a button: inside one, the buttons of the row might be out of reach.
  await expect(row.locator('button button, [role=button] button')).toHaveCount(0);
  // Shift+F10 is the usual key for a context menu, so the row's actions can be reached without a
  // right click.
  await button(row, 'Opt').press('Shift+F10');
  await actionMenu(page).entry('Edit details, price & condition').press('Enter');
  await expect(panel(page)).toBeFocused();
  await panel(page).getByLabel('Price sale').fill('2.50');
  await button(panel(page), 'Close').press('Enter');
  await expect(button(row, 'Opt')).toBeFocused();
  await button(header, 'Save').press('Enter');
  await expectSaid(page, 'Synced');
  // Read only after "Synced" was announced; earlier, the server might still hold the old binder.
  const saved = listify((await binderOnServer(server, account, id))?.cards);
  // An array here must match in length too, so the card that was only searched for must not have
  // been added. The typed "2.50" is stored as the number 2.5.
  expect(saved).toMatchObject([{ quantity: 3, details: { priceSale: 2.5 } }]);
  await expectAccessible(page, 'app-binder-view');
});
