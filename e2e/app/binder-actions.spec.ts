/*
 * Tests what can be done with the cards of a binder: import and export, adding, moving, undoing,
 * removing and sharing. The tests act through the page, then compare with the counts or entries
 * the server holds, mostly by polling because writes reach it later than the message on the
 * screen. The order of saving matters, since edits to an open binder wait for "Save" while a move
 * is stored by itself.
 */
import { readFile } from 'node:fs/promises';
import type { Locator, Page } from '@playwright/test';
import { listify } from '#cards/core/pure';
import { type Binder, getCardCount } from '#collection/core/pure';
import { expect, expectAccessible, test } from '../support';
import { button, field, settle } from '../support/account';
import { openImport, signInWithBinders } from '../support/binder-actions';
import { binderOnServer, binderTiles, openCollection, saveBinder } from '../support/binders';
import { FAILED_REQUEST, findCards, tilesOf } from '../support/catalogue';
import { actionMenu, holdUndoToasts, searchBar } from '../support/drivers';

/**
 * Adds up to 4 + 2 + 3 = 9 copies. The second name matches no card and has to be corrected by
 * hand. The first note contains a comma and doubled quotes, which in CSV stand for: From Ann,
 * "the" trader.
 */
const LIST = `Quantity,Name,Finish,Purchase Price,Notes
4,Goblin Guide,nonfoil,1.5,"From Ann, ""the"" trader"
2,Xyzzy Plugh,nonfoil,,
3,Island,foil,,`;

const toast = (page: Page) => page.locator('ion-toast');
const alert = (page: Page) => page.locator('ion-alert');
/**
 * Reduces a binder to what must survive an export. Entry ids such as refId are left out because
 * they differ between two binders, and sorting by card makes the order irrelevant.
 */
const contentOf = ({ cards }: Binder) =>
  listify(cards)
    .map(({ id, quantity, details }) => ({ id, quantity, details }))
    .sort((a, b) => a.id.localeCompare(b.id));

test('a list is imported and corrected, and its export imports to the same entries', async ({
  page,
  server,
}) => {
  // Triples the time limit.
  test.slow();
  const { ids, saved } = await signInWithBinders(page, server, { name: 'A' }, { name: 'B' });
  // Polls until the server counts 9 copies. That shows the save has arrived, and that the
  // corrected line kept its quantity of 2.
  const save = async (id?: string) => {
    await button(page.locator('app-binder-header'), 'Save').click();
    await expect.poll(async () => (await saved(id)).totalCards).toBe(9);
    return contentOf(await saved(id));
  };
  await page.goto(`/collection/${ids[0]}`);
  const first = await openImport(page);
  await field(first.dialog, 'Paste import here').fill(LIST);
  await button(first.dialog, 'Import').click();
  await button(alert(page), 'View errors').click();
  await expect(alert(page)).toHaveCount(0);
  await expect(first.dialog.locator('qv-import-line')).toHaveText([/Xyzzy.*No matching cards/]);
  await expectAccessible(page, 'qv-modal-binder-import');

  await first.dialog.locator('qv-import-line').click();
  const picker = page.locator('qv-modal-card-picker');
  await settle(page.locator('ion-modal').last());
  await searchBar(picker).type('Hill Giant');
  await expect(picker).toContainText('End of search results.');
  await picker.locator('qv-virtual-list qv-card-list-item').first().click();
  await button(picker, 'Continue').click();
  await expect(first.dialog).toContainText("No items to review in 'errors'");
  await first.finish();
  const imported = await save(ids[0]);

  await button(page.locator('app-binder-header'), 'Share').click();
  // Begins to wait before the menu is used, or the download could start unnoticed.
  const downloading = page.waitForEvent('download');
  await actionMenu(page).choose('Download CSV');
  const buffer = await readFile(await (await downloading).path());

  await page.goto(`/collection/${ids[1]}`);
  const second = await openImport(page);
  // The exported bytes are passed on unchanged, so the import has to cope with exactly what the
  // export wrote.
  await second.importFile({ name: 'binder.csv', mimeType: 'text/csv', buffer });
  await expect(alert(page)).toContainText('Import success');
  await button(alert(page), 'OK').click();
  await second.finish();
  // Compares the details as well as cards and quantities, so a value lost on the way through the
  // file shows up here.
  expect(await save(ids[1])).toEqual(imported);
});

