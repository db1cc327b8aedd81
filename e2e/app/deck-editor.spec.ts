/*
 * Tests the deck editor from building a deck to syncing it, with decks that `serverDecks` creates
 * and reads directly on the server. `openDeck` opens one in a given display mode and returns the
 * editor's locators, which stay usable after a reload or a change of page. Edits are made on the
 * page and then compared with what the server has stored, by polling, because saving takes a
 * moment. Some tests also change the stored deck behind the page's back, or cut off the API, to
 * bring about conflicts and offline work.
 */
import type { Page } from '@playwright/test';
import { SAMPLE_DECK_IDS } from '../../backend/testing';
import { expect, expectAccessible, SIZES, test } from '../support';
import { button, field, mainMenu, openAccount } from '../support/account';
import { choose, FAILED_REQUEST, isCardSearch, scrollToEnd } from '../support/catalogue';
import { deckEditor, serverDecks, signUpAndIn, type StoredEntry } from '../support/deck-editor';
import { actionMenu, holdUndoToasts, searchBar, step, typeText } from '../support/drivers';

/**
 * Used as a deck name and as a tag. It has to show up letter by letter; if it were taken as HTML,
 * the text would be missing and the checks for it would fail.
 */
const MARKUP = '<img src=x onerror=alert(1)>';
/**
 * Reduces entries to their counts in stored order, so one comparison covers amounts, order and
 * missing or extra entries.
 */
const quantities = (entries: StoredEntry[]) => entries.map(({ quantity }) => quantity);

async function pickCard(page: Page, name: string): Promise<void> {
  // The last modal is the topmost one, should another still be open below it.
  const picker = page.locator('ion-modal').last();
  await searchBar(picker).type(name);
  await picker.locator('qv-card-list-item', { hasText: name }).first().click();
  await button(picker, 'Continue').click();
}

/** Opens a deck in a display mode, which only a wide window offers on this page. */
async function openDeck(page: Page, url: string, mode: string) {
  await page.goto(url);
  await choose(page, 'Display mode', mode);
  return deckEditor(page);
}

test.use({ viewport: SIZES.desktop, actionTimeout: 15_000, reducedMotion: 'reduce' });

