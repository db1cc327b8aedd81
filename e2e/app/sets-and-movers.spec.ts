/*
 * Covers the list of sets, the statistics of a set and the price movers, the last two also as a
 * detail panel beside another page. Requests are cut off with page.route and let through again
 * with unroute, so that a test can pass from failure to recovery without a new page. Where a view
 * needs two requests, they are released one at a time to show that each failure is reported and
 * repaired on its own. Owned cards come from storeBinder, which runs before the page under test is
 * opened.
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
import { searchBar, typeText } from '../support/drivers';

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true });
const setNames = (page: Page) => page.locator('app-set-row .name');
/**
 * hasText matches any part of the row's text, so a parent's name also matches its subsets. The
 * first match in the current order is taken.
 */
const setRow = (page: Page, name: string) => page.locator('app-set-row', { hasText: name }).first();
const segment = (page: Page, name: string) => page.locator('ion-segment-button', { hasText: name });
const movers = (page: Page) => page.locator('qv-price-motion-list button');

test.describe('the sets', () => {
  test('are ordered, filtered with their families, and lead to their cards', async ({ page }) => {
    // Decodes to "date" with a space on either side; the address at the end of this test has a
    // plain "name". Both are taken as a sort order.
    await page.goto('/cards/sets?s=%20date%20');
    await expect(setNames(page).first()).toHaveText('Aurora Parliament');
    // This set's row leads to its spoiler view, while the row of Emberwake below leads to the
    // plain list of cards.
    await expect(setRow(page, 'Aurora').getByRole('link')).toHaveAttribute('href', /aur\/spoiler$/);
    await expectAccessible(page);

    // The words match in any order. The parent stays in the list although its own name has no
    // "tokens" in it, because one of its family matches.
    await searchBar(page, 'Filter sets').type('tokens vesper');
    await expect(setNames(page)).toHaveText(['Vesper Rising', 'Vesper Rising Tokens']);
    await choose(page, 'Display sets', 'Primary');
    await expect(setNames(page)).toHaveText(['Vesper Rising']);
    await button(page, 'Clear search').click();
    await expect(setRow(page, 'Vesper Rising Promos')).toBeVisible();

    await choose(page, 'Sort by', 'A-Z');
    await expect(setNames(page).first()).toHaveText('Archive of Lamps');
    await setRow(page, 'Emberwake').getByRole('link').click();
    await expect(page).toHaveURL('/cards/sets/emb');
    await page.goto('/cards/sets?s=name');
    await expect(button(page, 'Sort by: A-Z')).toBeVisible();
  });

  test('show how much of each is owned, also in a checklist', async ({ page, context, server }) => {
    const cards = await findCards(server, 'set_code=tid');
    // Three copies each of twenty cards, so that cards and copies cannot be confused: the row must
    // say 20 and not 60.
    await storeBinder(
      page,
      cards.slice(0, 20).map((card) => [card, 3]),
    );
    // The value decodes to "% collected". Tidebound is the one set with owned cards, so it has to
    // come first.
    await page.goto('/cards/sets?s=%25%20collected');
    await expect(setNames(page).first()).toHaveText('Tidebound');
    await expect(setRow(page, 'Tidebound')).toContainText(`20 / ${cards.length}`);
    // The lookahead refuses a plural "s" after a single set.
    await expect(page.locator('.totals')).toContainText(/1 collected set(?!s).*20 owned/);
    await choose(page, 'Display sets', 'Owned');
    await expect(setNames(page)).toHaveText(['Tidebound']);
    await expectAccessible(page);

    // Needed to read back from the clipboard what the page has put there.
    await context.grantPermissions(['clipboard-read', 'clipboard-write']);
    await button(page, 'Actions for Tidebound').click();
    await button(page, 'Download checklist').click();
    const copied = () => page.evaluate(() => navigator.clipboard.readText());
    // Polled, since the click returns before the copy has to be finished. The number in brackets
    // is the owned quantity, here 3.
    await expect.poll(copied).toContain(`[3] ${cards[0]!.name}`);
    // Matches the rest of an entry, such as " (12) [$0.35]".
    expect(await copied()).toMatch(/ \(\d+\) \[\$\d+\.\d\d\]/);
  });

  test('show from the cache without the back end, or say that they failed', async ({
    page,
    expectedErrors,
  }) => {
    expectedErrors.push(FAILED_REQUEST);
    await page.route('**/api/**', (route) => route.abort());
    await page.goto('/cards/sets');
    await expect(page.getByRole('alert')).toContainText('The request failed.');
    await page.unroute('**/api/**');
    // The route has to be gone by now, or this try would be aborted like the first.
    await button(page, 'Try again').click();
    await expect(setRow(page, 'Emberwake')).toContainText('0 /');

    // The back end is cut off again after one good load, so the row that shows after the reload
    // can only come from what the browser has kept.
    await page.route('**/api/**', (route) => route.abort());
    await page.reload();
    await expect(setRow(page, 'Emberwake')).toBeVisible();
  });
});

