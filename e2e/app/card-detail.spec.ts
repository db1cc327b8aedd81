/*
 * Exercises the card detail view as a docked panel, a phone sheet and a page opened by its
 * address. Most locators start from `detailOf`, which keeps them from matching the result list
 * that is shown beside or below the card. Cards are looked up on the server first, so that
 * addresses and expected texts come from its data. Two tests replace the usual conditions: one
 * switches the API off and on through a flag, the other starts a server with its own cards.
 */
import type { Page } from '@playwright/test';
import { buildBulkCard, TestBackend } from '#backend/testing';
import type { Card } from '#cards/core/pure';
import { expect, expectAccessible, type Server, SIZES, test } from '../support';
import {
  choose,
  FAILED_REQUEST,
  findCards,
  isCardSearch,
  storeBinder,
  tilesOf,
} from '../support/catalogue';

test.slow();

const detailOf = (page: Page) => page.locator('app-cards-detail');
const titleOf = (page: Page) => detailOf(page).getByRole('heading', { level: 2 });
/**
 * Without `exact`, a name would also match any longer label that contains it.
 */
const button = (page: Page, name: string) =>
  detailOf(page).getByRole('button', { name, exact: true });

/**
 * Set code and collector number identify the card, while the name at the end is free text: the
 * first test passes odd ones and still gets the same card. Taking a partial card lets a test ask
 * for one that does not exist.
 */
const addressOf = ({ set_code, collector_number }: Partial<Card>, name = 'card') =>
  `/cards(detail:cards/details/${set_code}/${collector_number}/${name})`;

/**
 * Searches by the first word and then picks by the whole beginning. 'Fire //' searches for 'Fire'
 * and skips names that merely start with that word. At least one card must match.
 */
async function findCard(server: Server, name: string): Promise<Card> {
  const cards = await findCards(server, `~name=${name.split(' ')[0]}`);
  return cards.find((card) => card.name.startsWith(name))!;
}

/**
 * Waits for the tab to be selected, so that callers can look at its content right away.
 */
async function showSegment(page: Page, name: string): Promise<void> {
  await detailOf(page).locator('ion-segment-button', { hasText: name }).click();
  await expect(detailOf(page).getByRole('tab', { name, selected: true })).toBeVisible();
}