test('a commander deck is built with mouse and keys, saved, and reverted', async ({
  page,
  server,
}) => {
  // "Undo" is clicked further down, after steps that can take longer than a toast usually stays.
  await holdUndoToasts(page);
  const decks = serverDecks(server, await signUpAndIn(page, server));
  const id = await decks.create({ name: MARKUP, format: 'commander' });
  const editor = await openDeck(page, `/decks/new/${id}?edit=true`, 'List');
  const search = searchBar(editor.root);
  await expect(editor.root.getByRole('heading', { level: 1 })).toHaveText(MARKUP);

  await button(editor.root, 'Import list').click();
  await field(page, 'Paste import here').fill('1 Goblin Guide\n1 Sol Ring\n20 Mountain');
  await button(page, 'Finish').click();
  await button(page, 'OK').click();
  await button(editor.root, 'Add commander').click();
  await pickCard(page, 'Krenko, Mob Boss');
  await expect(page.locator('#decklist_command_zone')).toContainText('Krenko, Mob Boss');

  // The search keeps to the commander's colours, and a singleton deck to one copy.
  await search.type("Atraxa, Praetors' Voice");
  await expect(
    editor.root.getByText("No search results in your commander's colors."),
  ).toBeVisible();
  await expect(search.field).toHaveValue("Atraxa, Praetors' Voice");
  await search.submit('lightning bolt');
  await editor.step('Lightning Bolt', 'Increase').click();
  // A commander deck is singleton, so after one Lightning Bolt the button must refuse a second.
  await expect(editor.step('Lightning Bolt', 'Increase')).toHaveAttribute('aria-disabled', 'true');
  await button(editor.root, 'See ideas').click();
  await step(editor.rows.first(), 'Increase').click();
  // The idea goes to the zone "Mine" and not into the deck, which is why it is absent from the
  // saved counts below.
  await expect(editor.zone('Mine')).toContainText('1');
  await editor.zone('Deck').click();

  await editor.row('Mountain').click({ button: 'right' });
  await actionMenu(page).choose('Edit details');
  // A comma ends a tag, so this types two of them. The first is saved in lower case, the one with
  // markup unchanged.
  await field(page, 'Add new tag').pressSequentially(`Mana,${MARKUP},`);
  // Typed with a decimal comma, which the field has to keep, while the saved value is the number
  // 12.5.
  await typeText(page.getByLabel('Price acquired'), '12,50');
  await expect(page.getByLabel('Price acquired')).toHaveValue('12,50');
  await field(page, 'Notes').pressSequentially('Old, worn.');
  await choose(page, 'Select condition', 'Near Mint');
  await expectAccessible(page);
  // The arrow adds one copy to the selected row: the 20 imported Mountains become 21.
  await page.keyboard.press('ArrowRight');
  await expect(editor.quantity('Mountain')).toHaveText('21');
  await expect(editor.legality).toHaveAccessibleName(/^NOT LEGAL/);

  await page.keyboard.press('ControlOrMeta+s');
  // In order of adding: Goblin Guide, Sol Ring, Mountain, Krenko, Lightning Bolt.
  await expect.poll(async () => quantities((await decks.get(id)).main)).toEqual([1, 1, 21, 1, 1]);
  const saved = await decks.get(id);
  // The commander is listed in the main deck too, and its entry in the command zone carries the
  // same `refId`.
  expect(saved.command[0]?.refId).toBe(saved.main[3]?.refId);
  expect(saved.main[2]?.details).toMatchObject({
    tags: ['mana', MARKUP],
    priceAcquired: 12.5,
    notes: 'Old, worn.',
    condition: 'near mint',
  });

  // Opened without `edit=true`, so the lock has to be released before anything can be changed.
  await page.goto(`/decks/new/${id}`);
  await editor.lock.click();
  // Undo takes back the removal of Sol Ring; Cancel then takes back the Mountain that went from 21
  // to 20. Both must end at the saved numbers.
  await editor.step('Sol Ring', 'Decrease').click();
  await button(page, 'Undo').click();
  await editor.step('Mountain', 'Decrease').click();
  await button(editor.root, 'Cancel').click();
  await button(page, 'Yes').click();
  await expect(editor.quantity('Mountain')).toHaveText('21');
  await expect(editor.quantity('Sol Ring')).toHaveText('1');

  await button(editor.root, 'Actions').click();
  await actionMenu(page).choose('Delete');
  // Looked up inside the alert, so that the menu entry of the same name can't be hit.
  await button(page.locator('ion-alert'), 'Delete').click();
  await expect(page).toHaveURL(/\/decks$/);
  await button(page, 'Undo').click();
  // Ionic keeps pages that were left in the document and marks them as hidden. The selector skips
  // those, since the name may still stand on one of them.
  await expect(
    page.locator('.ion-page:not(.ion-page-hidden)').getByText(MARKUP).first(),
  ).toBeVisible();
});

test.describe('on a phone', () => {
  test.use({ hasTouch: true });

  test('copies move one by one, and a companion keeps its sideboard copy', async ({
    page,
    server,
  }) => {
    const decks = serverDecks(server, await signUpAndIn(page, server));
    const id = await decks.create({ name: 'Burn' }, { main: { Shock: 4, Mountain: 20 } });
    const editor = await openDeck(page, `/decks/burn/${id}?edit=true`, 'List');
    // Made small only now, because the display mode is chosen in a wide window.
    await page.setViewportSize(SIZES.phone);

    await editor.row('Shock').getByText('Shock').tap();
    // Four taps for four copies. After the last one the row is gone, so the null stands for a
    // round without a number to check.
    for (const left of ['3', '2', '1', null]) {
      await button(editor.row('Shock'), 'Move one to Side').tap();
      if (left) await expect(editor.quantity('Shock')).toHaveText(left);
    }
    await button(editor.root, 'Deck actions').tap();
    await actionMenu(page).choose('Add companion');
    await pickCard(page, 'Lurrus');
    await editor.zone('Side').tap();
    await expect(editor.quantity('Lurrus')).toHaveText('1');
    // The row offers no way to take out the companion's single copy.
    await expect(editor.step('Lurrus', 'Decrease')).toHaveCount(0);

    await editor.row('Lurrus').locator('.thumbnail img.card-img--loaded').tap();
    const control = page.locator('ion-modal qv-open-entry qv-control-quantity');
    // The dialog does show the button, but disabled at one copy. Increase then makes two.
    await expect(step(control, 'Decrease')).toHaveAttribute('aria-disabled', 'true');
    await step(control, 'Increase').tap();
    await page.goBack();
    await editor.lock.tap();
    // Nothing but the lock was tapped to save. The sideboard holds the four moved Shocks, then two
    // copies of Lurrus.
    await expect.poll(async () => quantities((await decks.get(id)).sb)).toEqual([4, 2]);
  });
});

