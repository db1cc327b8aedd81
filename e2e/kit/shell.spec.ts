/*
 * Drives an Ionic shell in a real browser and checks where its detail page stands: in a docked
 * panel on a wide window, in a modal sheet on a narrow one. The URL carries the detail as
 * `(detail:...)`, so a test opens a URL, acts through links, keys or events, and compares the URL
 * with what is on screen. The locators are looked up anew at each use and so follow the shell
 * through its changes. The `data-instance` attribute, read early and compared later, tells a kept
 * page from one built anew.
 */
import type { Page } from '@playwright/test';
import { expect, expectAccessible, test } from '../support';

/**
 * Finds the detail wherever it is shown. The tools are an `app-detail` too, so the outlet's name
 * has to tell the two apart.
 */
const detail = (page: Page) => page.locator('app-detail[data-outlet=detail]');
const inPanel = (page: Page) => page.locator('.detail.docked app-detail');
const inSheet = (page: Page) => page.locator('ion-modal.show-modal app-detail');
const tools = (page: Page) => page.locator('ion-menu.show-menu app-detail[data-outlet=tools]');
/**
 * Pages that were left can stay in the outlet, so the one on screen is known by its enabled
 * master-detail, not by its position.
 */
const current = (page: Page) =>
  page.locator('ion-router-outlet > :has(> qv-master-detail.enabled)');
const resize = (page: Page, width: number) => page.setViewportSize({ width, height: 800 });

/**
 * Sets the width before loading, so that the shell starts in the layout under test instead of
 * changing over to it. It returns once a page is current, which `follow` and `visit` rely on.
 */
async function open(page: Page, width: number, href: string): Promise<void> {
  await resize(page, width);
  await page.goto(`/shell${href}`);
  await expect(current(page)).toBeAttached();
}

/**
 * Compares all that follows `/shell`, query included: `/shell/cards(detail:cards/2)` gives
 * `/cards(detail:cards/2)`. It polls because the URL changes some time after the click.
 */
async function expectUrl(page: Page, href: string): Promise<void> {
  await expect.poll(() => page.url().split('/shell')[1]).toBe(href);
}

/** Follows a link or presses a button of the page on screen. */
async function follow(page: Page, name: string): Promise<void> {
  // The search stays inside the current page because kept pages can hold the same text. The match
  // is exact, or `Card 1` would also find `Card 10` and the click would fail as ambiguous.
  await current(page).getByText(name, { exact: true }).click();
}

/** Follows a link to another page, and waits until that has entered. */
async function visit(page: Page, name: string): Promise<void> {
  // The handle must be taken before the click, as `current` finds the new page afterwards. The
  // wait ends when another element is current, so a link that only changes the parameters of the
  // same page, such as Deck 1 to Deck 2, would time out here and needs `follow`.
  const left = await current(page).elementHandle();
  await follow(page, name);
  await expect.poll(() => current(page).evaluate((now, before) => now !== before, left)).toBe(true);
}

async function pressBack(page: Page): Promise<void> {
  // Presses that are closer together count as one.
  await page.waitForTimeout(250);
  // Ionic starts to listen when the browser is idle: press until it has heard us.
  await page.waitForFunction(() => {
    // Ionic answers `backbutton` with `ionBackButton` during the same dispatch, so the flag is
    // already right when it is returned. A press that nobody hears does nothing, and a false
    // result makes Playwright try again, so just one press counts in the end.
    let isHeard = false;
    document.addEventListener('ionBackButton', () => (isHeard = true), { once: true });
    document.dispatchEvent(new Event('backbutton'));
    return isHeard;
  });
}

/**
 * Waits out transitions as well as animations, so that an accessibility check doesn't measure
 * colours halfway through a fade. With nothing running it passes at once; an endless animation
 * would make it time out.
 */
async function expectSettled(page: Page): Promise<void> {
  await page.waitForFunction(() =>
    document.getAnimations().every((a) => a.playState !== 'running'),
  );
}

// Ionic listens for the hardware button only in a native shell, unless it is told to.
test.beforeEach(({ page }) =>
  page.addInitScript('window.Ionic = { config: { hardwareBackButton: true } }'),
);

