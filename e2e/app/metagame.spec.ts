/*
 * Follows the metagame pages from a format to its archetypes, results, top cards and a saved deck.
 * Two tests ask the server for its archetypes first and compare the page with the answer, so no
 * archetype name is fixed here. The others drive the lists through failure, filtering and a change
 * of format.
 */
import type { Page } from '@playwright/test';
import type { Card } from '#cards/core/pure';
import type { Deck } from '#decks/core/pure';
import type { MetagameArchetype } from '#metagame/core/pure';
import { expect as baseExpect, expectAccessible, type Server, SIZES, test } from '../support';
import { button, mainMenu } from '../support/account';
import { openCollection, saveBinder } from '../support/binders';
import { choose } from '../support/catalogue';
import { actionMenu, searchBar } from '../support/drivers';

// A first visit waits for the back end to deal its events, and for the card database to start.
const expect = baseExpect.configure({ timeout: 45_000 });
test.describe.configure({ timeout: 240_000 });
test.use({ reducedMotion: 'reduce' });

const SAMPLE = 'Sample data: these results are made up.';
/**
 * Ionic leaves earlier pages in the document and marks them ion-page-hidden; without the filter
 * the locator could find one of those as well.
 */
const overview = (page: Page) => page.locator('app-metagame-overview:not(.ion-page-hidden)');
const tiles = (page: Page) => overview(page).locator('app-archetype-tile');

/**
 * Asks the server directly for the archetypes of a format. The cast to a list with a first entry
 * lets the tests destructure it without a check.
 */
async function archetypesOf(server: Server, format: string) {
  const path = `GET /api/metagame/archetypes/${format}?populate=true`;
  const { body } = await server.request<{ docs: MetagameArchetype[] }>(path);
  return body.docs as [MetagameArchetype, ...MetagameArchetype[]];
}

/**
 * Makes decks comparable: entries such as "4 abc" from the main deck and the sideboard go into one
 * sorted list, so their order doesn't matter. A card in both parts stays two entries, and no deck
 * gives an empty list.
 */
function copiesIn(deck: Deck | undefined): string[] {
  const entries = [...(deck?.main ?? []), ...(deck?.sb ?? [])];
  return entries.map(({ id, quantity }) => `${quantity} ${id}`).sort();
}

// The hint at the sort order may cover a control at any moment of a slow run. It also goes by itself,
// even while its button is about to be pressed.
test.beforeEach(({ page }) =>
  page.addLocatorHandler(page.getByText('Sort options including'), async (text) => {
    const hint = page.locator('qv-popover').filter({ has: text });
    await button(hint, 'Close')
      .click({ timeout: 2000 })
      .catch(() => undefined);
  }),
);

test('a visitor goes from a format to an archetype, its cards and a similar deck', async ({
  page,
  server,
}) => {
  const [top] = await archetypesOf(server, 'duel commander');
  await page.goto('/cards');
  await mainMenu(page).getByText('Metagame').click();
  await expect(overview(page)).toContainText(SAMPLE);
  await choose(page, 'Event formats', 'Duel Commander');
  await expect(tiles(page).first()).toContainText(top.name);
  await expectAccessible(page);

  await searchBar(overview(page)).type('no such card');
  await button(overview(page), 'Clear search').click();
  await tiles(page).first().click();
  const rows = page.locator('app-sample-deck .row');
  await expect(rows.first()).toContainText(top.name);
  await expect(page.locator('app-archetype-breakdown figure').first()).toContainText('% of decks');
  await expect(page.locator('qv-chart.qv-chart-rendered')).toHaveCount(3);
  // The first press goes to row 0 and the second to row 1, hence nth(1) below.
  for (const key of ['ArrowDown', 'ArrowDown']) await page.keyboard.press(key);
  await expect(rows.nth(1)).toHaveClass(/selected/);
  await page.keyboard.press('Enter');
  await expect(page).toHaveURL(/detail:cards\/details.*s=arch-cards/);

  await button(page, 'Similar decks').click();
  await expect(page).toHaveURL(/recent-events/);
  // The list has to come back from its URL, as one of its links is used next.
  await page.reload();
  await page.locator('app-metagame-recent-events').getByRole('link').first().click();
  await expect(page).toHaveURL(/\/decks\/sample-.*backURL=%2Fmetagame%2Fduel-commander%2Fdecks/);
});

