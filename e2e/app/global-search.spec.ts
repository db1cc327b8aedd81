/*
 * Exercises the search drawer that opens over any page, and the trade tool that shares its search
 * field. The tests open it by button or shortcut, type through a common driver and follow a result
 * to a card, a rule, a deck or a trade. Several read the browser's storage, because recent cards,
 * trades and search terms are kept there. Those checks also serve as waiting points, so that a
 * reload or sign-out comes after the data has been saved.
 */
import type { Page } from '@playwright/test';
import { expect, expectAccessible, SIZES, test } from '../support';
import { button, openAccount, settle, storedText } from '../support/account';
import { choose, FAILED_REQUEST, findCards } from '../support/catalogue';
import { searchBar, step, typeText } from '../support/drivers';

const searchOf = (page: Page) => page.locator('app-global-search');
const cardRow = (page: Page, name: string) =>
  searchOf(page).locator('app-card-row', { hasText: name });

/**
 * Returns the driver for the search field after the drawer has stopped moving, as clicks on a
 * sliding drawer could miss. The driver is built on locators, so it still works when the drawer
 * has been closed and opened again.
 */
async function openTool(page: Page, label: 'Search' | 'Trade tool') {
  await button(page, label).click();
  await expect(searchOf(page)).toBeVisible();
  await settle(page.locator('ion-menu.global-tools'));
  return searchBar(searchOf(page));
}

test('a card is found, opened, and listed as recent', async ({ page }) => {
  await page.goto('/cards');
  const bar = await openTool(page, 'Search');
  await bar.type('bolt');
  await cardRow(page, 'Lightning Bolt').click();
  await expect(page.locator('app-cards-detail')).toContainText('Lightning Bolt');
  await expect(searchOf(page)).toHaveCount(0);

  // The shortcut must open the drawer with the focus in its field, and the card opened a moment
  // ago must already be listed.
  await page.keyboard.press('ControlOrMeta+Shift+f');
  await expect(searchOf(page).locator('app-recent-segment')).toContainText('Lightning Bolt');
  await expect(bar.field).toBeFocused();
  await expectAccessible(page, 'app-global-search');
  await button(page, 'Clear recent items').click();
  await expect(searchOf(page)).toContainText('You have not viewed any cards.');
  await expect(button(page, 'Clear recent items')).toHaveCount(0);

  // Escape leaves the field first, and closes the search only then.
  await bar.type('t:creature (\\');
  await expect(button(page, 'Take me there')).toBeVisible();
  await page.keyboard.press('Escape');
  await expect(bar.field).not.toBeFocused();
  // The text has an unfinished group and a lone backslash at its end, which would throw if it were
  // used as a regular expression. It must be kept as typed when the field loses focus.
  await expect(bar.field).toHaveValue('t:creature (\\');
  await page.keyboard.press('Escape');
  await expect(searchOf(page)).toHaveCount(0);
});

test('a keyword leads into the rules above the sheet, and back up', async ({ page, server }) => {
  await page.setViewportSize(SIZES.phone);
  const [card] = await findCards(server, 'name=Shivan Dragon');
  await page.goto(`/cards(detail:cards/details/${card?.set_code}/${card?.collector_number}/x)`);
  const rule = page.getByRole('button', { name: /^702/ });
  await expect(async () => {
    // What loads above the keyword may push it from under the pointer.
    await button(page, 'Flying').hover();
    // A short limit, so that a hover which missed the moving keyword is repeated soon.
    await expect(rule).toBeVisible({ timeout: 2000 });
  }).toPass();
  await rule.click();

  const rules = page.locator('app-rules-segment');
  await expect(rules.locator('.lines')).toContainText(/flying/i);
  // Clearing the field must leave the open rule alone. The way out is through the two back
  // buttons, from rule 702 to chapter 7 and from there to the contents with the glossary.
  await button(rules, 'Clear search').click();
  await expect(searchBar(searchOf(page)).field).toHaveValue('');
  await rules.getByRole('button', { name: /Back from 702/ }).click();
  await rules.getByRole('button', { name: /Back from 7\./ }).click();
  await expect(button(rules, 'Glossary')).toBeVisible();

  await page.keyboard.press('Escape');
  await expect(searchOf(page)).toHaveCount(0);
  // Escape closes the layer on top only, so the card from which the keyword was followed is still
  // open.
  await expect(page.locator('app-cards-detail')).toBeVisible();
});

test('decks are found by the cards that they hold', async ({ page }) => {
  await page.goto('/cards');
  const bar = await openTool(page, 'Search');
  await searchOf(page).locator('ion-segment-button', { hasText: 'Decks' }).click();
  await bar.type('lightning bolt');
  await cardRow(page, 'Lightning Bolt').click();
  await expect(searchOf(page)).toContainText('The Mob Grows');
  await choose(page, 'Filter format', 'Modern');

  // The wait is set up before the clicks, or a fast request could pass unnoticed. In the pattern
  // %3E%3D4 is the encoded form of >=4: three clicks raise the number of copies from 1 to 4.
  const request = page.waitForRequest(/format=modern&format=Modern&oracle_id=.*%3E%3D4&populate/);
  await step(page, 'Increase').click({ clickCount: 3 });
  await request;
  // The text must begin with this deck, so results with fewer copies may no longer stand before
  // it.
  await expect(searchOf(page).locator('app-item-rows')).toHaveText(/^\s*Boros Burn/);
  await expectAccessible(page, 'app-global-search');
  await searchOf(page).getByText('Boros Burn').click();
  await expect(page).toHaveURL(/decks\/boros-burn/);
});