test('a detail page moves between sheet and panel with its text, focus and scroll', async ({
  page,
}) => {
  // Twenty rounds of two moves need more than the usual time; this triples the limit.
  test.slow();
  await open(page, 700, '/cards');
  await follow(page, 'Card 2');
  await expect(inSheet(page)).toBeVisible();
  // Read once in the sheet and expected after each of the 40 moves, so a detail that is destroyed
  // and created again fails the test even if it looks the same.
  const instance = await detail(page).getAttribute('data-instance');
  const field = detail(page).getByRole('searchbox');
  const scroller = detail(page).locator('ion-content .inner-scroll');
  await field.fill('lamp');
  // Moving an element within the document normally costs it its focus and scroll position, so both
  // are set up here and checked after each move.
  await scroller.evaluate((element) => element.scrollTo(0, 400));

  for (let round = 0; round < 20; round++) {
    for (const [width, place, modals] of [
      [1000, inPanel, 0],
      [700, inSheet, 1],
    ] as const) {
      await resize(page, width);
      await expect(place(page)).toHaveAttribute('data-instance', instance!);
      await expect(page.locator('ion-modal')).toHaveCount(modals);
      await expect(field).toHaveValue('lamp');
      await expect(field).toBeFocused();
      // The two places differ in size, so the offset of 400 needn't survive to the pixel. More
      // than 250 still rules out a jump to the top.
      await expect.poll(() => scroller.evaluate(({ scrollTop }) => scrollTop)).toBeGreaterThan(250);
      await expectUrl(page, '/cards(detail:cards/2)');
    }
  }
});

test('a window that is resized without pause never closes the detail', async ({ page }) => {
  await open(page, 700, '/cards(detail:cards/2)');
  // The pauses run from 0 to 300 ms, so that a resize can strike the change between sheet and
  // panel at different moments. Each pass ends at 1000 px, which is why the panel, without a
  // leftover modal, is expected afterwards.
  for (const pause of [0, 20, 40, 60, 90, 130, 200, 300, 45, 10]) {
    for (const width of [700, 1000]) {
      await resize(page, width);
      await page.waitForTimeout(pause);
    }
  }
  await expect(inPanel(page)).toBeVisible();
  await expect(page.locator('ion-modal')).toHaveCount(0);
  await expect(page.locator('#menu_cards')).toBeVisible();
  await expectUrl(page, '/cards(detail:cards/2)');
});

// The page decides here, not the width: at the same 1200 px one page puts the detail into a modal
// and another shows none.
test('on a wide screen a page can ask for the modal, or for no panel', async ({ page }) => {
  await open(page, 1200, '/decks/modal(detail:cards/1)');
  await expect(inSheet(page)).toBeVisible();
  await page.keyboard.press('Escape');
  await expectUrl(page, '/decks/modal');

  await open(page, 1200, '/decks/plain(detail:cards/1)');
  await expect(page.locator('ion-modal, app-detail')).toHaveCount(0);
  // The plain page hides the detail but leaves it in the URL, so the next page that has room for
  // it shows Card 1 without a further click.
  await follow(page, 'Deck 2');
  await expect(inPanel(page)).toContainText('Card 1');
});

// Four layers are stacked up first: a deck over the list, a detail, the tools and an alert. Each
// press may remove just the topmost, so the checks after a press also look at the layer below.
test('back closes the alert, the tools and the detail, and then returns', async ({ page }) => {
  await open(page, 1000, '/cards');
  const list = await current(page).getAttribute('data-instance');
  await visit(page, 'Deck 1');
  await follow(page, 'Card 7');
  await expect(inPanel(page)).toBeVisible();
  await page.keyboard.press('Control+Shift+F');
  await tools(page).getByText('Alert').click();
  await expect(page.getByRole('alertdialog')).toBeVisible();

  await pressBack(page);
  await expect(page.locator('ion-alert')).toHaveCount(0);
  await expect(tools(page)).toBeVisible();
  await pressBack(page);
  // Asks the menu itself, since `tools` matches only while the menu is shown and couldn't tell a
  // closed menu from a missing one.
  await expect(page.locator('ion-menu.global-tools')).not.toHaveClass(/show-menu/);
  await expect(inPanel(page)).toBeVisible();
  await pressBack(page);
  await expect(detail(page)).toHaveCount(0);
  await expectUrl(page, '/decks/1');
  await pressBack(page);
  await expectUrl(page, '/cards');
  // The same instance as at the start shows that back returned to the kept list and didn't load a
  // second one.
  await expect(current(page)).toHaveAttribute('data-instance', list!);
  await expect(page.getByRole('link', { name: 'Sets' })).toBeVisible();
});