test('on a phone, results survive a failed page and lead to a deck and back', async ({
  page,
  expectedErrors,
}) => {
  expectedErrors.push(/results\?page=1/);
  await page.setViewportSize(SIZES.phone);
  // Just this page fails; the first one loads, so the list has something to scroll.
  await page.route('**/metagame/results?page=1', (route) => route.abort());
  await page.goto('/metagame(detail:metagame/results-list)');
  const list = page.locator('app-metagame-results-list');
  const scrollDown = () =>
    list
      .locator('ion-content')
      .evaluate((content: HTMLIonContentElement) => content.scrollToBottom(0));
  await expect(list).toContainText(SAMPLE);
  await scrollDown();
  await expect(list).toContainText('The request failed.');
  await page.unroute('**/metagame/results?page=1');
  await button(list, 'Try again').click();
  // Scrolling to the end may load more and make the list longer, so both steps are repeated until
  // it has its full height of 100 * 60 = 6000 pixels.
  await expect(async () => {
    await scrollDown();
    expect((await list.locator('qv-virtual-list').boundingBox())?.height).toBe(100 * 60);
  }).toPass();

  await list.getByRole('button', { name: 'Event formats' }).click();
  await page.getByRole('checkbox', { name: 'Pauper' }).click();
  await button(page, 'OK').click();
  // Nothing without the text Pauper may be left. An empty list would pass as well, but the next
  // click needs a Pauper link.
  await expect(list.locator('.format').filter({ hasNotText: 'Pauper' })).toHaveCount(0);

  await list.getByRole('link', { name: 'Pauper League' }).last().click();
  const result = page.locator('app-metagame-results-detail');
  await result.getByRole('link', { name: '5-0' }).first().click();
  // The class [^(] rules out a bracket up to the end, so the detail outlet must have left the URL.
  await expect(page).toHaveURL(/\/decks\/sample-[^(]*$/);
  await page.locator('app-decklist-view ion-back-button').first().click();
  await expect(result).toContainText('Sample Pauper League');
});

test('the overview and the top cards share their format, and are cached', async ({ page }) => {
  await page.goto('/metagame/Modern(detail:metagame/top-cards)');
  const topCards = page.locator('app-metagame-top-cards').last();
  await expect(topCards).toContainText(SAMPLE);
  await expect(tiles(page).first()).toBeVisible();
  await choose(page, 'Select format', 'Pauper');
  await expect(overview(page)).toContainText('Pauper - Top Decks');
  await expect(tiles(page).first()).toBeVisible();
  await expect(topCards.locator('.row button').first()).toBeVisible();
  await expectAccessible(page);

  // Both formats have been loaded by now, so listening starts here. Going back to Modern is to
  // cause no metagame request.
  const requests: string[] = [];
  page.on('request', (request) => requests.push(request.url()));
  await choose(page, 'Event formats', 'Modern');
  await expect(topCards.getByRole('button', { name: 'Select format: Modern' })).toBeVisible();
  await expect(tiles(page).first()).toBeVisible();
  await expect(topCards.locator('.row button').first()).toBeVisible();
  // Checked after the tiles and rows are there, when requests for them would have been made.
  expect(requests.filter((url) => url.includes('/api/metagame'))).toEqual([]);
});

test('owned cards cost nothing, wanted ones do, and the deck can be saved', async ({
  page,
  server,
}) => {
  const [{ name, example }] = await archetypesOf(server, 'standard');
  const copies = [...(example?.main ?? []), ...(example?.sb ?? [])].map((entry): [Card, number] => [
    entry as unknown as Card,
    entry.quantity,
  ]);
  const account = await server.signUp();
  // The entries after the first are owned and the first is wanted, so it alone makes up the deck's
  // price.
  await saveBinder(server, account, copies.slice(1));
  await saveBinder(server, account, copies.slice(0, 1), { name: 'Wishes', type: 'wants' });
  await openCollection(page, account);

  await mainMenu(page).getByText('Metagame').click();
  await choose(page, 'Sort decks by', 'My price: low to high');
  const [[wanted, quantity]] = copies as [[Card, number]];
  // Four copies at 0.25 make 1.00, compared with two decimals below. A card without a price counts
  // as 0.
  const price = quantity * (wanted.prices?.summary?.lowest?.usd ?? 0);
  const tile = tiles(page).filter({ hasText: name });
  await expect(tile.locator('qv-price')).toContainText(price.toFixed(2));

  await tile.click();
  await page.getByRole('img', { name: `${quantity}, wanted` }).hover();
  await expect(page.locator('qv-quantity-explanation')).toContainText('to match the meta');
  const deck = page.locator('app-sample-deck');
  await expect(deck.getByRole('img', { name: 'missing' })).toHaveCount(0);
  // A click beside an open tooltip only closes it.
  await page.getByRole('heading', { name, level: 1 }).click();
  await expect(page.locator('qv-quantity-explanation')).toBeHidden();
  await button(page, 'Actions').click();
  await actionMenu(page).choose(/Save to my decks/i);
  await expect(
    page.getByRole('textbox').and(page.locator('app-decklist-add *')).first(),
  ).toHaveValue(`Sample ${name} (1)`);
  await button(page, 'Continue').click();
  await button(page.locator('app-decklist-view'), 'Save').first().click();
  // Reads the decks from the server rather than the page, so that the poll sees when saving is
  // done. The expected value is a list of one deck, with the same copies as the example.
  const savedCopies = async () => {
    const path = `GET /api/users/${account.user.id}/decks`;
    const { body } = await server.request<{ docs: Deck[] }>(path, { token: account.token });
    return body.docs.map(copiesIn);
  };
  await expect.poll(savedCopies).toEqual([copiesIn(example)]);
});