test('a card is added from the cards page, moved by the keys, and moved back by undo', async ({
  page,
  server,
}) => {
  test.slow();
  const lists: Partial<Binder>[] = [{ name: 'Rares', type: 'trades' }, { name: 'Spares' }];
  const { ids, saved } = await signInWithBinders(page, server, ...lists);
  // Read from the server in the order of ids, so [0, 2] means none in Rares and two in Spares.
  const savedCounts = async () =>
    (await Promise.all(ids.map(saved))).map(({ cards }) => getCardCount(cards));
  const [menu, picker] = [actionMenu(page), page.locator('qv-modal-binder-picker')];
  // Clicks the row only if it isn't selected yet, then raises the quantity with the arrow key and
  // confirms with Enter. Adding starts at 1, so one press gives 2. For the move, four presses
  // still end at 2, since the binder holds no more copies than that.
  const pick = async (name: string, raises: number) => {
    await settle(page.locator('ion-modal'));
    const row = picker.getByRole('option', { name });
    if ((await row.getAttribute('aria-selected')) !== 'true') await row.click();
    for (let press = 0; press < raises; press++) await page.keyboard.press('ArrowRight');
    await page.keyboard.press('Enter');
  };
  await page.goto('/cards?q=Hill%20Giant');
  await tilesOf(page).first().click({ button: 'right' });
  await menu.choose('Add to Binder');
  await pick('Rares', 1);
  await expect(toast(page)).toContainText('Added (2) Hill Giant to Rares.');
  await button(toast(page), 'View binder').click();

  const tile = page
    .locator('app-binder-cards')
    .getByRole('button', { name: /^Hill Giant/ })
    .first();
  await tile.click({ button: 'right' });
  await menu.choose('Move to deck or binder...');
  await menu.choose('Move to Binder');
  await pick('Spares', 4);
  await expect(toast(page)).toContainText('Moved (2) Hill Giant to Spares.');
  // The copies were only added to the first binder, whose edits wait for "Save".
  await expect.poll(savedCounts).toEqual([0, 2]);
  await button(toast(page), 'Undo').click();
  await expect(page.locator('app-binder-header')).toContainText(/2 trades/i);
  // After the undo the server has two copies in Rares, although that binder had not been saved
  // before the move.
  await expect.poll(savedCounts).toEqual([2, 0]);
});

test('a move that a closed page has cut off is finished from any page', async ({
  page,
  context,
  server,
  expectedErrors,
}) => {
  test.slow();
  expectedErrors.push(FAILED_REQUEST, /Http failure/);
  const account = await server.signUp();
  const [card] = await findCards(server, 'name=Abrade');
  const from = await saveBinder(server, account, [[card!, 2]], { name: 'Rares' });
  const to = await saveBinder(server, account, [], { name: 'Spares' });
  // Gives the two counts in the order from, to. A binder that isn't found counts as 0.
  const counts = async () => {
    const found = await Promise.all([from, to].map((id) => binderOnServer(server, account, id)));
    return found.map((one) => getCardCount(one?.cards ?? {}));
  };
  await (await openCollection(page, account, 'Rares')).click();
  const tile = page
    .locator('app-binder-cards')
    .getByRole('button', { name: /^Abrade/ })
    .first();
  await expect(tile).toBeVisible();
  // Set on the context and not the page, so that it also holds while the page closes. It has to be
  // lifted before the next page is opened.
  await context.route('**/api/**', (route) => route.abort());
  await tile.click({ button: 'right' });
  const menu = actionMenu(page);
  await menu.choose('Move to deck or binder...');
  await menu.choose('Move to Binder');
  const picker = page.locator('qv-modal-binder-picker');
  await settle(page.locator('ion-modal'));
  await picker.getByRole('option', { name: 'Spares' }).click();
  // Three presses ask for more than the two copies there are, which moves both.
  for (let press = 0; press < 3; press++) await page.keyboard.press('ArrowRight');
  await page.keyboard.press('Enter');
  await expect(page.locator('ion-toast')).toContainText('Moved');
  // Closing the page writes what isn't on the disk yet.
  await page.close();
  await context.unroute('**/api/**');
  // A page in the same context shares its storage, and there the unfinished move has to be found.
  const next = await context.newPage();
  // A page that shows no binder, so finishing the move can't depend on opening the collection.
  await next.goto('/news');
  await expect.poll(counts, { timeout: 30_000 }).toEqual([0, 2]);
});