test('the way back to the top never covers the text of the problems', async ({ page, server }) => {
  // A low window makes this short deck long enough to scroll, without which there would be no way
  // back to the top to show.
  await page.setViewportSize({ width: 1000, height: 500 });
  const decks = serverDecks(server, await signUpAndIn(page, server));
  const names = ['Shock', 'Lightning Bolt', 'Goblin Guide', 'Lightning Helix', 'Mountain'];
  // Five names with four copies each make 20 cards, too few for the 60 that Modern asks for, so
  // there is a problem to display.
  const id = await decks.create(
    { name: 'Burn' },
    { main: Object.fromEntries(names.map((name) => [name, 4])) },
  );
  await page.goto(`/decks/burn/${id}`);
  const { root } = deckEditor(page);
  const problems = button(root, 'Problems');
  const scrollBack = button(root, 'Scroll back');
  // The problems start out unfolded. Folding them first lets the button appear, and unfolding them
  // must then hide it.
  await problems.click();
  await expect(problems).toHaveAttribute('aria-expanded', 'false');
  await scrollToEnd(page);
  await expect(scrollBack).toBeVisible();
  await problems.click();
  await expect(root.getByText('Modern needs at least 60 cards')).toBeVisible();
  await expect(scrollBack).toBeHidden();
});

test("another's deck can be searched but not changed", async ({ page, expectedErrors }) => {
  const editor = await openDeck(page, `/decks/burn/${SAMPLE_DECK_IDS.burn}?edit=true`, 'Compact');
  await expect(editor.legality).toHaveAccessibleName('UNKNOWN: Sign in to check this deck.');
  // The address asks for editing, but without being signed in there is no lock to open.
  await expect(editor.lock).toHaveCount(0);
  await expect(editor.quantity('Lightning Bolt')).toHaveText('4');
  await expectAccessible(page);

  // A piece from the middle of "Lightning Bolt", across the space, must be enough to find it.
  await searchBar(editor.root).submit('ning bol');
  await searchBar(editor.root).left();
  await expect(editor.rows).toHaveCount(1);
  // The shortcut for editing, a selection and the key for one copy less must change nothing, while
  // Enter still opens the card.
  for (const key of ['ControlOrMeta+e', 'ArrowDown', 'ArrowLeft', 'Enter'])
    await page.keyboard.press(key);
  await expect(page).toHaveURL(/Lightning/);
  await expect(editor.quantity('Lightning Bolt')).toHaveText('4');

  expectedErrors.push(FAILED_REQUEST);
  await page.route(isCardSearch, (route) => route.abort());
  await searchBar(editor.root).submit('t:land');
  await expect(editor.root.getByText('The request failed.')).toBeVisible();
  await page.unroute(isCardSearch);
  // Half the term, sent in a pause between two keys, may have failed first.
  const tryAgain = button(editor.root, 'Try again');
  await expect(async () => {
    // The button shows only after a failure, so it is clicked when present and skipped otherwise.
    // The short timeouts let the loop look again if it vanishes in between.
    if (await tryAgain.isVisible()) await tryAgain.click({ timeout: 2000 });
    await expect(editor.row('Mountain')).toBeVisible({ timeout: 5000 });
  }).toPass();
  await expect(editor.row('Lightning Bolt')).toHaveCount(0);

  await page.goto('/decks/gone/dec00000-0000-4000-8000-000000000999');
  await expect(editor.root.getByRole('alert')).toContainText('was not in the database');
});