// `turns` tells whether flipping turns the picture over. Fire and Ice share one face, so just the
// title changes; Delver of Secrets has a second side.
for (const [front, back, turns] of [
  ['Fire', 'Ice', false],
  ['Delver of Secrets', 'Insectile Aberration', true],
] as const) {
  test(`${front} // ${back} opens from the list and from its address`, async ({ page, server }) => {
    await page.goto(`/cards?q=${front} ${back}`);
    await tilesOf(page).first().click();
    await expect(titleOf(page)).toHaveText(front);
    // The encoded name, such as `Fire%20%2F%2F%20Ice`, holds no characters special to a pattern.
    // The escaped bracket after it closes the detail route, so the name must be complete.
    await expect(page).toHaveURL(RegExp(`${encodeURIComponent(`${front} // ${back}`)}\\)`));
    await button(page, 'Flip').click();
    await expect(titleOf(page)).toHaveText(back);
    await expect(detailOf(page).locator('qv-flipper .flipped')).toHaveCount(turns ? 1 : 0);
    await detailOf(page).locator('qv-card-picture').getByLabel('View full image').click();
    await expect(page.locator('ion-modal img').last()).toBeVisible();

    await page.reload();
    await expect(titleOf(page)).toHaveText(front);

    const card = await findCard(server, `${front} //`);
    const encoded = encodeURIComponent(card.name);
    // Encoded once, encoded twice and unrelated text must all lead to the same card.
    for (const name of [encoded, encodeURIComponent(encoded), 'in-address-form']) {
      await page.goto(addressOf(card, name));
      await expect(titleOf(page)).toHaveText(front);
    }
  });
}

test('the keys step through the list, and a reload finds search, card and segment', async ({
  page,
}) => {
  await page.goto('/cards?q=t:planeswalker');
  const selected = tilesOf(page).and(page.locator('[aria-current]'));
  // Waits for the tile to be marked before its name is read, because `getAttribute` does not wait
  // for the mark to move. The image text carries an addition from ' [' on, which is cut off to
  // compare it with the title.
  const expectPlace = async (index: number) => {
    await expect(tilesOf(page).nth(index)).toHaveAttribute('aria-current');
    const name = await selected.locator('img').getAttribute('alt');
    await expect(titleOf(page)).toHaveText(name!.replace(/ \[.*/, ''));
  };
  await tilesOf(page).first().click();
  await expectPlace(0);
  await expect(button(page, 'Previous card')).toHaveCount(0);
  await showSegment(page, 'Versions');

  // Three steps on and one back end at index 2, the place that the reload below has to find again.
  for (const [key, index] of [
    [']', 1],
    [']', 2],
    [']', 3],
    ['[', 2],
  ] as const) {
    await page.keyboard.press(key);
    await expectPlace(index);
  }
  const filter = detailOf(page).getByRole('searchbox');
  // Inside a text field the same key must type its character instead of changing the card.
  await filter.press('[');
  await expect(filter).toHaveValue('[');

  await page.reload();
  await expectPlace(2);
  // The filter belongs to the Versions segment, so seeing it proves that the segment was restored.
  await expect(filter).toBeVisible();
  await button(page, 'Next card').click();
  await expectPlace(3);
});

test('a card shows its keywords, trend and owned copies, and another printing', async ({
  page,
  server,
}) => {
  const [first, second] = await findCards(server, 'name=Air Elemental');
  // The owned copies are of the second printing while the page opens on the first, so the count
  // must reach across printings.
  await storeBinder(page, [[second!, 3]]);
  await page.goto(`${addressOf(first!)}?format=Commander`);
  const detail = detailOf(page);
  await expect(detail.locator('qv-legalities [aria-current]')).toContainText('Commander');
  await expect(detail.locator('qv-owned-copies')).toContainText(/3.*Top shelf/);
  await detail.locator('qv-price-trends').scrollIntoViewIfNeeded();
  // The card costs less than a dollar.
  await expect(detail.locator('qv-chart canvas')).toHaveAccessibleName(/ 0\.\d\d,/);
  await expectAccessible(page);
  await button(page, 'Flying').hover();
  await expect(page.getByText('Flying:')).toBeVisible();

  await showSegment(page, 'Rulings');
  await expect(detail).toContainText('Fri, Jul 12 2019:');
  await expectAccessible(page);

  await showSegment(page, 'Versions');
  // Kept to show later that choosing another printing changes the card on display but not the
  // address.
  const address = page.url();
  const entry = detail.getByRole('article', { name: second!.set_name });
  await entry.click();
  await expect(entry.getByRole('button', { pressed: true })).toBeVisible();
  await expect(detail.locator('qv-price-strip')).toContainText(second!.set_code!.toUpperCase());
  await expectAccessible(page);
  await detail.getByRole('searchbox').fill(first!.set_name!);
  await expect(detail.getByRole('article')).toHaveCount(1);

  await showSegment(page, 'General');
  await expect(detail.locator('qv-card-picture')).toContainText(`#${second!.collector_number} -`);
  // This check does not retry, so it stands after the picture has changed to the second printing.
  expect(page.url()).toBe(address);
  await detail.getByRole('link', { name: `Set: ${second!.set_name}` }).click();
  await expect(page).toHaveURL(RegExp(`/cards/sets/${second!.set_code}`));
});

test('offline, a card opened before shows; the rest says so and can be tried again', async ({
  page,
  server,
  expectedErrors,
}) => {
  expectedErrors.push(FAILED_REQUEST);
  const known = await findCard(server, 'Air Elemental');
  const unknown = await findCard(server, 'Wizard Class');
  // The list below the card must not bring the second card along.
  await page.route(isCardSearch, (route) => route.abort());
  await page.goto(addressOf(known));
  await expect(titleOf(page)).toHaveText(known.name);
  // The card is stored some time after it is shown. Going offline earlier could leave the reload
  // with nothing to show.
  await expect.poll(() => countStoredCards(page)).toBeGreaterThan(0);
  await page.unroute(isCardSearch);

  let isOffline = true;
  // The handler reads the flag at each request, so the connection can change without setting up
  // the route again.
  await page.route('**/api/**', (route) => (isOffline ? route.abort() : route.continue()));
  const failure = detailOf(page).locator('qv-request-failed');
  // Expects the failure while offline, goes online for the retry and offline again afterwards, so
  // that the next segment starts with a failure too.
  const recover = async (text: string) => {
    await expect(failure).toContainText('The request failed.');
    isOffline = false;
    await button(page, 'Try again').click();
    await expect(detailOf(page)).toContainText(text);
    isOffline = true;
  };
  await page.reload();
  await expect(detailOf(page).locator('qv-face-details')).toContainText('Creature — Elemental');
  await expect(detailOf(page).getByRole('row', { name: /Market/ })).toBeVisible();
  await showSegment(page, 'Versions');
  await recover('End of results.');
  await showSegment(page, 'Synergy');
  await recover('No synergies detected.');

  await page.goto(addressOf(unknown));
  await expect(failure).toBeVisible();
  await expectAccessible(page);
  await recover('Enchantment — Class');

  // Back online, as a card that does not exist must be told apart from a request that failed.
  isOffline = false;
  await page.goto(addressOf({ set_code: 'none', collector_number: '1' }));
  await expect(detailOf(page)).toContainText('Card not found.');
});

function countStoredCards(page: Page): Promise<number> {
  // The callback runs in the browser and cannot reach functions of the test, so its helper is
  // defined inside.
  return page.evaluate(async () => {
    const done = <T>(request: IDBRequest<T>) =>
      new Promise<T>((resolve) => (request.onsuccess = () => resolve(request.result)));
    const database = await done(indexedDB.open('cardcache'));
    const counted = done(database.transaction('cards').objectStore('cards').count());
    // Closes the connection even if counting fails, since an open one can block a later upgrade or
    // deletion of the database.
    return counted.finally(() => database.close());
  });
}

test('a warning covers the picture, and 120 versions come page by page', async ({
  page,
  appDir,
}) => {
  // Same name and set with numbers 0 to 119, which makes them 120 versions of one card. Being
  // paper cards, they leave the digital filter without results.
  const cards = Array.from({ length: 120 }, (_, index) =>
    buildBulkCard({
      name: 'Grim Tale',
      set: 'old',
      collector_number: String(index),
      games: ['paper'],
      content_warning: true,
    }),
  );
  const server = await TestBackend.start({ cards, settings: { APP_DIR: appDir } });
  try {
    await page.goto(server.url + addressOf({ set_code: 'old', collector_number: '1' }));
    await expect(button(page, 'View anyway')).toBeVisible();
    await expectAccessible(page);
    await button(page, 'View anyway').click();
    await expect(button(page, 'Cover image')).toBeVisible();

    await showSegment(page, 'Versions');
    const entries = detailOf(page).getByRole('article');
    // Pages hold 50 entries, so the last one adds 20. Scrolling happens just while entries are
    // missing; a retry that scrolled regardless could load the next page and overshoot the count.
    for (const count of [50, 100, 120]) {
      await expect(async () => {
        if ((await entries.count()) < count) await entries.last().scrollIntoViewIfNeeded();
        await expect(entries).toHaveCount(count, { timeout: 1000 });
      }).toPass();
    }
    await choose(page, 'Show versions for', 'Digital');
    await expect(detailOf(page)).toContainText('No digital results.');
    await button(page, 'See all versions').click();
    await expect(entries).toHaveCount(50);
  } finally {
    // The page goes first, so that it sends nothing to a server that is shutting down.
    await page.close();
    await server.stop();
  }
});

test.describe('on a phone', () => {
  test.use({ viewport: SIZES.phone, hasTouch: true, isMobile: true });

  /** With times of its own, since a stroke only counts when it is quick. */
  async function swipe(page: Page, from: number, to: number): Promise<void> {
    // Raw touch events need the DevTools protocol, which Playwright offers for Chromium.
    const device = await page.context().newCDPSession(page);
    const start = Date.now() / 1000;
    // Times are in seconds from the start of the stroke. The end event passes no `x` and so lists
    // no touch points.
    const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', after: number, x?: number) =>
      device.send('Input.dispatchTouchEvent', {
        type,
        timestamp: start + after,
        touchPoints: x ? [{ x, y: 300 }] : [],
      });
    // Sent together, without a wait for each answer. The stamps make it a stroke of 50 ms however
    // long sending takes.
    await Promise.all([
      touch('touchStart', 0, from),
      touch('touchMove', 0.05, to),
      touch('touchEnd', 0.06),
    ]);
  }

  test('the sheet steps by swipe and by tap, and closes', async ({ page }) => {
    await page.goto('/cards?q=t:saga');
    await tilesOf(page).first().tap();
    await expect(page.locator('ion-modal').locator(detailOf(page))).toBeVisible();
    await expect(titleOf(page)).toHaveText('History of Benalia');
    await button(page, 'Show only the art').tap();
    await expect(button(page, 'Show the whole card')).toBeVisible();
    await expect(detailOf(page).locator('qv-legalities')).toBeVisible();
    await expectAccessible(page);

    // 200 pixels to the left, which moves from index 0 to 1.
    await swipe(page, 300, 100);
    await expect(page).toHaveURL(/i=1/);
    await button(page, 'Previous card').tap();
    await expect(page).toHaveURL(/i=0/);
    await button(page, 'Close').tap();
    await expect(detailOf(page)).toHaveCount(0);
    await expect(page.getByRole('searchbox')).toHaveValue('t:saga');
  });
});

test('the keyboard reaches the docked card, filters its versions and returns', async ({ page }) => {
  await page.setViewportSize({ width: 1440, height: 900 });
  await page.goto('/cards?q=lightning bolt');
  const tile = tilesOf(page).first();
  const panel = page.getByRole('group', { name: 'Detail panel' });
  await tile.press('Enter');
  await expect(panel).toBeFocused();
  await showSegment(page, 'Versions');
  const filter = detailOf(page).getByRole('searchbox', { name: 'Filter versions' });
  // Typed key by key with pauses, so a shortcut or a lost focus in between would leave letters
  // missing.
  await filter.pressSequentially('Ravnica', { delay: 100 });
  await expect(filter).toHaveValue('Ravnica');
  // For a moment after its blur the search bar still takes Escape for itself.
  await expect(async () => {
    // Once the card is closed the panel may be gone, and pressing a key on it would wait in vain.
    if (await detailOf(page).count()) await panel.press('Escape');
    await expect(detailOf(page)).toHaveCount(0, { timeout: 2000 });
  }).toPass({ timeout: 15_000 });
  await expect(tile).toBeFocused();
});
