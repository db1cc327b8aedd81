/*
 * Tests the page that lists cards: searching, sorting, filtering, paging, keyboard and touch
 * control, and recovery from failed requests. Typical tests open an address, let `search` type a
 * term and wait for its results, and then compare tiles, heading and URL. Since results arrive in
 * pages and tiles move while the list scrolls, checks that depend on position wait for
 * `scrollingDone` or repeat until they hold. Tests that break the network first add the errors
 * they will cause to `expectedErrors`.
 */
import type { Page } from '@playwright/test';
import { expect, expectAccessible, SIZES, test } from '../support';
import {
  choose,
  FAILED_REQUEST,
  findCards,
  isCardSearch,
  scrollingDone,
  scrollToEnd,
  storeBinder,
  tilesOf,
} from '../support/catalogue';
import { actionMenu, searchBar, selectable, tiles } from '../support/drivers';

const cardSearch = (page: Page) => searchBar(page, 'Find cards');
/**
 * The page has a master and a detail side; the slot keeps the lookup to the header above the
 * results.
 */
const heading = (page: Page) => page.locator('app-cards [slot=master] qv-card-group-header');
const selected = (page: Page) => tiles(page).selected;

async function search(page: Page, term: string): Promise<void> {
  await cardSearch(page).type(term);
  // The pattern wants a number that starts with 1 to 9, so "0 Search Results" doesn't pass and the
  // wait goes on until something was found.
  await expect(heading(page)).toContainText(/[1-9]\d*\s*Search Results/);
  await expect(tilesOf(page).first()).toBeVisible();
}

/** Scrolls on until something shows, as somebody would who is looking for it. */
async function scrollUntil(page: Page, text: string): Promise<void> {
  // Reaching the end can load another page and move the end further down, so the scroll is part of
  // what is repeated. The short timeout lets a round without the text give way quickly to the next
  // scroll.
  await expect(async () => {
    await scrollToEnd(page);
    await expect(page.getByText(text)).toBeInViewport({ timeout: 300 });
  }).toPass();
}

test('a new user finds cards, sorts them by price and has them back after a reload', async ({
  page,
}) => {
  await page.goto('/cards');
  await expect(heading(page)).toContainText('All Cards');
  await expect(page.locator('app-movers-carousel a')).toHaveCount(10);
  await expect(tilesOf(page).first()).toBeVisible();
  await expectAccessible(page);

  await page.getByRole('button', { name: 'Keep $ USD' }).click();
  await search(page, 't:creature c:r mv<=3');
  await expect(page.locator('app-movers-carousel, app-explore')).toHaveCount(0);
  await choose(page, 'Sort cards by mode', 'Price: high to low');
  // Takes the first decimal number from each of the first seven price strips, so "$12.50 / €9.10"
  // counts as 12.5. A strip without such a number gives NaN.
  const firstPrices = async () => {
    const strips = await page.locator('qv-card-block-prices').allInnerTexts();
    return strips.slice(0, 7).map((text) => Number(/\d+\.\d+/.exec(text)?.[0]));
  };
  // Repeated as a whole, because the strips may be read while the tiles of the old order are still
  // being replaced.
  await expect(async () => {
    const prices = await firstPrices();
    expect(prices).toHaveLength(7);
    // `sort` changes an array in place, so it works on a copy; otherwise the list would be
    // compared with itself.
    expect(prices).toEqual([...prices].sort((a, b) => b - a));
  }).toPass();
  // Read again once the order holds, as the yardstick for the list after the reload.
  const prices = await firstPrices();

  await page.reload();
  await expect(cardSearch(page).field).toHaveValue('t:creature c:r mv<=3');
  await expect.poll(firstPrices).toEqual(prices);
  // The currency was settled by the click on "Keep $ USD", and the reload must not ask again.
  await expect(page.getByText('Default currency')).toHaveCount(0);
  await expect(page.getByRole('button', { name: 'Filters, off' })).toBeVisible();
});