test('offline edits last, and a conflict is settled either way', async ({
  page,
  server,
  expectedErrors,
}) => {
  test.slow(); // Five page loads, and axe in both themes.
  const decks = serverDecks(server, await signUpAndIn(page, server));
  const id = await decks.create({ name: 'Burn' }, { main: { Shock: 1, Mountain: 20 } });
  // Random ids, so the catalogue has no such card. Its three copies must survive the syncing
  // below, which is why the stored counts keep ending in 3.
  const unknown = {
    id: crypto.randomUUID(),
    oracle_id: crypto.randomUUID(),
    refId: 'lost',
    quantity: 3,
  };
  // Acts as a second device: it reads the stored deck, sets the Mountains and puts it back. The
  // entries are taken by position, Shock first and Mountain second.
  const elsewhere = async (mountains: number) => {
    const deck = await decks.get(id);
    await decks.put({
      ...deck,
      main: [deck.main[0]!, { ...deck.main[1]!, quantity: mountains }, unknown],
    });
  };
  // The Mountains stay at 20; this first call is there to add the unknown card.
  await elsewhere(20);
  expectedErrors.push(FAILED_REQUEST, /HttpRequestError|Http failure/);
  const editor = await openDeck(page, `/decks/burn/${id}?edit=true`, 'List');
  // Returns the poll itself, so that callers can attach their expected counts and await the
  // result.
  const stored = () =>
    expect.poll(async () => quantities((await decks.get(id)).main), { timeout: 30_000 });
  await expect(editor.quantity('Shock')).toHaveText('1');
  await expect(editor.legality).toHaveAccessibleName(/^NOT LEGAL/);

  // Cuts off the API alone. The page itself can still be reloaded, which is how the edit is shown
  // to have been kept in the browser.
  await page.route('/api/**', (route) => route.abort());
  await editor.step('Shock', 'Increase').click();
  await expect(editor.legality).toHaveAccessibleName('UNKNOWN: This deck has not been checked.');
  await editor.lock.click();
  await page.reload();
  await expect(editor.quantity('Shock')).toHaveText('2');
  await expect(editor.legality).toHaveAccessibleName('UNKNOWN: This deck has not been checked.');
  await page.unroute('/api/**');
  // The browser was online all along and would report no change, so the event is sent by hand to
  // start the sync.
  await page.evaluate(() => dispatchEvent(new Event('online')));
  await stored().toEqual([2, 20, 3]);

  const conflict = page.getByRole('region', { name: 'Sync conflict' });
  await editor.step('Shock', 'Increase').click();
  await elsewhere(24);
  await page.reload();
  // Here the deck has 3 + 20 + 3 = 26 cards and the incoming one 2 + 24 + 3 = 29, a difference of
  // 3.
  await expect(conflict).toContainText('removing 3 cards');
  await expectAccessible(page);
  await button(conflict, 'Keep this').click();
  // Keeping this version puts the Mountains back from 24 to 20 on the server as well.
  await stored().toEqual([3, 20, 3]);

  // The first conflict has to be gone before the next one is made, or the later click could meet
  // the old region.
  await expect(conflict).toHaveCount(0);
  await editor.step('Shock', 'Increase').click();
  await elsewhere(22);
  await page.reload();
  await button(conflict, 'Keep incoming').click();
  // The incoming deck wins as a whole: its 22 Mountains come in, and the fourth Shock added here
  // is dropped.
  await expect(editor.quantity('Mountain')).toHaveText('22');
  await expect(editor.quantity('Shock')).toHaveText('3');
});

test('an edit lands in the deck on screen, whichever pages were left', async ({ page, server }) => {
  const account = await server.signUp();
  const decks = serverDecks(server, account);
  const a = await decks.create({ name: 'Alpha' }, { main: { Mountain: 10 } });
  await decks.create({ name: 'Beta' }, { main: { Mountain: 20 } });
  await openAccount(page, account);
  const editor = await openDeck(page, `/decks/alpha/${a}?edit=true`, 'List');
  // Remembered so that the test can return to this very entry later, however many steps lie
  // between.
  const historyAtAlpha = await page.evaluate(() => history.length);

  await mainMenu(page).getByText('Cards & Prices').click();
  await expect(page.locator('app-cards')).toBeVisible();
  await mainMenu(page).getByText('My Decks').click();
  await page.getByText('Beta', { exact: true }).click();
  await expect(editor.root.getByRole('heading', { level: 1 })).toHaveText('Beta');
  await editor.lock.click();
  await expect(editor.quantity('Mountain')).toHaveText('20');
  // Renamed on the server while another deck is on screen, so the new name shows whether the old
  // page was brought up to date.
  await decks.put({ ...(await decks.get(a)), name: 'Alpha II' });
  await expect(async () => {
    // The wait starts before the click, so that a quick answer isn't missed. If a click brings no
    // request within two seconds, the whole step is repeated.
    const listed = page.waitForResponse(/\/users\/.*\/decks/, { timeout: 2000 });
    await button(mainMenu(page), 'Synced').click();
    await listed;
  }).toPass();
  await editor.step('Mountain', 'Increase').click();
  await expect(editor.quantity('Mountain')).toHaveText('21');

  // With a length of 3 at Alpha and 6 now, this goes back 3 entries in one jump, without opening
  // the pages between.
  await page.evaluate((length) => history.go(length - history.length), historyAtAlpha);
  await expect(editor.root.getByRole('heading', { level: 1 })).toHaveText('Alpha II');
  await editor.step('Mountain', 'Increase').click();
  await editor.lock.click();
  // One more than Alpha's 10. Had the edit reached Beta, or an older state of the page, this count
  // would not come out.
  await expect.poll(async () => quantities((await decks.get(a)).main)).toEqual([11]);
});
