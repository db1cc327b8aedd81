/*
 * Checks how the back button, the browser's history and the start options move between pages,
 * details, tools and menus. pressBack plays the hardware button, which needs the Ionic setting
 * that the hook puts on window before the app starts. A page is marked when it is left, and
 * current.and(...) later shows that the same element is back rather than a new page of its kind.
 */
import type { Page } from '@playwright/test';
import { SAMPLE_DECK_IDS } from '#backend/testing';
import { expect, expectAccessible, SIZES, test } from '../support';
import { button, mainMenu } from '../support/account';
import { tilesOf } from '../support/catalogue';
import { expectSettled, frameOf, mark } from '../support/frame';

async function pressBack(page: Page): Promise<void> {
  await expectSettled(page);
  // Presses that are closer together count as one.
  await page.waitForTimeout(250);
  // Ionic starts to listen when the browser is idle: press until it has heard us.
  await page.waitForFunction(() => {
    // If Ionic listens, it sends ionBackButton during the dispatch, so the flag is set on return.
    // While false comes back, waitForFunction runs the whole function again; a listener left from
    // an earlier round sets just its own flag.
    let isHeard = false;
    document.addEventListener('ionBackButton', () => (isHeard = true), { once: true });
    document.dispatchEvent(new Event('backbutton'));
    return isHeard;
  });
}

// Ionic listens for the hardware button only in a native shell, unless it is told to.
test.beforeEach(({ page }) =>
  page.addInitScript(() =>
    Object.assign(window, { Ionic: { config: { hardwareBackButton: true } } }),
  ),
);