test('scrolling asks for each page once, and for a failed one again', async ({
  page,
  expectedErrors,
}) => {
  expectedErrors.push(FAILED_REQUEST);
  const pages: number[] = [];
  await page.route(isCardSearch, (route) => {
    const query = new URL(route.request().url()).searchParams;
    // Searches with another limit go through uncounted, so that `pages` lists the requests for
    // result pages alone.
    if (query.get('limit') !== '50') return route.continue();
    pages.push(Number(query.get('page')));
    // The number is pushed first, so the length is 3 during the third request. That one fails, and
    // its repetition, the fourth, goes through.
    return pages.length === 3 ? route.abort() : route.continue();
  });
  await page.goto('/cards?q=t:creature');
  await scrollUntil(page, 'The request failed.');
  await expect(tilesOf(page).last()).toBeVisible();
  // `parseInt` stops at the first character that is no digit, so "430 Search Results" gives 430.
  const total = parseInt(await heading(page).innerText(), 10);
  // More than 150 results at 50 a page make at least four pages, so there is still something to
  // load after the one that failed.
  expect(total).toBeGreaterThan(150);

  await page.getByRole('button', { name: 'Try again' }).click();
  await scrollUntil(page, 'End of search results.');
  // With 430 results there are 9 pages, so this makes 9 - 2 = 7 numbers, from 3 to 9. Together
  // with the 1, 2, 3 before them, page 3 appears twice, for the failure and the new try, and the
  // others once.
  const rest = Array.from({ length: Math.ceil(total / 50) - 2 }, (_, index) => index + 3);
  expect(pages).toEqual([1, 2, 3, ...rest]);
});

test('the keys step through the results and open the selected card', async ({ page }) => {
  await page.goto('/cards?focus=true');
  await expect(cardSearch(page).field).toBeFocused();
  await search(page, 't:creature');
  // While the field has the focus, the arrow selects no card; Enter has to leave the field first.
  await page.keyboard.press('ArrowDown');
  await expect(selected(page)).toHaveCount(0);

  await page.keyboard.press('Enter');
  await expect(cardSearch(page).field).not.toBeFocused();
  for (let step = 0; step < 31; step++) await page.keyboard.press('ArrowDown');
  // Each round checks the card selected by the key before it, then presses the next one. Up and
  // down again tests a turn at the edge of the window, where the list may have to scroll the other
  // way.
  for (const key of ['ArrowUp', 'ArrowDown', 'ArrowDown']) {
    await scrollingDone(page);
    await expect(selected(page)).toBeInViewport({ ratio: 0.9 });
    await page.keyboard.press(key);
  }
  await scrollingDone(page);
  // Kept before Enter, to compare with the address that opens and with the tile selected after the
  // reload.
  const url = await selected(page).getAttribute('href');
  await page.keyboard.press('Enter');
  await expect(page).toHaveURL(url ?? '');

  await page.reload();
  await expect(page.locator('.detail.docked')).toBeVisible();
  // The selected card lies some way down, and its tile may not exist until the list gets near it.
  // Each try moves on by 300 pixels, with a duration of 0 so that no animation has to end first.
  await expect(async () => {
    await page
      .locator('.master > ion-content')
      .evaluate((content: HTMLIonContentElement) => content.scrollByPoint(0, 300, 0));
    await expect(selected(page)).toHaveAttribute('href', url ?? '', { timeout: 300 });
  }).toPass();
});

test('a card stays where it is as its details open and close', async ({ page }) => {
  await page.goto('/cards?q=t:creature');
  await expect(tilesOf(page).first()).toBeVisible();
  // `ion-content` scrolls an element inside itself, which has to be fetched before its `scrollTop`
  // can be set.
  await page.locator('.master > ion-content').evaluate(async (content: HTMLIonContentElement) => {
    (await content.getScrollElement()).scrollTop = 1500;
  });
  await scrollingDone(page);
  // From here the tile is found by its link. Its index would point to another tile as soon as the
  // list renders more or fewer of them.
  const url = await tilesOf(page).nth(16).getAttribute('href');
  const tile = page.locator(`a.tile[href="${url}"]`);
  // Rounded, since a fraction of a pixel makes no visible difference but would fail the exact
  // comparison.
  const top = async () => Math.round((await tile.boundingBox())?.y ?? NaN);
  // A click on a tile out of view would scroll to it first.
  await tile.scrollIntoViewIfNeeded();
  await scrollingDone(page);
  const before = await top();
  await tile.click();
  await expect(page.locator('.master.docked')).toBeVisible();
  // Polled, as the list gets narrower beside the details and its scroll position may be corrected
  // a moment later.
  await expect.poll(top).toBe(before);
  await page.goBack();
  await expect(page.locator('.master.docked')).toHaveCount(0);
  await expect.poll(top).toBe(before);

  // The next page of results doesn't select the closed card again.
  await scrollToEnd(page);
  await scrollingDone(page);
  await expect(selected(page)).toHaveCount(0);
});

