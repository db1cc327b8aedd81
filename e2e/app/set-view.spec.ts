/*
 * Drives the page of one set in a real browser: its headline figures, its groups, the keyboard,
 * the filters and what it says on failure. Expected numbers are mostly not written down but asked
 * of the server through findCards, with the same set codes that the page should cover. The
 * locators at the top are lazy, so one made before a reload still finds the new elements after it.
 * Tests that read group titles go through titlesOf, which also serves as the wait for a complete
 * list.
 */
import type { Page } from '@playwright/test';
import { expect, expectAccessible, SIZES, test } from '../support';
import {
  choose,
  FAILED_REQUEST,
  findCards,
  isCardSearch,
  storeBinder,
  tilesOf,
} from '../support/catalogue';
import { tiles } from '../support/drivers';

const groups = (page: Page) => page.locator('app-spoilers qv-card-group-header');
const figures = (page: Page) => page.locator('app-set-header .figures');
const filterBar = (page: Page) => page.getByRole('searchbox', { name: 'Filter cards' });

/**
 * The end marker comes first because allTextContents does not wait: it would return whichever
 * groups happened to be there at that moment.
 */
async function titlesOf(page: Page): Promise<string[]> {
  await expect(page.getByText('End of search results.')).toBeAttached();
  return (await groups(page).locator('.title').allTextContents()).map((text) => text.trim());
}

test('a set shows with its children, and a folded group stays out of its figures', async ({
  page,
  server,
}) => {
  const { length } = await findCards(server, 'set_code=vsp,vsc,pvsp,tvsp');
  // Number turns true into 1 and false into 0, so this counts card searches. The listener must be
  // in place before goto, or the first search would be missed.
  let searches = 0;
  page.on('request', (request) => (searches += Number(isCardSearch(new URL(request.url())))));
  await page.goto('/cards/sets/VSP');
  await expect(page.getByRole('heading', { name: 'Vesper Rising' })).toBeVisible();
  await expect(figures(page)).toContainText(`${length} cards`);
  await expect(figures(page)).toContainText('Sep 26, 2025');
  await titlesOf(page);
  await expectAccessible(page);

  await choose(page, 'Group by', 'Rarity');
  const mythic = groups(page).filter({ hasText: 'Mythic' });
  // parseInt reads the digits that the header begins with and stops at the first other character,
  // so the count has to stand first in the header.
  const folded = parseInt(await mythic.innerText(), 10);
  await mythic.getByRole('button', { expanded: true }).press('Enter');
  await expect(figures(page)).toContainText(`${length - folded} cards`);
  // Still the one search of the first load: grouping and folding worked on cards that the page
  // already had.
  expect(searches).toBe(1);

  await page.reload();
  // The fold has outlasted the reload.
  await expect(mythic.getByRole('button', { expanded: false })).toBeVisible();
  await page.getByRole('link', { name: 'VSC', exact: true }).click();
  await expect(page.getByRole('heading', { name: 'Vesper Rising Commander' })).toBeVisible();
  await page.getByRole('link', { name: 'VSP', exact: true }).click();
  await expect(page).toHaveURL('/cards/sets/vsp');
});

test('the keys keep the selected card in view across groups', async ({ page }) => {
  await page.goto('/cards/sets/nin');
  await choose(page, 'Group by', 'Color');
  await titlesOf(page);
  // A control that kept the focus after the choice would take the arrow keys for itself.
  await page.evaluate(() => (document.activeElement as HTMLElement).blur());
  for (let step = 0; step < 45; step++) await page.keyboard.press('ArrowDown');
  await expect(tiles(page).selected).toBeInViewport({ ratio: 0.9 });
  await page.keyboard.press('Enter');
  await expect(page).toHaveURL(/detail:cards\/details\/nin\/.*s=set-view/);
});