// Each page gets several URLs on the way. The list goes from `/cards` to `/cards(detail:cards/2)`;
// the deck goes from `/decks/1(detail:cards/2)` over `/decks/1` to `/decks/2`. Back must go page
// by page, not URL by URL, and restore the last URL that each page had.
test('back finds the kept page after its detail or its parameters changed', async ({ page }) => {
  await open(page, 1000, '/cards');
  const list = await current(page).getAttribute('data-instance');
  await follow(page, 'Card 2');
  await current(page).getByRole('button', { name: 'Life counter' }).click();
  await tools(page).getByRole('button', { name: 'Close' }).click();
  await visit(page, 'Deck 1');
  await expectUrl(page, '/decks/1(detail:cards/2)');
  await expect(current(page).locator('app-detail')).toBeVisible();
  await detail(page).getByRole('button', { name: 'Close' }).click();
  await expectUrl(page, '/decks/1');
  const deck = await current(page).getAttribute('data-instance');
  // `follow` is right here: the deck page stays the same element and takes the new parameter, as
  // the comparison with `deck` confirms later.
  await follow(page, 'Deck 2');
  await expectUrl(page, '/decks/2');
  await visit(page, 'Collection');
  await expect(current(page)).toContainText('My Cards');

  await pressBack(page);
  await expectUrl(page, '/decks/2');
  await expect(current(page)).toHaveAttribute('data-instance', deck!);
  await expect(page).toHaveTitle('[DEV] Deck 2 | Quivane Unified');
  await pressBack(page);
  // One press leads from `/decks/2` straight to the list and passes over the two earlier URLs of
  // the deck.
  await expectUrl(page, '/cards(detail:cards/2)');
  await expect(current(page)).toHaveAttribute('data-instance', list!);

  await visit(page, 'Deck 1');
  await follow(page, 'Card 7');
  // The menu's link names `/cards` without a detail, yet it must also lead to the kept list
  // instead of a new one.
  await page.locator('#menu_cards a').click();
  await expectUrl(page, '/cards');
  await expect(current(page)).toHaveAttribute('data-instance', list!);
});

for (const [width, place] of [
  [390, inSheet],
  [1000, inPanel],
] as const) {
  test(`the browser's back, forward and reload follow the URL at ${width} px`, async ({ page }) => {
    await open(page, width, '/cards');
    await follow(page, 'Card 1');
    await place(page).getByText('Next', { exact: true }).click();
    await expect(place(page)).toContainText('Card Next');

    // The history now holds `/cards`, then the detail `cards/1`, then `cards/next`. Two steps back
    // and two forward walk through all three.
    await page.goBack();
    await expect(place(page)).toContainText('Card 1');
    await page.goBack();
    await expect(page.locator('ion-modal, app-detail')).toHaveCount(0);
    await expectUrl(page, '/cards');
    await page.goForward();
    await expect(place(page)).toContainText('Card 1');
    await page.goForward();
    // Reloads without waiting for the forward step to show, so the detail has to be rebuilt from
    // the URL alone.
    await page.reload();
    await expect(place(page)).toContainText('Card Next');
    await expectUrl(page, '/cards(detail:cards/next)');
    await expectSettled(page);
    await expectAccessible(page);
  });
}

