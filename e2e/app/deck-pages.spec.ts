/*
 * Drives the deck list, the side pages next to it and the full deck page in a real browser. Tests
 * that need decks of their own put them on the server through `deckOwner` and call `rememberIn` on
 * the browser context before the first navigation. They then act on the page and compare what it
 * shows, and often also what `owner.decks()` returns. Saves reach the server some time after the
 * click, so those comparisons are polled.
 */
import type { Page } from '@playwright/test';
import { SAMPLE_DECK_IDS } from '../../backend/decks/sample-deck-ids';
import { expect, expectAccessible, SIZES, test } from '../support';
import { button, field, settle, storedText } from '../support/account';
import { choose, FAILED_REQUEST, findCards } from '../support/catalogue';
import { deckOwner, sampleDeck } from '../support/deck-owner';
import { actionMenu, searchBar, typeText } from '../support/drivers';

const SLOW = { timeout: 20_000 };
const names = (page: Page) => page.locator('app-deck-row .name');
/**
 * Fills the router outlet named `detail` next to the list: `manage-tags` gives
 * `/decks(detail:decks/manage-tags)`.
 */
const openSide = (page: Page, path: string) => page.goto(`/decks(detail:decks/${path})`);
/**
 * `hasText` matches a part of the label in any case, and a click fails on several matches, so the
 * name must fit one segment button only.
 */
const showSegment = (page: Page, name: string) =>
  page.locator('qv-segment-bar ion-segment-button', { hasText: name }).click();

// Requests that a service worker handles can slip past `page.route`, which the conflict tests
// below need to cut the connection.
test.use({ viewport: SIZES.desktop, serviceWorkers: 'block' });
test.beforeEach(() => test.slow());

test('a visitor sees examples, and makes one deck of a pasted list', async ({ page }) => {
  await page.setViewportSize(SIZES.phone);
  await page.goto('/decks');
  await expect(page.locator('app-deck-row qv-tag').first()).toHaveText('example');

  await button(page, 'New').first().click();
  await button(page, 'Import').click();
  const dialog = page.locator('ion-modal', { has: page.locator('qv-modal-deck-import') });
  await dialog.getByRole('textbox').fill('4 Lightning Bolt\n\nSideboard\n2 Shock');
  await dialog.locator('ion-footer ion-button').last().click();
  await page.locator('ion-alert button').last().click();
  await expect(page.getByText('4 - Lightning Bolt')).toBeVisible();
  // A new deck begins as a Commander deck.
  await expect(page.getByText('This format has no sideboard')).toBeVisible();
  await showSegment(page, 'Details');
  await typeText(field(page, 'Deck name'), '<img src=x onerror=alert(1)>');
  await page.keyboard.press('Enter');
  await page.keyboard.press('Enter');
  // The `<` and the space of the name have each become a hyphen, which gives `-img-src`. The last
  // part of the path is the id.
  await expect(page).toHaveURL(/\/decks\/-img-src[\w-]+\/[\w-]+/);

  await page.goto('/decks');
  // Compares text content, so the name passes only if it is shown as written. Rendered as markup,
  // it would be an image without text.
  await expect(names(page)).toHaveText(['<img src=x onerror=alert(1)>']);
});

test('decks are found, sorted, tagged and archived', async ({ page, context, server }) => {
  const owner = await deckOwner(server);
  // Emptied tags leave Angels as the only tagged deck. The checks of `qv-tag` below rely on this,
  // as they accept a single match.
  await owner.putDeck({ ...(await sampleDeck(server, SAMPLE_DECK_IDS.burn)), tags: [] });
  // `constructor` is also a property that plain objects inherit, so a count or color looked up by
  // tag in such an object would find something that nobody stored.
  await owner.putDeck({ name: 'Angels', tags: ['constructor'] });
  await owner.rememberIn(context);
  await openSide(page, 'manage-tags');
  await expect(names(page)).toHaveText(['Angels', 'Boros Burn'], SLOW);
  await expectAccessible(page);

  await searchBar(page).type('lightning bo');
  // An array demands exactly as many elements as it has entries, so this also proves that Angels
  // has left the list.
  await expect(page.locator('app-deck-row .second')).toHaveText(['Main: Lightning Bolt']);
  await button(page, 'Clear search').last().click();
  await choose(page, 'Sort decks by', 'Name: Z-A');
  await expect(names(page)).toHaveText(['Boros Burn', 'Angels']);

  await button(page, 'Change color of Constructor').click();
  await button(page, 'Color 9').click();
  await button(page, 'Continue').click();
  await expect(page.locator('app-deck-row qv-tag')).toHaveCSS(
    'background-color',
    'rgb(81, 168, 231)',
  );
  await button(page, 'Constructor (1)').click();
  await actionMenu(page).choose('Rename');
  await expect(page.locator('ion-alert input')).toBeFocused();
  await settle(page.locator('ion-alert'));
  await typeText(page.locator('ion-alert input'), 'Wings');
  await button(page, 'Submit').click();
  // Typed as `Wings`, the tag comes back in lower case here and in the saved data. A comparison
  // with a string heeds case.
  await expect(page.locator('app-deck-row qv-tag')).toHaveText('wings');

  await button(page, 'Actions for Boros Burn').click();
  await actionMenu(page).choose('Archive');
  await expect(names(page)).toHaveText(['Angels']);
  // Archiving is stored as a tag too: Boros Burn, which had none, adds `archived` to the `wings`
  // of Angels. Sorting makes the order of the decks irrelevant.
  const savedTags = async () => (await owner.decks()).flatMap(({ tags }) => tags).sort();
  await expect.poll(savedTags, SLOW).toEqual(['archived', 'wings']);
});