test.describe("a set's statistics", () => {
  test('count its subsets, and narrow the cards beside them', async ({ page, server }) => {
    const family = await findCards(server, 'set_code=vsp,vsc,pvsp,tvsp');
    // The parentheses hold the route of the detail outlet, which shows the statistics beside the
    // cards of the set.
    await page.goto('/cards/sets/vsp(detail:cards/sets-stats/vsp)?sn=1');
    const stats = page.locator('app-set-stats');
    await expect(stats.getByRole('heading', { name: 'Vesper Rising' })).toBeVisible();
    await expect(stats).toContainText(`Total cards:${family.length}`);
    await expect(stats.locator('.qv-chart-rendered')).toBeVisible();
    await expectAccessible(page, 'app-set-stats');

    await segment(page, 'Keywords').click();
    // Capitals on purpose: the filter has to find "First strike" regardless of case.
    await searchBar(stats).type('STRIKE');
    await expect(stats.getByText('End of results.')).toBeVisible();
    await expectAccessible(page, 'app-set-stats');
    const entry = stats.getByRole('button', { name: 'First strike' });
    // The entry starts with its number of cards. Read before the click, it is then the number of
    // tiles that must be left.
    const count = parseInt(await entry.innerText());
    await entry.click();
    // The query has to follow the closing parenthesis directly and end the address, so the former
    // sn=1 must be gone. The equals sign may be encoded or not.
    await expect(page).toHaveURL(/sets-stats\/vsp\)\?q=keywords(=|%3D)%22First%20strike%22$/);
    await expect(tilesOf(page)).toHaveCount(count);
    await expect(stats.getByRole('heading', { name: 'Stats & Analysis' })).toBeVisible();

    await page.reload();
    // The reload comes back to the keywords, not to the view that the panel first opened with.
    await expect(stats.getByText('Card Keywords:')).toBeVisible();
  });

  test('tell a failed request from an empty set', async ({ page, expectedErrors }) => {
    expectedErrors.push(FAILED_REQUEST);
    // Two separate requests feed this panel, and both fail at first.
    await page.route(isCardSearch, (route) => route.abort());
    await page.route('**/movers/bulk*', (route) => route.abort());
    await page.goto('/cards/sets(detail:cards/sets-stats/emb)');
    await expect(page.getByRole('alert')).toContainText('The request failed.');
    // No total at all, since a zero would look like an empty set.
    await expect(page.getByText('Total cards:')).toHaveCount(0);

    await page.unroute(isCardSearch);
    await button(page, 'Try again').click();
    await expect(page.getByText('Total cards:')).toBeVisible();
    // The cards have arrived, so the alert that remains is about the movers, which are still cut
    // off.
    await expect(page.getByRole('alert')).toContainText('The request failed.');
    await page.unroute('**/movers/bulk*');
    await button(page, 'Try again').click();
    await expect(page.locator('.qv-chart-rendered')).toBeVisible();
  });
});

test.describe('the movers', () => {
  test('follow the chosen view and the filter, and open in the viewer', async ({ page }) => {
    await page.goto('/cards/sets');
    await page.getByRole('link', { name: 'Movers' }).click();
    await expect(movers(page).first()).toBeVisible();
    await expectAccessible(page);

    await choose(page, 'Metric', 'Percent +/-');
    // The whole block is repeated until it passes, as the texts may be read before the list is in
    // its new order. Signs are dropped: -40% ranks before +25%. The copy matters because sort
    // changes its array in place, which would compare the list with itself.
    await expect(async () => {
      const texts = await movers(page).locator('.percent').allInnerTexts();
      const sizes = texts.map((text) => Math.abs(parseInt(text)));
      expect(sizes).toEqual([...sizes].sort((a, b) => b - a));
    }).toPass();

    const filter = page.getByRole('searchbox', { name: 'Filter', exact: true });
    // Taken before anything is typed, while the list is still unfiltered.
    const name = await movers(page).locator('.q-name').last().innerText();
    await typeText(filter, 'no such card');
    await expect(page.getByText('No price motion data for selected categories.')).toBeVisible();
    await typeText(filter, name);
    await movers(page).first().click();
    await expect(page.locator('ion-modal').getByRole('img', { name }).first()).toBeVisible();
  });

  test('say when they or their cards failed, and come on another try', async ({
    page,
    expectedErrors,
  }) => {
    expectedErrors.push(FAILED_REQUEST);
    await page.route('**/cards/movers', (route) => route.abort());
    await page.route(isCardSearch, (route) => route.abort());
    await page.goto('/cards/sets(detail:cards/price-motion)');
    await expect(page.getByRole('alert')).toContainText('The request failed.');

    await page.unroute('**/cards/movers');
    await button(page, 'Try again').click();
    // The movers have arrived and their controls show, but the cards they refer to still fail, so
    // the alert has to stay.
    await expect(button(page, 'Time Period: Daily')).toBeVisible();
    await expect(page.getByRole('alert')).toContainText('The request failed.');

    await page.unroute(isCardSearch);
    await button(page, 'Try again').click();
    await expect(movers(page).first()).toBeVisible();
  });
});

test.describe('on a phone', () => {
  test.use({ viewport: SIZES.phone, hasTouch: true, isMobile: true });

  test('a long press on a set leads to its statistics, and not to its cards', async ({ page }) => {
    await page.goto('/cards/sets');
    await expect(setRow(page, 'Emberwake')).toContainText('0 /');
    await expectAccessible(page);

    const box = (await setRow(page, 'Emberwake').boundingBox())!;
    // A tap would lift the finger at once, so the touch is sent in two halves over the DevTools
    // protocol, which Playwright offers for Chromium only.
    const touch = await page.context().newCDPSession(page);
    // A point inside the row, measured from its top left corner.
    const touchPoints = [{ x: box.x + 100, y: box.y + 24 }];
    await touch.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints });
    // The menu has to open while the finger is still down; the touch ends only after that.
    await expect(button(page, 'View Set Stats')).toBeVisible();
    await touch.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });

    await button(page, 'View Set Stats').tap();
    // The list is still the main page, so lifting the finger did not count as a tap on the row's
    // link.
    await expect(page).toHaveURL('/cards/sets(detail:cards/sets-stats/emb)');
    await segment(page, 'Types').tap();
    await expect(page.getByText('Card Subtypes:')).toBeVisible();
    await expectAccessible(page);
  });
});