test('Back from a card brings no link back whose term was typed over', async ({ page }) => {
  await page.goto('/cards?q=goblin');
  await tilesOf(page).first().click();
  await expect(page.locator('.master.docked')).toBeVisible();
  await cardSearch(page).type('elf');
  await expect(tilesOf(page).first()).toHaveAccessibleName(/Elf/i);
  await page.goBack();
  // The entry behind the card was made with "goblin" in its address. Going back must drop that
  // term and leave the typed "elf" with its results in place.
  await expect(page).toHaveURL('/cards');
  await expect(cardSearch(page).field).toHaveValue('elf');
  await expect(tilesOf(page).first()).toHaveAccessibleName(/Elf/i);
});

test('a failed search says so, and the same term tries again', async ({
  page,
  context,
  expectedErrors,
}) => {
  // Work that follows the start by some seconds may fall into the time without a network.
  expectedErrors.push(FAILED_REQUEST, /No entries were deleted|dynamically imported module/);
  await page.goto('/cards');
  await search(page, 'bolt');
  // Lets the requests of the start finish, so that the search is what meets the missing network.
  await page.waitForLoadState('networkidle');
  await context.setOffline(true);
  await cardSearch(page).type('goblin');
  await expect(page.getByRole('alert')).toContainText('The request failed.');
  // A failure must not look like an answer that found nothing.
  await expect(page.getByText('No search results.')).toHaveCount(0);
  await expectAccessible(page);

  await context.setOffline(false);
  // The term is unchanged, so it takes Enter alone, without typing, to send the search again.
  await cardSearch(page).field.press('Enter');
  await expect(tilesOf(page).first()).toHaveAccessibleName(/Goblin/);
});

test('a start without the back end recovers once it is there', async ({ page, expectedErrors }) => {
  expectedErrors.push(FAILED_REQUEST);
  // In place before the page opens, so that its very first requests fail too.
  await page.route('**/api/**', (route) => route.abort());
  await page.goto('/cards');
  await cardSearch(page).type('goblin');
  await expect(heading(page)).toContainText('Search Results');
  await expect(page.getByRole('alert')).toContainText('The request failed.');
  // `unroute` needs the same pattern as `route` to take the handler away.
  await page.unroute('**/api/**');
  await cardSearch(page).field.press('Enter');
  await expect(tilesOf(page).first()).toHaveAccessibleName(/Goblin/);
});

test('a search without results offers to begin again', async ({ page }) => {
  await page.goto('/cards?q=zzzzzz');
  await expect(page.getByText('No search results.')).toBeVisible();
  await page.getByRole('button', { name: 'New search' }).click();
  await expect(cardSearch(page).field).toBeFocused();
  await expect(cardSearch(page).field).toHaveValue('');
  await expect(heading(page)).toContainText('All Cards');
});

test('owned copies show on tiles and rows, and "Search my cards" keeps to them', async ({
  page,
  server,
}) => {
  const [bolt] = await findCards(server, 'name=Lightning Bolt');
  await storeBinder(page, [[bolt!, 3]]);
  await page.goto('/cards?advanced&q=Lightning Bolt');
  await expect(page.getByRole('img', { name: 'Quantity: 3' })).toHaveCount(1);
  // `count` doesn't wait, so it comes after the check that the owned tile is there. The sums below
  // build on it: with 12 printings, 1 is owned, 11 are not, and clearing the filters shows 12
  // again.
  const printings = await tilesOf(page).count();

  await page.getByRole('switch', { name: 'Search my cards' }).click();
  await expect(tilesOf(page)).toHaveCount(1);
  await choose(page, 'Display cards by mode', 'List');
  await page.locator('app-result-row qv-quantity-indicator').hover();
  await expect(page.locator('qv-quantity-explanation')).toContainText('Top shelf');

  await page.getByText('Only show results for cards').click();
  await actionMenu(page).choose('None');
  await expect(page.locator('app-result-row')).toHaveCount(printings - 1);
  await expectAccessible(page);

  await page.getByRole('button', { name: 'Clear filters' }).click();
  await page.getByRole('button', { name: 'Yes' }).click();
  await expect(page.locator('app-result-row')).toHaveCount(printings);
});