test('on a phone, a message covers no bar, and a menu leaves the list in its place', async ({
  page,
  server,
}) => {
  await page.setViewportSize({ width: 390, height: 844 });
  await holdUndoToasts(page);
  // Twelve cards with one copy each make the list long enough to scroll and easy to count.
  const cards = (await findCards(server, 'cmc=2')).slice(0, 12);
  const account = await server.signUp();
  const id = await saveBinder(
    server,
    account,
    cards.map((card) => [card, 1]),
  );
  await openCollection(page, account);
  await page.goto(`/collection/${id}`);
  // Removes a card through its menu and returns how far down "Undo" sits. The toast moves while it
  // opens, so it is measured after settling. Without a box the result is 0, which fails the
  // comparisons that follow.
  const remove = async (card: Locator) => {
    // A long press leaves the focus where it was.
    await card.dispatchEvent('contextmenu');
    await actionMenu(page).choose('Remove');
    await expect(toast(page)).toContainText('Removed');
    await settle(toast(page));
    const top = (await button(toast(page), 'Undo').boundingBox())?.y;
    return top ?? 0;
  };
  const tiles = binderTiles(page).all;
  const save = button(page.locator('app-binder-top-bar'), 'Save');
  const top = await remove(tiles.first());
  // The infinite height makes the comparison fail if "Save" has no box, where a default of zero
  // would let it pass.
  const { y, height } = (await save.boundingBox()) ?? { y: 0, height: Infinity };
  expect(top).toBeGreaterThan(y + height);
  await save.click();
  // Twelve copies less the removed one.
  await expect
    .poll(async () => getCardCount((await binderOnServer(server, account, id))?.cards))
    .toBe(11);

  // The first toast has to go, or the next measurement could be taken from it.
  await button(toast(page), 'Close').click();
  await expect(toast(page)).toHaveCount(0);
  // Puts the focus on the first tile before scrolling away from it. A menu that returned the focus
  // there on closing would pull the list back to the top.
  await tiles.first().getByRole('button').first().focus();
  await tiles.nth(8).scrollIntoViewIfNeeded();
  const below = await remove(tiles.nth(6));
  // The neighbour of the removed tile is still in view, so the list kept its place.
  await expect(tiles.nth(5)).toBeInViewport();
  const bar = await searchBar(page.locator('app-binder-view')).field.boundingBox();
  expect(below).toBeGreaterThan(bar ? bar.y + bar.height : Infinity);

  // Brings "Save" back into view with the toast still open. The toast has to sit below it now, and
  // not where it was measured before.
  await save.scrollIntoViewIfNeeded();
  const undo = await button(toast(page), 'Undo').boundingBox();
  const returned = await save.boundingBox();
  expect(undo?.y).toBeGreaterThan(returned ? returned.y + returned.height : Infinity);
});

test("a private binder's link is shared only after it was made public", async ({
  page,
  context,
  server,
}) => {
  await context.grantPermissions(['clipboard-read', 'clipboard-write']);
  const [{ id, oracle_id } = { id: '', oracle_id: '' }] = await findCards(server, 'name=Shock');
  // Cards are grouped by oracle_id, then by card id, and each card has a list of entries with
  // their own quantity and details.
  const cards = {
    [oracle_id]: {
      [id]: [{ refId: crypto.randomUUID(), quantity: 1, details: { finish: 'nonfoil' as const } }],
    },
  };
  const { ids } = await signInWithBinders(page, server, { name: 'Mine', private: true, cards });
  // Sends no account with the request, so it sees what a stranger would. The name is undefined as
  // long as the reply holds no binder.
  const strangerSees = async () =>
    (await server.request<{ doc?: Binder }>(`GET /api/binders/${ids[0]}`)).body.doc?.name;
  // The alert asks about making the binder public; its answer decides whether there is anything to
  // share.
  const shareLink = async (answer: string) => {
    await button(page.locator('app-binder-header'), 'Share').click();
    await actionMenu(page).choose('Share Link');
    await button(alert(page), answer).click();
    await expect(alert(page)).toHaveCount(0);
  };
  await page.goto(`/collection/${ids[0]}`);
  await shareLink('Cancel');
  // Cancelling must leave the binder as private as it was.
  expect(await strangerSees()).toBeFalsy();

  await shareLink('Make public');
  await expect(toast(page)).toContainText('Copied to clipboard.');
  expect(await page.evaluate(() => navigator.clipboard.readText())).toContain(
    `/collection/${ids[0]}`,
  );
  // A copied link is of use only if the binder can be read without signing in, so the server is
  // asked again.
  expect(await strangerSees()).toBe('Mine');
});