test('back closes a menu, the tools and the detail, and then returns', async ({ page }) => {
  const { current, panel, tools } = frameOf(page);
  await page.goto('/cards');
  const cards = await mark(current);
  await mainMenu(page).getByText('Sets').click();
  await expect(current).toContainText('Tidebound');
  await mainMenu(page).getByText('Movers').click();
  await expect(panel).toBeVisible();
  await page.keyboard.press('ControlOrMeta+Shift+f');
  await tools.locator('ion-segment-button', { hasText: 'Decks' }).click();
  await tools.getByRole('button', { name: 'Filter format' }).click();
  await expect(page.locator('ion-action-sheet:focus-within')).toBeAttached();

  // One press closes one layer: the action sheet, the tools, the detail, and then the page. After
  // the first, the tools must still be open.
  await pressBack(page);
  await expect(page.locator('ion-action-sheet')).toHaveCount(0);
  await expect(tools).toBeVisible();
  await pressBack(page);
  await expect(page.locator('app-global-search')).toHaveCount(0);
  await expect(panel).toBeVisible();
  await pressBack(page);
  await expect(panel).toHaveCount(0);
  await expect(page).toHaveURL(/\/cards\/sets[^(]*$/);
  await pressBack(page);
  await expect(page).toHaveURL('/cards');
  await expect(current.and(cards)).toBeVisible();
  await expect(mainMenu(page).getByText('Precons')).toBeVisible();
});

test('back finds the kept page after its detail or its parameters changed', async ({ page }) => {
  const { current, panel } = frameOf(page);
  const heading = current.getByRole('heading', { level: 1 });
  // Follows a link on the current page and waits for the frame to settle, so that the next step
  // starts from a finished navigation.
  const visit = async (link: string, title: string | RegExp) => {
    await current.getByRole('link', { name: link }).first().click();
    await expect(heading).toContainText(title);
    await expectSettled(page);
  };
  await page.goto('/cards(detail:cards/price-motion)');
  await expect(panel).toBeVisible();
  const cards = await mark(current);
  await visit('Sets', 'Sets');
  await button(panel, 'Close').click();
  await expect(page).toHaveURL(/\/cards\/sets[^(]*$/);
  const sets = await mark(current);
  await visit('Vesper Rising', 'Vesper Rising');
  await visit('VSC', 'Vesper Rising Commander');
  await expect(page).toHaveTitle(/Vesper Rising Commander/);

  // VSC took the place of Vesper Rising on the same page, so one press leads straight to the sets.
  await pressBack(page);
  await expect(current.and(sets)).toBeVisible();
  await expect(page).toHaveTitle(/Sets/);
  // The detail was closed on the sets page, yet it is open again here, as it was when the cards
  // page was left.
  await pressBack(page);
  await expect(page).toHaveURL('/cards(detail:cards/price-motion)');
  await expect(current.and(cards)).toBeVisible();

  await visit('Sets', 'Sets');
  await page.locator('#menu_cards a').click();
  await expect(page).toHaveURL('/cards');
  await expect(current.and(cards)).toBeVisible();
});

// The place is the part of the frame that holds the detail at that size, and the key into what
// frameOf returns.
for (const [size, place] of [
  ['phone', 'sheet'],
  ['desktop', 'panel'],
] as const) {
  test(`the browser's back, forward and reload follow the URL in the ${place}`, async ({
    page,
  }) => {
    const title = frameOf(page)[place].getByRole('heading', { level: 2 });
    await page.setViewportSize(SIZES[size]);
    await page.goto('/cards?q=lightning bolt');
    await page.locator('app-cards ion-button', { hasText: 'Movers' }).click();
    await expect(title).toContainText('Movers');
    // dispatchEvent skips the check whether something covers the tile, as the sheet may on a
    // phone.
    await tilesOf(page).first().dispatchEvent('click');
    await expect(title).toHaveText('Lightning Bolt');

    // The history now holds the plain cards page, Movers and the card. Two steps back and two
    // forward walk through them.
    await page.goBack();
    await expect(title).toContainText('Movers');
    await page.goBack();
    await expect(page.locator('ion-modal, qv-template-detail')).toHaveCount(0);
    await page.goForward();
    await expect(title).toContainText('Movers');
    await page.goForward();
    await expect(title).toHaveText('Lightning Bolt');
    await page.reload();
    await expect(title).toHaveText('Lightning Bolt');
  });
}

test('a failed navigation leads home, and its query takes no effect', async ({
  page,
  expectedErrors,
}) => {
  expectedErrors.push(/nowhere|NG04002/);
  await page.goto('/cards?q=bolt');
  await expect(tilesOf(page).first()).toBeVisible();
  // pushState alone tells no listener, so popstate is sent by hand and the router sees the new URL
  // without a page load.
  await page.evaluate(() => {
    history.pushState(null, '', '/nowhere?embedded=1');
    dispatchEvent(new PopStateEvent('popstate'));
  });
  await expect(page).toHaveURL('/?404=%2Fnowhere%3Fembedded%3D1');
  // The embedded option hides this menu, so its presence shows that the query of the failed URL
  // was ignored.
  await expect(page.locator('#menu_cards')).toBeVisible();

  await page.goto('/nowhere');
  await expect(page.locator('app-home')).toBeVisible();

  // The page of this name needs an id, without which nothing would show.
  await page.goto('/collection(detail:collection/edit-details)');
  await expect(page).toHaveURL('/?404=%2Fcollection(detail:collection%2Fedit-details)');
});

test('the start options set the theme and the embedding, and take only in-app URLs', async ({
  page,
}) => {
  await page.goto('/?theme=default&deeplinkURL=%2Fabout');
  await expect(page).toHaveURL('/about');
  await expect(page.locator('html')).toHaveClass(/theme-default/);

  // A URL that starts with two slashes names another host, so the page stays on the cards, while
  // embedded still hides the menu.
  await page.goto('/cards?embedded=1&deeplinkURL=%2F%2Fevil.example');
  await expect(tilesOf(page).first()).toBeVisible();
  await expect(page.locator('#menu_cards')).toBeHidden();
});

test.describe('on a phone', () => {
  test.use({ viewport: SIZES.phone });

  test('the back button follows only an in-app URL', async ({ page }) => {
    // An in-app path is followed; the one with two slashes leads to /decks instead.
    for (const [backURL, target] of [
      ['/about', '/about'],
      ['//evil.example', '/decks'],
    ] as const) {
      await page.goto(`/decks/burn/${SAMPLE_DECK_IDS.burn}?backURL=${backURL}`);
      await frameOf(page).current.getByRole('button', { name: 'back' }).click();
      await expect(page).toHaveURL(target);
    }
  });

  test('the tools open above the sheet, take the focus and close first', async ({ page }) => {
    const { sheet, tools } = frameOf(page);
    await page.goto('/cards(detail:cards/price-motion)');
    await sheet.getByRole('searchbox').click();
    await page.keyboard.press('ControlOrMeta+Shift+f');
    await tools.getByRole('searchbox').click();
    // The sheet had the focus before, and must not take it back.
    await expect(tools.getByRole('searchbox')).toBeFocused();
    await pressBack(page);
    await expect(tools).toHaveCount(0);
    await expect(sheet).toBeVisible();
  });

  test('the menu opens from its button, and from back at home', async ({ page }) => {
    const { current } = frameOf(page);
    const menu = page.locator('ion-menu.side-menu');
    const decks = menu.getByRole('link', { name: 'My Decks' });
    await page.goto('/');
    await expect(page.getByRole('navigation', { name: 'Tabs' })).toBeVisible();
    // At home there is no page to return to, so the press opens the menu that the next click
    // needs.
    await pressBack(page);
    await decks.click();
    await expect(page.locator('app-decks-overview').and(current)).toBeVisible();
    await expect(menu).not.toHaveClass(/show-menu/);
    await button(current, 'menu').click();
    await expect(decks).toHaveAttribute('aria-current', 'page');
    await expectSettled(page);
    await expectAccessible(page, 'ion-menu.side-menu');
  });
});