test('a filter that is set through the menu applies at once, and waits after a restart', async ({
  page,
}) => {
  await page.goto('/cards');
  await page.getByText('Options', { exact: true }).click();
  await selectable(page.getByRole('group', { name: 'Colors', exact: true })).open();
  await page.getByRole('checkbox', { name: 'red' }).click();
  await page.getByRole('button', { name: 'OK', exact: true }).click();
  await expect(page.getByRole('button', { name: 'Filters, on' })).toBeVisible();
  await expect(heading(page)).toContainText(/[1-9]\d*\s*Search Results/);

  await page.reload();
  // The filter is remembered across the reload, hence the offer to clear it, but it is switched
  // off and the heading shows that nothing is filtered.
  await expect(page.getByRole('button', { name: 'Clear filters' }).first()).toBeVisible();
  await expect(page.getByRole('button', { name: 'Filters, off' })).toBeVisible();
  await expect(heading(page)).toContainText('All Cards');
});

test('a list at rest keeps nothing moving', async ({ page }) => {
  await page.goto('/cards');
  await search(page, 't:creature');
  // Evaluated in the page. An endless animation, such as that of a spinner left in the list, would
  // keep the number above zero and fail the poll.
  const running = () =>
    document.getAnimations().filter((one) => one.playState === 'running').length;
  await expect.poll(() => page.evaluate(running)).toBe(0);
});

test('the random card opens in the viewer', async ({ page }) => {
  await page.goto('/cards');
  await page.getByRole('button', { name: 'Random card' }).click();
  await expect(page.locator('ion-modal img').first()).toBeVisible();
});

test.describe('on a phone', () => {
  test.use({ viewport: SIZES.phone, hasTouch: true, isMobile: true });

  test('a finger searches, sorts and opens a card', async ({ page }) => {
    await page.goto('/cards');
    await cardSearch(page).field.tap();
    await search(page, 'fire ice');
    await page.getByRole('button', { name: 'Sort cards by mode' }).tap();
    await page.getByRole('button', { name: 'Date: oldest first' }).tap();
    // The sheet has to be gone before the accessibility check, which would otherwise look at the
    // page with the menu still over it.
    await expect(actionMenu(page).sheet).toHaveCount(0);
    await expectAccessible(page);
    await page
      .getByRole('link', { name: /Fire \/\/ Ice/ })
      .first()
      .tap();
    // On a phone the details open in a modal instead of beside the list.
    await expect(page.locator('ion-modal')).toContainText('Fire');
    await expect(selected(page)).toHaveCount(1);
    await page.goBack();
    await expect(selected(page)).toHaveCount(0);
  });

  test('a long touch on a tile opens its menu once, and not the card', async ({
    page,
    context,
  }) => {
    await page.goto('/cards?q=bolt');
    await expect(tilesOf(page).first()).toBeVisible();
    const { x, y } = (await tilesOf(page).first().boundingBox())!;
    // `tap` presses and releases at once, so the long touch is sent through the DevTools protocol,
    // which only Chromium offers.
    const tools = await context.newCDPSession(page);
    const touchPoints = [{ x: x + 50, y: y + 50 }];
    await tools.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints });
    await expect(page.getByRole('button', { name: 'Buy / Purchase' })).toBeVisible();
    // The finger stays down until the menu shows. A `touchEnd` names no points, as none are left
    // on the screen.
    await tools.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
    await page.getByRole('button', { name: 'Cancel' }).tap();
    // If the touch had opened the menu twice, a second sheet would remain after Cancel; the
    // unchanged address then shows that the card stayed closed.
    await expect(actionMenu(page).sheet).toHaveCount(0);
    await expect(page).toHaveURL('/cards?q=bolt');
  });
});
