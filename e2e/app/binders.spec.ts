/*
 * Drives the binder pages in a real browser and compares what they show with what the server
 * stored. The tests sign up a new account with a saved binder through `prepare`, so the expected
 * numbers follow from its 2 + 5 cards. Page steps come next, and where a save matters the server
 * is polled, because a save reaches it some time after the click. Offline and conflict cases are
 * made by blocking the page's API requests while the test itself still talks to the server
 * directly.
 */
import type { Page } from '@playwright/test';
import { readFile } from 'node:fs/promises';
import { listify } from '#cards/core/pure';
import { expect, expectAccessible, SIZES, test } from '../support';
import { button, field } from '../support/account';
import {
  type Account,
  binderOnServer,
  binderTiles,
  openCollection,
  saveBinder,
} from '../support/binders';
import { FAILED_REQUEST, findCards } from '../support/catalogue';
import { actionMenu, searchBar, step, typeText } from '../support/drivers';
import type { Server } from '../support/server';

const header = (page: Page) => page.locator('app-binder-header');
const search = (page: Page) => searchBar(page.locator('app-binder-search-bar'));
const segment = (page: Page, name: string) => page.locator('ion-segment-button', { hasText: name });

/** An account with a saved binder of 2 Abrade and 5 Counterspell. */
async function prepare(server: Server, fields = {}) {
  const account = await server.signUp();
  // The outer pattern takes the first card of each result. Both searches must find something,
  // since the `!` further down silences the compiler but checks nothing at run time.
  const [[abrade], [counterspell]] = [
    await findCards(server, 'name=Abrade'),
    await findCards(server, 'name=Counterspell'),
  ];
  // Entries are saved as Abrade, then Counterspell; the conflict test relies on Abrade being
  // first. `fields` sets binder properties such as `private` or `name`.
  const id = await saveBinder(
    server,
    account,
    [
      [abrade!, 2],
      [counterspell!, 5],
    ],
    fields,
  );
  return { account, id };
}

/**
 * Returns a poll rather than the entries, so callers must chain a matcher and await it. The binder
 * is read again on each try until the matcher holds or 20 seconds have passed.
 */
function savedEntries(server: Server, account: Account, id: string) {
  return expect.poll(async () => listify((await binderOnServer(server, account, id))?.cards), {
    timeout: 20_000,
  });
}

async function addCopy(page: Page, name: string): Promise<void> {
  const tile = binderTiles(page).of(name).first();
  await tile.getByRole('button', { name }).first().click();
  await step(tile, 'Increase').click();
}

test.use({ actionTimeout: 20_000 });
// Triples the time limit of each test here, as single actions and polls may already take 20
// seconds.
test.beforeEach(() => test.slow());