test('on a phone, dismissing the sheet or following a link in it closes the detail', async ({
  page,
}) => {
  await open(page, 390, '/cards');
  await follow(page, 'Card 1');
  await expect(page.locator('ion-modal:focus-within')).toBeAttached();
  await inSheet(page).getByLabel('Keep open').check();
  // With the box ticked, the Close button leaves the sheet standing, while Escape still dismisses
  // it and takes the detail out of the URL.
  await inSheet(page).getByRole('button', { name: 'Close' }).click();
  await expect(inSheet(page)).toBeVisible();
  await page.keyboard.press('Escape');
  await expectUrl(page, '/cards');
  await expect(page.locator('ion-modal')).toHaveCount(0);

  await follow(page, 'Card 2');
  // The link leads to a page of its own, so its URL has to drop the detail; otherwise the sheet
  // would cover the deck.
  await inSheet(page).getByText('Deck 3').click();
  await expectUrl(page, '/decks/3');
  await expect(page.locator('ion-modal')).toHaveCount(0);
  await expectAccessible(page);
});

test('a card that is opened while the sheet slides away stays open', async ({ page }) => {
  await open(page, 390, '/cards(detail:cards/1)');
  await expect(inSheet(page)).toBeVisible();
  await page.evaluate(() => {
    const modal = document.querySelector('ion-modal')!;
    const next = document.querySelectorAll<HTMLElement>('.grid a')[1]!;
    // The event fires before the sheet starts to slide, and the timeout puts the click just after
    // it, into the animation. A scripted click is needed because the sheet still covers the grid.
    // The end of the first dismissal must not clear the detail that was opened meanwhile.
    modal.addEventListener('ionModalWillDismiss', () => setTimeout(() => next.click()));
    return modal.dismiss();
  });
  await expect(inSheet(page)).toContainText('Card 2');
  await expectUrl(page, '/cards(detail:cards/2)');
});

test("the next page's sheet outlives the clean-up of the page that was left", async ({ page }) => {
  await open(page, 390, '/cards(detail:cards/1)');
  await expect(inSheet(page)).toBeVisible();
  await page.evaluate(() => {
    // `pushState` fires no event by itself, so `popstate` is sent by hand. The page and its detail
    // thus change in one navigation, and the old sheet is cleaned up while the new one opens.
    history.pushState(null, '', '/shell/decks/1(detail:cards/2)');
    dispatchEvent(new PopStateEvent('popstate'));
  });
  await expect(current(page)).toContainText('Deck 1');
  await expect(page.locator('ion-modal')).toHaveCount(1);
  // A count of one would also be met by the old sheet, so the text has to show which of the two is
  // left.
  await expect(inSheet(page).locator('.template-detail__toolbar--modal')).toContainText('Card 2');
});

test('the tools open above the sheet, take the focus and close first', async ({ page }) => {
  await open(page, 390, '/cards(detail:cards/1)');
  await inSheet(page).getByRole('searchbox').click();
  await page.keyboard.press('Control+Shift+F');
  // An open modal tends to pull the focus back into itself. The click and the focus check show
  // that the tools are neither covered nor robbed of it.
  await tools(page).getByRole('searchbox').click();
  await expect(tools(page).getByRole('searchbox')).toBeFocused();
  await pressBack(page);
  await expect(page.locator('ion-menu.global-tools')).not.toHaveClass(/show-menu/);
  await expect(inSheet(page)).toBeVisible();
});

test("a page's default detail returns after another, but not after its own closing", async ({
  page,
}) => {
  // The detail in the opening URL serves as the default of this deck. Closing Card 7 brings it
  // back, while closing the default itself leaves plain `/decks/1`.
  await open(page, 1000, '/decks/1(detail:cards/deck-tools)');
  await follow(page, 'Card 7');
  await expect(inPanel(page)).toContainText('Card 7');
  await inPanel(page).getByRole('button', { name: 'Close' }).click();
  await expect(inPanel(page)).toContainText('Card Deck-tools');
  await inPanel(page).getByRole('button', { name: 'Close' }).click();
  await expectUrl(page, '/decks/1');
  await expect(detail(page)).toHaveCount(0);
});