test('spoiler days are the same in Los Angeles, and leave the stored grouping alone', async ({
  browser,
  server,
}) => {
  // One entry for each time zone: the group titles in order, then the text of the figures as the
  // last item.
  const days: string[][] = [];
  for (const timezoneId of ['UTC', 'America/Los_Angeles']) {
    // A page made straight from the browser has a context of its own, so nothing stored in the
    // first round can reach the second.
    const page = await browser.newPage({ timezoneId, serviceWorkers: 'block' });
    await page.goto(`${server.url}/cards/sets/aur/spoiler`);
    days.push([...(await titlesOf(page)), await figures(page).innerText()]);
    await expect(figures(page)).toContainText('Releases');
    await page.goto(`${server.url}/cards/sets/aur`);
    // Same context as the spoiler view a moment ago, so a grouping stored by that view would show
    // up here.
    await expect(page.getByRole('button', { name: 'Group by: Product' })).toBeVisible();
    await page.close();
  }
  // Two equal lists without any dates would pass the comparison below, so the second title must
  // look like "Fri, Sep 26 2025".
  expect(days[0]?.[1]).toMatch(/^\w{3}, \w{3} \d\d \d{4}$/);
  expect(days[1]).toEqual(days[0]);
});

// Makes one test for each of the two requests. The same function is handed to route and unroute,
// as unroute finds its handler by identity.
for (const [subject, failing] of [
  ['set list', (url: URL) => url.pathname === '/api/cards/sets'],
  ['search', isCardSearch],
] as const) {
  test(`a failed ${subject} says so and can be tried again`, async ({ page, expectedErrors }) => {
    expectedErrors.push(FAILED_REQUEST);
    await page.route(failing, (route) => route.abort());
    await page.goto('/cards/sets/nin');
    await expect(page.getByRole('alert')).toContainText('The request failed.');
    // After a failure the figures are absent, rather than shown as zero.
    await expect(figures(page)).toHaveCount(0);
    await page.unroute(failing);
    await page.getByRole('button', { name: 'Try again' }).click();
    await expect(tilesOf(page).first()).toBeVisible();
  });
}

test('a code that names no set says so', async ({ page }) => {
  await page.goto('/cards/sets/nope');
  await expect(page.getByText('There is no set with this code.')).toBeVisible();
});

test('the quantity filter keeps to the owned cards while the filters are on', async ({
  page,
  server,
}) => {
  const cards = await findCards(server, 'set_code=nin');
  // Four copies of the first card and one of the last: "One or more" keeps both, and "More than 3"
  // keeps just the first.
  await storeBinder(page, [
    [cards[0]!, 4],
    [cards.at(-1)!, 1],
  ]);
  await page.goto('/cards/sets/nin');
  await page.getByRole('button', { name: 'Filters, off' }).click();
  await choose(page, 'Quantity filter mode', 'One or more');
  await expect(tilesOf(page)).toHaveCount(2);
  await choose(page, 'Quantity filter mode', 'Custom');
  await choose(page, 'Quantity filter operator', 'More than');
  await page.getByRole('spinbutton', { name: 'Quantity' }).fill('3');
  await expect(tilesOf(page)).toHaveCount(1);
  await expectAccessible(page);

  // A right click switches the filters off without clearing them. More than five tiles can only
  // come from unowned cards, as two are owned.
  await page.getByRole('button', { name: 'Filters, on' }).click({ button: 'right' });
  await expect.poll(() => tilesOf(page).count()).toBeGreaterThan(5);
  await page.getByRole('button', { name: 'Clear quantity filter' }).click();
  await expect(page.getByText('Combine entries')).toHaveCount(0);
});

test.describe('on a phone', () => {
  test.use({ viewport: SIZES.phone, hasTouch: true, isMobile: true });

  test('a finger filters the set, and reaches the actions of a group', async ({ page }) => {
    await page.goto('/cards/sets/vsp?q=zzzzzz');
    await expect(filterBar(page)).toHaveValue('zzzzzz');
    await expect(page.getByText('No search results.')).toBeVisible();
    await page.getByRole('button', { name: 'Clear search' }).tap();
    await titlesOf(page);
    await expect(page.getByText('Released: Sep 26, 2025')).toBeVisible();
    await expect(page.getByRole('button', { name: 'charts' })).toHaveCount(0);
    await expectAccessible(page);
    await page.getByRole('button', { name: 'Actions for In Boosters' }).tap();
    await expect(page.getByRole('button', { name: 'Buy All' })).toBeVisible();
  });
});