test('a binder is made, filled by search, saved, reverted, valued and exported with the keys', async ({
  page,
  server,
}) => {
  await page.setViewportSize(SIZES.desktop);
  const { account } = await prepare(server);
  await openCollection(page, account);
  await expectAccessible(page);
  await button(page, 'Create new').click();
  await typeText(field(page, 'Binder name'), 'Red cards');
  await field(page, 'Binder name').press('Enter');
  await expect(page.getByText('No cards in binder.')).toBeVisible();
  // The address is read once, without retries, so the wait for the empty binder has to come first.
  // The path splits into '', 'collection' and the id; the slice cuts off a side route that may
  // follow directly, as in `id(detail:...)`.
  const id = new URL(page.url()).pathname.split('/')[2]?.slice(0, 36) ?? '';

  await button(page.locator('app-binder-notices'), 'Add cards').click();
  await search(page).submit('lightning bolt');
  await search(page).left();
  await expect(binderTiles(page).all.first()).toBeVisible();
  // No other step before the save sets a quantity, so the 2 expected on the server has to come
  // from these keys.
  for (const key of ['ArrowDown', 'ArrowRight', 'ArrowRight', 'Enter'])
    await page.keyboard.press(key);
  await segment(page, 'Details').click();
  // Typed with a decimal comma, yet the server must hold the number 1.5.
  await typeText(page.getByRole('textbox', { name: 'Price acquired' }), '1,5');
  await typeText(field(page, 'Notes'), 'From Ann');
  await page.keyboard.press('ControlOrMeta+s');
  // An array matcher also compares the length, so exactly one entry may exist, though it may have
  // further fields.
  await savedEntries(server, account, id).toMatchObject([
    { quantity: 2, details: { priceAcquired: 1.5, notes: 'From Ann' } },
  ]);

  await page.goto(`/collection/${id}?edit`);
  // Makes 2 + 1 = 3 copies, left unsaved so that there is a change to view and revert.
  await addCopy(page, 'Lightning Bolt');
  await expect(header(page)).toContainText('3 haves');
  await button(header(page), 'View changes').click();
  await segment(page, 'General').click();
  await expect(page.locator('qv-change-list')).toHaveCount(0);
  // A second press within half a second is dropped.
  await expect(async () => {
    await button(header(page), 'View changes').click();
    await expect(page.locator('qv-change-list')).toContainText('+1', { timeout: 2000 });
  }).toPass();
  await expectAccessible(page);
  // Clicking the entry in the change list takes the added copy back, from 3 to 2.
  await page.locator('qv-change-list').getByText('Lightning Bolt').click();
  await expect(header(page)).toContainText('2 haves');

  await button(page, 'charts').click();
  // 2 copies at 1.50 each.
  await expect(page.locator('qv-list-summary')).toContainText(/Cost basis\s*\$3\.00/);
  await expectAccessible(page);
  await button(header(page), 'Share').click();
  // Listening starts before the menu choice, because a download that began earlier would be
  // missed.
  const [download] = await Promise.all([
    page.waitForEvent('download'),
    actionMenu(page).choose('Download CSV'),
  ]);
  expect(await readFile(await download.path(), 'utf8')).toContain('Lightning Bolt');
});

test.describe('on a phone', () => {
  test.use({ viewport: SIZES.phone, hasTouch: true });

  test('search results are selected and deleted, and a deleted binder comes back whole', async ({
    page,
    server,
  }) => {
    const { account } = await prepare(server);
    await (await openCollection(page, account)).tap();
    const tiles = binderTiles(page);
    await expect(tiles.all).toHaveCount(2);
    // Of the two instants just Counterspell is blue, so one tile remains.
    await search(page).submit('t:instant c:u');
    await expect(page.getByText('End of results in this binder.')).toBeVisible();
    await expect(tiles.all).toHaveCount(1);

    await button(page, 'Select').tap();
    await actionMenu(page).choose('Select all search results');
    // One step down from 5 leaves 4 of the 5 copies selected.
    await step(tiles.all, 'Decrease').tap();
    await expect(tiles.all).toContainText('4 / 5');
    await expectAccessible(page);
    await button(page, '4 selected').tap();
    await actionMenu(page).choose(/^Delete/);
    await expect(tiles.all.locator('.diamonds')).toHaveAttribute('aria-label', 'Quantity: 0');
    // The message about the selection may still be fading out.
    await button(page.locator('ion-toast', { hasText: 'Deleted' }), 'Undo').tap();
    await expect(tiles.all).toContainText('4 / 5');

    await button(page.locator('app-binder-top-bar'), 'Actions').tap();
    await actionMenu(page).choose(/^Delete/);
    await page.locator('ion-alert button').last().tap();
    await expect(page.getByText('Track your first binder!')).toBeVisible();
    // The toast of the earlier undo may still be in the page, hence the last button.
    await button(page, 'Undo').last().tap();
    // 2 + 5 again, which also shows that the first undo gave back every copy.
    await expect(page.getByRole('link', { name: 'Top Shelf' })).toContainText('7 haves');
  });
});

