/*
 * Reads the news list: scrolling to its end, a search, an article in a new tab, its deck, and a
 * report that hides it. The locators build on each other and are lazy, so rows(page) counts what
 * the list shows at that moment.
 */
import type { Page } from '@playwright/test';
import { expect as baseExpect, expectAccessible, test } from '../support';
import { button, storedText } from '../support/account';
import { actionMenu, searchBar } from '../support/drivers';

const expect = baseExpect.configure({ timeout: 30_000 });
test.describe.configure({ timeout: 180_000 });
test.use({ reducedMotion: 'reduce' });

const BURN = 'Boros Burn: counting to twenty';
const news = (page: Page) => page.locator('app-content-overview');
const rows = (page: Page) => news(page).locator('qv-article-row');
const row = (page: Page, title: string) => rows(page).filter({ hasText: title });

test('a reader scrolls to the last article, searches, opens one and visits its deck', async ({
  page,
}) => {
  await page.goto('/news');
  await expect(row(page, 'Welcome to Quivane')).toBeVisible();
  await expectAccessible(page, 'app-content-overview');
  // Each round jumps to the end, which may load more articles, until the last one shows.
  await expect(async () => {
    await news(page)
      .locator('.master > ion-content')
      .evaluate((content: HTMLIonContentElement) => content.scrollToBottom(0));
    await expect(row(page, 'where it all began')).toBeVisible({ timeout: 500 });
  }).toPass({ timeout: 60_000 });

  await searchBar(news(page)).type('counting to twenty');
  await expect(rows(page)).toHaveCount(1);
  // Adds to the text that is there, which makes "counting to twentyx".
  await searchBar(news(page)).field.pressSequentially('x');
  await expect(news(page).getByText('No articles match "counting to twentyx".')).toBeVisible();

  // The article opens in a new tab, which could be missed if the wait began after the click.
  const opened = page.context().waitForEvent('page');
  await row(page, BURN).getByRole('link').click();
  await expect((await opened).getByRole('heading', { name: BURN })).toBeVisible();
  await (await opened).close();

  await button(row(page, BURN), 'More').click();
  await actionMenu(page).choose('View deck: Boros Burn');
  await expect(page).toHaveURL(/\/decks\/boros-burn\//);
});

test('a preset search outlasts a late answer, and a reported article stays hidden', async ({
  page,
}) => {
  // Holds back the answer for the unfiltered list until the search has shown its 4 rows, so that
  // it comes late for certain.
  const release = Promise.withResolvers<void>();
  await page.route('**/content/articles/all?page=0', async (route) => {
    await release.promise;
    await route.continue();
  });
  await page.goto('/news?q=bolt');
  await expect(rows(page)).toHaveCount(4);
  const late = page.waitForResponse('**/content/articles/all?page=0');
  release.resolve();
  await late;
  await expect(searchBar(news(page)).field).toHaveValue('bolt');

  await button(row(page, BURN), 'More').click();
  await actionMenu(page).choose('Report inappropriate content');
  await button(page, 'Yes, report it').click();
  await expect(rows(page)).toHaveCount(3);

  // The report has to be stored before the page is loaded anew, or the article could be back.
  await expect.poll(() => storedText(page)).toContain('flagged');
  await page.goto('/news');
  await expect(row(page, 'Welcome to Quivane')).toBeVisible();
  await expect(row(page, BURN)).toHaveCount(0);
});