test('a deck without format or tags is not hidden without a word', async ({
  page,
  context,
  server,
}) => {
  const owner = await deckOwner(server);
  await owner.putDeck({ name: 'Angels' });
  await owner.rememberIn(context);
  await page.goto('/decks');
  await expect(names(page)).toHaveText(['Angels'], SLOW);
  // The reload below has to start from this stored text, so the test must not go on before it is
  // written.
  await expect.poll(() => storedText(page), SLOW).toContain('not tagged');
  await owner.putDeck({ name: 'Bare', format: undefined });
  await page.reload();
  // The total counts both decks whatever the filters show. Waiting for it proves that the second
  // one has arrived before the filters are reset.
  await expect(page.locator('.totals')).toContainText('Decks: 2', SLOW);
  await button(page, 'Reset filters').click();
  await expect(names(page)).toHaveText(['Angels', 'Bare']);
});

test('the order of the groups alone is saved, and needs are counted once', async ({
  page,
  context,
  server,
}) => {
  const [{ id, oracle_id } = { id: '', oracle_id: '' }] = await findCards(server, 'name=Shock');
  // The same card goes into the main deck and the sideboard, two copies each, under a separate tag
  // and `refId`. The two tags make two groups.
  const entry = (tag: string) => ({
    id,
    oracle_id,
    refId: tag,
    quantity: 2,
    details: { tags: [tag] },
  });
  const owner = await deckOwner(server);
  const deck = await owner.putDeck({ main: [entry('burn')], sb: [entry('spare')] });
  for (const type of ['haves', 'wants']) {
    await owner.putBinder({
      type,
      cards: { [oracle_id]: { [id]: [{ refId: type, quantity: 1 }] } },
    });
  }
  await owner.rememberIn(context);
  await openSide(page, `decklist-tools/${deck.id}/groups`);

  await button(page, 'Enable').click();
  const handles = page.locator('ion-reorder button');
  // The groups start as burn, other, spare. This key press gives burn, spare, other, and dragging
  // the first to the end then gives spare, other, burn.
  await handles.nth(2).press('ArrowUp');
  await expect(button(page, 'Move Spare, position 2 of 3')).toBeFocused();
  // Measured after the key press, so the point belongs to the handle that is first by now.
  const { x, y } = (await handles.first().boundingBox())!;
  // Ionic loads its gestures a moment after the page.
  await expect(async () => {
    // A failed attempt leaves the button pressed, so each one begins by letting go.
    await page.mouse.up();
    await page.mouse.move(x + 20, y + 20);
    await page.mouse.down();
    await page.mouse.move(x + 20, y + 140, { steps: 10 });
    const last = page.locator('.group').last();
    // The last group has moved up once the dragged one has passed it. Only then does letting go
    // drop Burn at the end.
    await expect(last).toHaveAttribute('style', /translateY\(-/, { timeout: 5000 });
  }).toPass();
  await page.mouse.up();
  await expect(button(page, 'Move Burn, position 3 of 3')).toBeVisible();

  await showSegment(page, 'Needed Cards');
  // Four copies are needed, two in each part. One is in the `haves` binder and one in the `wants`
  // binder, so 4 - 1 - 1 = 2 are missing.
  await expect(page.getByText('Missing: 2, Wanted: 1')).toBeVisible(SLOW);
  await expect(button(page, 'Buy needed')).toBeVisible();

  await showSegment(page, 'General');
  await page.getByText('Deck history').click();
  await expect(page.locator('app-history-segment')).toBeVisible();
  await showSegment(page, 'Changes');
  await expect(page.getByText('Changed settings: group order.')).toBeVisible();
  await button(page, 'Save').click();
  const savedOrder = async () => (await owner.decks())[0]?.details?.tags;
  await expect.poll(savedOrder, SLOW).toEqual(['spare', 'other', 'burn']);
});

test('"Settings & display" returns from another segment', async ({ page, context, server }) => {
  const owner = await deckOwner(server);
  const deck = await owner.putDeck({ name: 'Burn' });
  await owner.rememberIn(context);
  await page.goto(`/decks/burn/${deck.id}`);
  // The second round chooses the same entry after the segment was changed by hand, which must lead
  // back to it once more.
  for (let time = 0; time < 2; time++) {
    await button(page, 'Actions').click();
    await actionMenu(page).choose('Settings & display');
    await expect(page.getByRole('tab', { name: 'Display', selected: true })).toBeVisible();
    await showSegment(page, 'General');
    await expect(page.getByRole('tab', { name: 'General', selected: true })).toBeVisible();
  }
});

// Each choice is paired with the one name that must remain afterwards, in the field as well as on
// the server.
for (const [choice, kept] of [
  ['Keep these changes', 'Mine'],
  ['Undo all', 'Theirs'],
] as const) {
  test(`an offline save that conflicts is resolved by "${choice}"`, async ({
    page,
    context,
    server,
    expectedErrors,
  }) => {
    expectedErrors.push(FAILED_REQUEST, /sync/i);
    const owner = await deckOwner(server);
    const deck = await owner.putDeck({ name: 'First' });
    await owner.rememberIn(context);
    await openSide(page, `edit-details/${deck.id}`);
    // The deck has to be on the page before the connection is cut, or there would be nothing to
    // edit.
    await expect(names(page)).toHaveText(['First'], SLOW);

    // Two patterns are needed to cover both the list of decks and the single deck below it. They
    // stop the page's requests only, so `owner` can still write.
    await page.route('**/api/users/*/decks**', (route) => route.abort());
    await page.route('**/api/users/*/decks/*', (route) => route.abort());
    await typeText(field(page, 'Deck name'), 'Mine');
    await button(page, 'Save').click();
    // Both names now replace `First`: `Mine` never left the browser, and `Theirs` is on the
    // server. They meet when the page reloads with its connection restored.
    await owner.putDeck({ ...deck, name: 'Theirs' });
    await page.unrouteAll();
    await page.reload();

    await expect(button(page, 'Keep these changes')).toBeVisible(SLOW);
    await button(page, choice).click();
    await expect(button(page, 'Keep these changes')).toBeHidden(SLOW);
    await expect(field(page, 'Deck name')).toHaveValue(kept);
    await expect
      .poll(async () => (await owner.decks()).map(({ name }) => name), SLOW)
      .toEqual([kept]);
  });
}

test("another user's deck can be read but not changed, and an unknown one says so", async ({
  page,
}) => {
  const { goblins } = SAMPLE_DECK_IDS;
  await openSide(page, `decklist-tokens/${goblins}`);
  await expect(page.getByText(/Your deck has \d+ cards that use tokens/)).toBeVisible();
  await openSide(page, `edit-notes/${goblins}`);
  await expect(field(page, 'Notes')).not.toBeEditable();
  await openSide(page, `decklist-tools/${goblins}`);
  await expect(page.getByText('Notes & strategy')).toBeVisible();
  // An absent element counts as hidden at once, so this proves something only after the line above
  // has seen the page's content.
  await expect(page.getByText('Import cards')).toBeHidden();
  await openSide(page, `edit-details/${goblins}`);
  await expect(names(page).first()).toBeVisible();
  // The side page for editing is gone from the URL, and just the list remains.
  await expect(page).toHaveURL('/decks');
  await openSide(page, `decklist-tools/${crypto.randomUUID()}`);
  await expect(page.getByText('This deck could not be loaded.')).toBeVisible();
});

test('the short URL of a deck keeps its query and its side page', async ({ page }) => {
  const { burn } = SAMPLE_DECK_IDS;
  // Put after the short path as one piece, it must come out unchanged behind the path that has
  // gained the deck's name.
  const rest = `(detail:decks/edit-notes/${burn})?from=mail`;
  await page.goto(`/decks/${burn}${rest}`);
  await expect(page).toHaveURL(`/decks/boros-burn/${burn}${rest}`);
});