// Keeping the local edit gives 2 + 1 Abrade and 5 Counterspell, 8 in total. Keeping the incoming
// one leaves the 2 Abrade.
for (const [choice, total] of [
  ['Keep this', 8],
  ['Keep incoming', 2],
] as const) {
  test(`edits made offline meet those of another device: ${choice}`, async ({
    page,
    context,
    server,
    expectedErrors,
  }) => {
    expectedErrors.push(FAILED_REQUEST, /Status: 0|409/);
    const { account, id } = await prepare(server);
    await (await openCollection(page, account)).click();
    await expect(binderTiles(page).all).toHaveCount(2);

    // Blocks the page's own requests; `server.request` below does not pass through this route.
    await context.route('**/api/**', (route) => route.abort());
    // A part of a name is still matched offline, whereas `t:instant` below needs the server and
    // shows the failure.
    await search(page).submit('abra');
    await expect(binderTiles(page).all).toHaveCount(1);
    await search(page).submit('t:instant');
    await expect(page.locator('qv-request-failed')).toBeVisible();
    await search(page).submit('');
    await button(header(page), 'Edit').click();
    await addCopy(page, 'Abrade');
    await button(header(page), 'Save').click();

    // The offline save has not arrived, so this is still the binder of 7. Cutting it to its first
    // entry plays the other device, and the notice after the reload counts 8 - 2 = 6 removed
    // cards.
    const saved = await binderOnServer(server, account, id);
    const cards = Object.fromEntries(Object.entries(saved?.cards ?? {}).slice(0, 1));
    await server.request(`PUT /api/users/${account.user.id}/binders/${id}`, {
      token: account.token,
      body: { ...saved, cards },
    });
    await context.unroute('**/api/**');
    await page.reload();
    await expect(page.getByText('removing 6 cards from your binder')).toBeVisible({
      timeout: 20_000,
    });
    await button(page, choice).click();
    await expect(page.getByText('A conflict occurred')).toHaveCount(0);
    await expect(header(page)).toContainText(`${total} haves`);
    await savedEntries(server, account, id).toHaveLength(total === 2 ? 1 : 2);
  });
}

test('a stranger finds a binder once it is public, reads it and copies it', async ({
  page,
  browser,
  server,
  expectedErrors,
}) => {
  expectedErrors.push(FAILED_REQUEST, /40[34]/);
  const { account, id } = await prepare(server, { private: true });
  const stranger = await prepare(server, { name: 'Mine' });
  await openCollection(page, stranger.account, 'Mine');
  await page.goto(`/collection/${id}`);
  await expect(page.getByText('was not in the database')).toBeVisible();

  // A page made from the browser gets a context of its own, so owner and stranger stay signed in
  // side by side.
  const owner = await browser.newPage({ baseURL: server.url });
  await (await openCollection(owner, account)).click();
  await button(header(owner), 'Top Shelf').click();
  await button(owner, 'Make public').click();
  await button(owner.locator('ion-alert'), 'Make public').click();
  // Closing the owner's page before the server has the change could cut the request off.
  await expect
    .poll(async () => (await binderOnServer(server, account, id))?.private, { timeout: 20_000 })
    .toBe(false);
  await owner.close();

  // Asks for edit mode by address, which must not give a stranger any rights. The tiles are
  // awaited before the missing Save button, as a count of 0 would also hold on a page still
  // loading.
  await page.goto(`/collection/${id}(detail:collection/edit-details/${id})?edit`);
  await expect(field(page, 'Binder name')).not.toBeEditable();
  await expect(binderTiles(page).all).toHaveCount(2);
  await expect(button(page, 'Save')).toHaveCount(0);
  await page.goto(`/collection/${id}(detail:collection/binder-clone/${id})`);
  await button(page, 'Continue').click();
  // The original's header may still be in the page, so the last one is taken for the copy.
  await expect(button(header(page).last(), 'Edit')).toBeVisible();
  await expect(header(page).last()).toContainText('7 haves');
});