test('a trade is put together, edited, undone and cleared', async ({ page }) => {
  await page.goto('/cards');
  const bar = await openTool(page, 'Trade tool');
  const giving = page.getByRole('region', { name: 'Giving' }).locator('qv-trade-entry');
  const receiving = page.getByRole('region', { name: 'Receiving' }).locator('qv-trade-entry');
  const total = page.getByRole('status', { name: 'Giving total' });
  const picker = page.locator('qv-modal-card-picker');
  await bar.type('lightning bolt');
  await cardRow(page, 'Lightning Bolt').click();
  // A click on the row gives the card, while the button inside it receives one. Enter on that
  // button must do this alone and not also set off the row.
  await button(page, 'Receive Lightning Bolt').press('Enter');
  await expect(receiving).toHaveCount(1);

  await giving.click();
  await settle(page.locator('ion-modal'));
  await expectAccessible(page, 'qv-modal-card-picker');
  // The printing's line takes the place of the row's own name.
  const printing = picker.locator('qv-virtual-list qv-card-list-item').first();
  await expect(printing.locator('[slot=text]')).toBeVisible();
  await expect(printing.locator('qv-card-name')).toBeHidden();
  await button(picker, '3').click();
  await step(picker, 'Decrease').click({ clickCount: 2 });
  // The comma is typed as the decimal sign and must be read as 2.50. Three copies cost 7.50, and
  // the two clicks on Decrease bring the total down by a tenth, to 6.75.
  await typeText(picker.getByLabel('Custom price'), '2,50');
  await button(picker, 'Continue').click();
  await expect(total).toContainText('6.75');
  await expect(picker).toHaveCount(0);

  await giving.click();
  await settle(page.locator('ion-modal'));
  // Leaving the picker with Escape must change nothing. The same entry is opened again right
  // after, to be deleted.
  await page.keyboard.press('Escape');
  await expect(picker).toHaveCount(0);
  await giving.click();
  await button(picker, 'Delete').click();
  await expect(giving).toHaveCount(0);
  await button(page, 'Undo').click();
  // Undo has to restore the entry with its quantity and custom price, as a fresh entry would not
  // give this total.
  await expect(total).toContainText('6.75');
  await expectAccessible(page, 'app-global-search');

  await page.reload();
  await expect(total).toContainText('6.75');
  await button(page, 'Clear trade').click();
  await button(page, 'Yes').click();
  await expect(page.locator('qv-trade-entry')).toHaveCount(0);
  await expect(total).toContainText('0.00');
});

test('a card that was looked at can be traded when the names cannot be loaded', async ({
  page,
  server,
  expectedErrors,
}) => {
  expectedErrors.push(FAILED_REQUEST, /quick_search_values/);
  // The list of card names is cut off before the first page loads, so the search can find the card
  // only through what was stored when it was viewed.
  await page.route('**/quick_search_values', (route) => route.abort());
  const [card] = await findCards(server, 'name=Shivan Dragon');
  await page.goto(`/cards(detail:cards/details/${card?.set_code}/${card?.collector_number}/x)`);
  // Waits until the full card is in the storage. Without this the search could start too early and
  // find nothing.
  await expect.poll(() => storedText(page)).toContain('"purchase_uris"');
  const bar = await openTool(page, 'Trade tool');
  await bar.type('shivan');
  await cardRow(page, 'Shivan Dragon').click();
  await expect(page.locator('qv-trade-entry')).toContainText('Shivan Dragon');
});

test("a user's own decks are found, as plain text, until the sign-out", async ({
  page,
  server,
}) => {
  const account = await server.signUp();
  const [bolt] = await findCards(server, 'name=Lightning Bolt');
  const main = [{ id: bolt?.id, oracle_id: bolt?.oracle_id, quantity: 1 }];
  // The name contains markup on purpose. It has to appear with its tags as readable text, which
  // shows that it is not inserted as HTML.
  const body = { id: crypto.randomUUID(), name: '<b>xylo</b>', main };
  // Keeps the type of the path as a template with its method in front, where a plain string type
  // would lose that form.
  const path = `PUT /api/users/${account.user.id}/decks/${body.id}` as const;
  // The deck is stored before the account is opened in the browser, so it is there when the user's
  // decks are first loaded.
  await server.request(path, { body, token: account.token });
  await openAccount(page, account);

  await page.keyboard.press('ControlOrMeta+Shift+f');
  const bar = searchBar(searchOf(page));
  await expect(bar.field).toBeFocused();
  const lists = searchOf(page).locator('app-item-rows').first();
  await bar.type('xylo');
  await expect(lists).toContainText('<b>xylo</b>');
  await bar.type('lightning bolt');
  // The deck's name does not contain this term, so the result must come from the cards in it and
  // say in which part the match lies.
  await expect(lists).toContainText('Main: Lightning Bolt');
  await expect.poll(() => storedText(page)).toContain('"term":"lightning bolt"');

  await button(searchOf(page), 'Close').click();
  await button(page, 'Log out').click();
  await button(page, 'Yes').click();
  // The removal may still be running after the confirmation, so the storage is read repeatedly
  // until no trace of the deck or the term is left.
  await expect.poll(() => storedText(page)).not.toContain('xylo');
});
