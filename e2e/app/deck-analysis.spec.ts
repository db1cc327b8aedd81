/*
 * Tests the statistics of a deck and its visual page against the sample decks, whose charts and
 * odds are known numbers. `statsOf` builds the address of the statistics, which open in the detail
 * outlet beside the deck list, and `openSegment` switches between their sections. The visual page
 * is checked for its theme, its links and its fit on screen and paper.
 */
import type { Page } from '@playwright/test';
import { SAMPLE_DECK_IDS } from '#backend/testing';
import { expect, expectAccessible, SIZES, test } from '../support';
import { button } from '../support/account';

const statsOf = (id: string) => `/decks(detail:decks/decklist-stats/${id})`;
const openSegment = (page: Page, name: string) =>
  page.locator('app-decklist-stats ion-segment-button', { hasText: name }).click();

test.use({ viewport: SIZES.desktop });

test('shows the charts, odds and ratings of a deck, and keeps its scores', async ({ page }) => {
  // Lives in the test and not in the page, so it goes on collecting across the second `goto`.
  const asked: string[] = [];
  page.on(
    'request',
    (request) => request.url().includes('synergy-power') && asked.push(request.url()),
  );
  await page.goto(statsOf(SAMPLE_DECK_IDS.burn));
  const stats = page.locator('app-decklist-stats');
  await expect(
    stats.getByRole('img', { name: /^Costs: White 8, Red 40\. Sources:/ }),
  ).toBeVisible();
  await expect(stats.getByRole('button', { name: /^Power: \d+ \/ 1000/ })).toBeVisible();

  await openSegment(page, 'Types');
  await button(stats, '20 Land').press('Enter');
  // With 20 lands in 60 cards, seven cards hold at least one land in 1 - C(40,7) / C(60,7) =
  // 95.17% of cases.
  await expect(page.locator('qv-opening-odds')).toContainText('(95.17%)');
  // Four lands or more among 8, 9 and 10 cards of the same deck.
  await expect(page.locator('qv-opening-odds tr').last()).toHaveText(
    /4 \+\s*24.60%\s*34.18%\s*44.05%/,
  );

  await page.goto(`${statsOf(SAMPLE_DECK_IDS.burn)}?segment=Synergy`);
  await expect(button(stats, 'Score -3.0')).toBeVisible();
  await expectAccessible(page, 'app-decklist-stats');
  await openSegment(page, 'General');
  await expect(stats.getByText('This deck')).toBeVisible();
  // The statistics were opened twice, but the scores were asked for once; the second visit has to
  // use the kept ones.
  expect(asked).toHaveLength(1);
});

test('draws a deck as a dark graphic, and gives the light theme back', async ({ page }) => {
  await page.goto(`/decks/delver/${SAMPLE_DECK_IDS.delver}/visual?theme=default`);
  const graphic = page.locator('#quivane-vv');
  await expect(graphic.locator('.card-pile-mainboard')).toHaveCount(15);
  await expect(graphic.locator('.sideboard img')).toHaveCount(15);
  await expect(page.locator('html')).not.toHaveClass(/theme-default/);
  // The slashes of the name must be encoded, or they would split the path into further segments.
  await expect(graphic.getByRole('link', { name: 'Fire // Ice' }).first()).toHaveAttribute(
    'href',
    /\/fire-%2F%2F%20ice\)$/,
  );

  await graphic.getByRole('link', { name: 'Copy Deck' }).click();
  await expect(page).toHaveURL(/\/decks\/izzet-delver\/[\w-]+\(detail:decks\/decklist-clone\//);
  // The address asked for the default theme; the dark one belongs to the graphic and has to end
  // when the page is left.
  await expect(page.locator('html')).toHaveClass(/theme-default/);
});

test('the whole graphic fits beside the menu of a tablet, and on one sheet', async ({ page }) => {
  await page.setViewportSize(SIZES.tablet);
  await page.goto(`/decks/goblins/${SAMPLE_DECK_IDS.goblins}/visual`);
  const graphic = page.locator('#quivane-vv');
  // Tells for each direction whether the graphic reaches beyond the window.
  const overhang = () =>
    graphic.evaluate((element) => {
      const { right, bottom } = element.getBoundingClientRect();
      return { x: right > innerWidth, y: bottom > innerHeight };
    });
  // On screen the page may scroll down, so the width alone counts here. In print the height has to
  // fit as well.
  await expect.poll(overhang).toMatchObject({ x: false });
  await page.emulateMedia({ media: 'print' });
  await expect.poll(overhang).toEqual({ x: false, y: false });
});