test('a swipe back that is given up leaves the page in working order', async ({ page }) => {
  await open(page, 1000, '/cards');
  await page.evaluate(() => {
    // Imitates the events of a swipe without making one. Leaving is announced twice, so the page
    // has to bear the repetition; then the outlet reports a change although the list is still
    // there, and its menu entries must return.
    const list = document.querySelector('app-list')!;
    list.dispatchEvent(new Event('ionViewWillLeave'));
    list.dispatchEvent(new Event('ionViewWillLeave'));
  });
  await expect(page.getByRole('link', { name: 'Sets' })).toHaveCount(0);
  await page.locator('ion-router-outlet').dispatchEvent('ionNavDidChange');
  await expect(page.getByRole('link', { name: 'Sets' })).toBeVisible();
  await follow(page, 'Card 1');
  await expect(inPanel(page)).toBeVisible();
});

test('on a phone the menu opens from its button and from back at home', async ({ page }) => {
  await open(page, 390, '/');
  const menu = page.locator('ion-menu.side-menu');
  await expect(page.getByRole('navigation', { name: 'Tabs' }).getByRole('link')).toHaveCount(3);
  // No earlier page exists at home, so back opens the menu here, and the next line can use it
  // without pressing the menu button.
  await pressBack(page);
  await menu.getByRole('link', { name: 'My Decks' }).click();
  await expectUrl(page, '/decks');
  await expect(menu).not.toHaveClass(/show-menu/);
  await current(page).getByRole('button', { name: 'menu' }).click();
  await expect(menu.getByRole('link', { name: 'My Decks' })).toHaveAttribute(
    'aria-current',
    'page',
  );
  await expectSettled(page);
  await expectAccessible(page);
});

test('a failed navigation leads home, and its query takes no effect', async ({
  page,
  expectedErrors,
}) => {
  expectedErrors.push(/nowhere/);
  await open(page, 1000, '/decks/1');
  await follow(page, 'Nowhere');
  // The value of `404` decodes to `/nowhere?embedded=1`. As it stays encoded, `embedded` is no
  // parameter of the new URL, and the menu, which real embedding hides, remains visible.
  await expectUrl(page, '/cards?404=%2Fnowhere%3Fembedded%3D1');
  await expect(page.locator('#menu_cards')).toBeVisible();

  await open(page, 1000, '/nowhere');
  await expect(current(page)).toContainText('Cards & Prices');
});

test('start options: theme, embedding, and only in-app URLs', async ({ page }) => {
  await open(page, 1000, '/?theme=default&deeplinkURL=%2Fdecks%2F1');
  await expectUrl(page, '/decks/1');
  await expect(page.locator('html')).toHaveClass(/theme-default/);

  await open(page, 1000, '/cards?embedded=1&deeplinkURL=%2F%2Fevil.example');
  // The target decodes to `//evil.example`, which a browser reads as another host. The shell
  // ignores it and stays on the cards, while `embedded=1` in the same URL still hides the menu.
  await expect(current(page)).toContainText('Cards & Prices');
  await expect(page.locator('#menu_cards')).toBeHidden();

  for (const [backURL, target] of [
    ['/collection', '/collection'],
    ['//evil.example', '/decks'],
  ]) {
    await open(page, 390, `/decks/1?backURL=${backURL}`);
    await current(page).getByRole('button', { name: 'back' }).click();
    await expectUrl(page, target!);
  }
});

test("a page's controls take the place of the menu until that is called back", async ({ page }) => {
  const entries = page.locator('#app_menu .entry:visible');
  await open(page, 1000, '/table');
  // `toHaveText` with a list demands exactly these entries in this order, so it also proves that
  // the normal menu is gone. `toContainText` below allows further entries in between.
  await expect(entries).toHaveText(['Menu', 'Shuffle']);
  await entries.getByText('Menu').click();
  await expect(entries).toContainText(['Controls', 'Cards & Prices', 'Log in']);
  await entries.getByText('Controls').click();
  await expect(entries).toHaveText(['Menu', 'Shuffle']);

  await entries.getByText('Menu').click();
  await entries.getByText('My Decks').click();
  await expect(entries).toContainText(['Cards & Prices', 'Sets', 'Options', 'Log in']);
  // The menu had been called back before leaving, but on return the page's controls take its place
  // again.
  await page.goBack();
  await expect(entries).toHaveText(['Menu', 'Shuffle']);
});

test('a natively scrolling page has its detail, its footer and its way back up', async ({
  page,
}) => {
  await open(page, 1000, '/table');
  await expect(page.getByText('Turn 1')).toBeInViewport();
  // Clicking Card 50 scrolls it into view, which moves the page away from its top and so brings up
  // the hint used below.
  await follow(page, 'Card 50');
  await expect(inPanel(page)).toContainText('Card 50');
  await expect(page.getByText('Turn 1')).toBeInViewport();
  const hint = page.locator('.master').getByRole('button', { name: 'Scroll back' });
  await expect(hint).toBeInViewport();
  await hint.press('Enter');
  await expect(page.getByText('Card 0', { exact: true })).toBeInViewport();
});

test('the header fades its image in, and falls back to the watermark', async ({
  page,
  expectedErrors,
}) => {
  expectedErrors.push(/lost\.svg/);
  const body = '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 4 3"/>';
  // Matches a direct request for the image and one that passes it along as `url=%2Fart...`.
  // `[^?]*` stops at the query, so the page's own URL, with `picture=%2Fart.svg` in it, isn't
  // caught.
  await page.route(/^[^?]*art\.svg|url=%2Fart/, (route) =>
    route.fulfill({ contentType: 'image/svg+xml', body }),
  );
  await page.route(/^[^?]*lost\.svg|url=%2Flost/, (route) => route.abort());

  await open(page, 1000, '/decks/1?picture=%2Fart.svg');
  await expect(page.locator('.qv-nav-header__background')).toHaveCSS('opacity', '1');
  await expect(page.locator('.qv-nav-header__watermark')).toHaveCount(0);
  await open(page, 1000, '/decks/1?picture=%2Flost.svg');
  await expect(page.locator('.qv-nav-header__watermark')).toBeAttached();
});

test("the browser's own menu opens in text fields only", async ({ page }) => {
  await open(page, 1000, '/cards');
  // `dispatchEvent` returns false if a listener prevented the default, so true means that the
  // browser would open its menu. The event must be cancelable for that, and composed to get out of
  // shadow roots.
  const opensMenu = (element: Element, button: number) =>
    element.dispatchEvent(
      new MouseEvent('contextmenu', { button, bubbles: true, cancelable: true, composed: true }),
    );
  // The secondary button of a mouse, and a finger that rests.
  for (const button of [2, 0]) {
    expect(await page.getByRole('searchbox').evaluate(opensMenu, button)).toBe(true);
    expect(await page.locator('.grid').evaluate(opensMenu, button)).toBe(false);
  }
});

test('F1 shows the keyboard shortcuts', async ({ page }) => {
  await open(page, 1000, '/cards');
  await page.keyboard.press('F1');
  await expect(page.locator('ion-modal')).toContainText('Display life counter');
  await page.locator('ion-modal').getByRole('button', { name: 'Close' }).click();
  await expect(page.locator('ion-modal')).toHaveCount(0);
});

test.describe('by touch', () => {
  test.use({ hasTouch: true, isMobile: true });

  test('a pull refreshes a page that listens for it', async ({ page }) => {
    await open(page, 390, '/decks/1');
    const screen = await page.context().newCDPSession(page);
    // A call without `y` sends an empty list of points, as the protocol expects when the last
    // finger is lifted.
    const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', y?: number) =>
      screen.send('Input.dispatchTouchEvent', { type, touchPoints: y ? [{ x: 200, y }] : [] });
    // Ionic loads its gestures a moment after the page.
    await expect(async () => {
      await touch('touchStart', 400);
      // Pulls from 400 down to 700 in 15 steps, as a single jump is not much of a drag.
      for (let y = 420; y <= 700; y += 20) await touch('touchMove', y);
      await touch('touchEnd');
      // The whole pull is repeated until it works, so the counter may pass 1; anything but 0 is
      // accepted.
      await expect(page.locator('output')).not.toHaveText('Refreshed: 0', { timeout: 2000 });
    }).toPass({ timeout: 30_000 });
  });
});
