/*
 * Drives the app in a browser to check where a detail view is drawn: in a modal sheet, in a panel
 * beside the page, or nowhere at all. The detail is part of the address, in a bracketed segment
 * after the page's path, so the tests open it by navigation and read the address again to learn
 * whether it was closed. Viewport width decides between sheet and panel, and the tests move it
 * while the detail is open. The last group runs with a touch screen at phone size, where
 * dismissal, pulling and page changes can overlap with the sheet's own animation.
 */
import type { Page } from '@playwright/test';
import { SAMPLE_DECK_IDS } from '#backend/testing';
import { expect, SIZES, test } from '../support';
import { button, mainMenu } from '../support/account';
import { saveBinder } from '../support/binders';
import { FAILED_REQUEST, findCards, tilesOf } from '../support/catalogue';
import { serverDecks } from '../support/deck-editor';
import { rememberSignIn } from '../support/deck-owner';
import { expectSettled, frameOf, mark } from '../support/frame';
import { pointerOf } from '../support/game-table';

/**
 * Goes straight after the path and before a query string, as in
 * /cards(detail:cards/price-motion)?q=bolt.
 */
const MOVERS = '(detail:cards/price-motion)';
/**
 * The height stays at 800, so that the width alone changes between two calls.
 */
const resize = (page: Page, width: number) => page.setViewportSize({ width, height: 800 });

// The same elements must travel between the two containers. A mark is set on them while they are
// in the sheet, and a detail that was rendered afresh in the panel would arrive without it.
test('a detail page moves between sheet and panel with its text, focus and scroll', async ({
  page,
}) => {
  const { sheet, panel } = frameOf(page);
  await page.setViewportSize({ width: 700, height: 500 });
  await page.goto(`/cards${MOVERS}`);
  // Focus inside the modal shows that the sheet has opened, so what is marked next is the live
  // content.
  await expect(page.locator('ion-modal:focus-within')).toBeAttached();
  const field = (await mark(sheet)).getByRole('searchbox');
  await field.pressSequentially('e');
  const scroller = await mark(sheet.locator('ion-content .inner-scroll'));
  // A scroll position is clamped to the length of the content, so the scroll is repeated until
  // enough rows have loaded for 400 to be reached. The comma expression scrolls first and then
  // returns the position that resulted.
  await expect
    .poll(() => scroller.evaluate((element) => (element.scrollTo(0, 400), element.scrollTop)))
    .toBe(400);

  // The test starts as a sheet at 700, so the first step moves to the panel, and the six widths
  // make three full round trips. One trip would not show a loss that builds up or that occurs on
  // the second move only.
  for (const width of [1000, 700, 1000, 700, 1000, 700]) {
    await page.setViewportSize({ width, height: 500 });
    await expect(width === 700 ? sheet : panel).toHaveAttribute('data-mark');
    // At 1000 the modal must be gone from the document, not just hidden, or it could still hold
    // focus or cover the page.
    await expect(page.locator('ion-modal')).toHaveCount(width === 700 ? 1 : 0);
    await expect(field).toHaveValue('e');
    await expect(field).toBeFocused();
    // The layout differs between the two widths, so the position may shift a little. Starting from
    // 400, a loss of less than 150 passes, while a reset to 0 fails.
    await expect.poll(() => scroller.evaluate(({ scrollTop }) => scrollTop)).toBeGreaterThan(250);
  }
});

test('a window that is resized without pause never closes the detail', async ({ page }) => {
  await resize(page, 700);
  await page.goto(`/cards${MOVERS}`);
  await expect(frameOf(page).sheet).toBeVisible();
  // Each pause meets the sheet at another point of its way in or out.
  for (const pause of [0, 20, 40, 60, 90, 130, 200, 300, 45, 10]) {
    // Each round ends at 1000, so after twenty resizes the panel is the right final state,
    // whichever animation was interrupted on the way.
    for (const width of [700, 1000]) {
      await resize(page, width);
      // A fixed wait is used on purpose: waiting for the sheet to settle would remove the overlap
      // that is being tested.
      await page.waitForTimeout(pause);
    }
  }
  await expect(frameOf(page).panel).toBeVisible();
  await expect(page.locator('ion-modal')).toHaveCount(0);
  await expect(page.locator('#menu_cards')).toBeVisible();
  // Closing a detail takes its segment out of the address, so an unchanged address proves that no
  // resize was taken for a dismissal.
  await expect(page).toHaveURL(`/cards${MOVERS}`);
});

// An open panel narrows the page beside it, so its header can run short of room although the
// window is wide. The figures must then give way to the buttons, and come back when the page has
// the window to itself.
test('beside an open page, the buttons of a header on a phone lie over no figures', async ({
  page,
  context,
  server,
}) => {
  const account = await server.signUp();
  const [card] = await findCards(server, 'name="Lightning Bolt"');
  // The result is the deck's id, which both the page path and the tools path below need.
  const deck = await serverDecks(server, account).create(
    { name: 'Burn' },
    { main: { 'Lightning Bolt': 4 } },
  );
  const binder = await saveBinder(server, account, [[card!, 4]]);
  // Done on the context before the first navigation, so that the pages of both rounds load with
  // the account present.
  await rememberSignIn(context, account);
  // Each pair holds a page and the detail that belongs to it. Both use the same id, since the
  // tools act on the deck or binder that is open.
  for (const [path, tools] of [
    [`/decks/burn/${deck}`, `decks/decklist-tools/${deck}`],
    [`/collection/${binder}`, `collection/binder-tools/${binder}`],
  ]) {
    const { current, panel } = frameOf(page);
    const header = current.locator('qv-nav-header');
    await page.setViewportSize({ width: 844, height: 390 });
    await page.goto(`${path}(detail:${tools})`);
    await expect(panel).toBeVisible();
    await expect(button(header, 'Actions')).toBeVisible();
    // Waits for at least one figure. The call to all() below takes what exists at that moment
    // without waiting, so over an empty header the loop would pass without checking anything.
    await expect(header.locator('qv-deck-summary')).not.toHaveCount(0);
    for (const figure of await header.locator('qv-deck-summary').all())
      await expect(figure).toBeHidden();
    // The page is resized without a reload, so the figures that were hidden above must reappear by
    // layout alone.
    await page.setViewportSize(SIZES.phone);
    await expect(header.locator('qv-deck-summary').last()).toBeVisible();
  }
});

test('the login page has no room for a detail, which the next page then shows', async ({
  page,
}) => {
  await page.goto(`/login${MOVERS}`);
  // The form must be there before the absence of a detail is checked, as a page that is still
  // blank has none either.
  await expect(page.getByRole('textbox', { name: 'Email', exact: true })).toBeVisible();
  await expect(page.locator('ion-modal, qv-template-detail')).toHaveCount(0);
  // Changes the page without a reload, so the running app keeps its state. A call to pushState
  // fires no event by itself, and the router learns of the new address through the popstate that
  // is sent by hand.
  await page.evaluate((url) => {
    history.pushState(null, '', url);
    dispatchEvent(new PopStateEvent('popstate'));
  }, `/cards${MOVERS}`);
  await expect(frameOf(page).panel).toBeVisible();
});

test('the table shows a detail as a modal, and its controls in place of the menu', async ({
  page,
}) => {
  const table = `/simulate/deck/${SAMPLE_DECK_IDS.burn}`;
  await page.goto(table + MOVERS);
  await expect(page.locator('ion-modal:focus-within')).toBeAttached();
  // Escape is pressed only after the opening animation, so that the key meets a sheet that is
  // fully there.
  await expectSettled(page);
  await page.keyboard.press('Escape');
  await expect(page).toHaveURL(table);

  const entry = (name: string) => mainMenu(page).getByText(name, { exact: true });
  const expectControls = async (areShown: boolean) => {
    // With visible set to false the check passes for a hidden entry and for one that is not in the
    // document, so both ways of swapping the menu are accepted.
    await expect(entry('Reset')).toBeVisible({ visible: areShown });
    await expect(entry('My Decks')).toBeVisible({ visible: !areShown });
  };
  await expectControls(true);
  // Leaving the table must give the ordinary menu back, which shows that the controls were only a
  // replacement for as long as the table was open.
  await entry('Exit').click();
  await expectControls(false);
});

// The panel shows one detail at a time: the tools, then the card in their place, then the tools
// again. Closing a card goes back one step, while closing the tools must end the chain rather than
// bring the card or the tools back.
test("a binder's tools return after a card, but not after their own closing", async ({
  page,
  context,
  server,
}) => {
  const account = await server.signUp();
  const [abrade] = await findCards(server, 'name=Abrade');
  const id = await saveBinder(server, account, [[abrade!, 2]]);
  await rememberSignIn(context, account);
  const { panel } = frameOf(page);
  await page.goto(`/collection/${id}(detail:collection/binder-tools/${id})`);
  await expect(page.locator('app-binder-tools')).toBeVisible();
  await page.locator('app-binder-tile').getByRole('button', { name: 'Abrade' }).click();
  await button(page.locator('app-cards-detail'), 'Close').click();
  // This click waits until the tools have returned, so it is also the check that closing the card
  // restored them.
  await button(page.locator('app-binder-tools'), 'Close').click();
  await expect(panel).toHaveCount(0);
  await expect(page).toHaveURL(`/collection/${id}`);
});

test('a swipe back that is given up leaves the page in working order', async ({ page }) => {
  const { current, panel } = frameOf(page);
  const sets = mainMenu(page).getByRole('link', { name: 'Sets' });
  await page.goto('/cards?q=bolt');
  await expect(tilesOf(page).first()).toBeVisible();
  await expect(sets).toBeVisible();
  // Imitates a swipe that starts and is then abandoned: the page hears that it will leave, but
  // never that it has left. The event is sent twice because a second announcement must not upset
  // what the first one put aside.
  await current.evaluate((cards) => {
    cards.dispatchEvent(new Event('ionViewWillLeave'));
    cards.dispatchEvent(new Event('ionViewWillLeave'));
  });
  await expect(sets).toHaveCount(0);
  // The outlet reports that navigation has ended with the same page still in front, and this must
  // bring the page's menu entries back. Without it the entries would stay away, as the line above
  // expects.
  await page.locator('ion-router-outlet').dispatchEvent('ionNavDidChange');
  await expect(sets).toBeVisible();
  await tilesOf(page).first().click();
  await expect(panel).toBeVisible();
});

test("a deck's header fades its image in, and falls back to the watermark", async ({
  page,
  expectedErrors,
}) => {
  const watermark = page.locator('.qv-nav-header__watermark');
  await page.goto(`/decks/burn/${SAMPLE_DECK_IDS.burn}`);
  // The check is repeated until the opacity reaches 1, so it waits for the end of the fade and not
  // for the start of it.
  await expect(page.locator('.qv-nav-header__background')).toHaveCSS('opacity', '1');
  await expect(watermark).toHaveCount(0);

  expectedErrors.push(FAILED_REQUEST);
  // Set before the reload, so that requests for the header image are cut off from the first one
  // on.
  await page.route(/art_crop/, (route) => route.abort());
  await page.reload();
  await expect(page.locator('.qv-nav-header--image-failed')).toBeAttached();
  await expect(watermark).toBeAttached();
});

test("F1 shows the shortcuts, and the browser's own menu opens in text fields only", async ({
  page,
}) => {
  await page.goto('/cards?q=bolt');
  await expect(tilesOf(page).first()).toBeVisible();
  // dispatchEvent returns false when a listener cancelled the event, so true means that the
  // browser would open its own menu. The event must be cancelable for that, and bubbling and
  // composed so that listeners further up, beyond a shadow root, receive it. The function is sent
  // into the page and can use nothing from this scope but its arguments.
  const opensMenu = (element: Element, button: number) =>
    element.dispatchEvent(
      new MouseEvent('contextmenu', { button, bubbles: true, cancelable: true, composed: true }),
    );
  // The secondary button of a mouse, and a finger that rests.
  for (const button of [2, 0]) {
    expect(await page.getByRole('searchbox').evaluate(opensMenu, button)).toBe(true);
    expect(await page.getByRole('heading', { level: 1 }).evaluate(opensMenu, button)).toBe(false);
  }

  await page.keyboard.press('F1');
  await expect(page.locator('ion-modal')).toContainText('Display life counter');
  await button(page.locator('ion-modal'), 'Close').click();
  await expect(page.locator('ion-modal')).toHaveCount(0);
});

test.describe('on a phone', () => {
  test.use({ viewport: SIZES.phone, hasTouch: true, isMobile: true });

  test('dismissing the sheet or following a link in it closes the detail', async ({ page }) => {
    await page.goto('/cards?q=bolt');
    await tilesOf(page).first().tap();
    await expect(page.locator('ion-modal:focus-within')).toBeAttached();
    await expectSettled(page);
    await page.keyboard.press('Escape');
    // The detail and the search text are both gone from the address here, although the page was
    // opened with q=bolt.
    await expect(page).toHaveURL('/cards');
    // The sheet must have left the document before the next tap, or it could lie over the tile.
    await expect(page.locator('ion-modal')).toHaveCount(0);

    await tilesOf(page).first().tap();
    await frameOf(page)
      .sheet.getByRole('link', { name: /^Set: / })
      .tap();
    // The pattern allows no opening bracket up to the end, so /cards/sets/abc passes and the same
    // path with a detail behind it fails.
    await expect(page).toHaveURL(/\/cards\/sets\/[^(]+$/);
    await expect(page.locator('ion-modal')).toHaveCount(0);
  });

  test('a card that is opened while the sheet slides away stays open', async ({ page }) => {
    const { sheet } = frameOf(page);
    await page.goto(`/cards${MOVERS}?q=lightning bolt`);
    await expect(page.locator('ion-modal:focus-within')).toBeAttached();
    // The tile lies under the sheet, so it is clicked by script. The click is delayed by a timeout
    // to fall after the dismissal has begun and its listeners have run, but before the sheet is
    // gone. Returning the promise of dismiss() makes the test wait until the old sheet has
    // finished closing.
    await tilesOf(page)
      .first()
      .evaluate((tile: HTMLElement) => {
        const modal = document.querySelector('ion-modal')!;
        modal.addEventListener('ionModalWillDismiss', () => setTimeout(() => tile.click()));
        return modal.dismiss();
      });
    await expect(sheet.getByRole('heading', { level: 2 })).toHaveText('Lightning Bolt');
    // The address must name the new card, as the late end of the first dismissal could otherwise
    // remove the detail that was just opened.
    await expect(page).toHaveURL(/detail:cards\/details/);
  });

  test("the next page's sheet outlives the clean-up of the page that was left", async ({
    page,
  }) => {
    const { sheet, current } = frameOf(page);
    await page.goto('/cards(detail:cards/search-options)');
    await expect(sheet).toBeVisible();
    // Page and detail change in one navigation, so the old page is cleaned up while the new sheet
    // is already opening.
    await page.evaluate((url) => {
      history.pushState(null, '', url);
      dispatchEvent(new PopStateEvent('popstate'));
    }, `/cards/sets${MOVERS}`);
    await expect(current).toContainText('Tidebound');
    // Exactly one: two would mean that the old sheet was left behind, and none that the clean-up
    // took the new one with it.
    await expect(page.locator('ion-modal')).toHaveCount(1);
    await expect(sheet.locator('.template-detail__toolbar--modal')).toContainText('Movers');
  });

  test('a pull loads the metagame again after a failure', async ({ page, expectedErrors }) => {
    expectedErrors.push(FAILED_REQUEST);
    const { current } = frameOf(page);
    await page.route(/metagame\/archetypes/, (route) => route.abort());
    await page.goto('/metagame/Modern');
    await expect(current).toContainText('The request failed.');
    // From here on requests reach the server again, so a repeated load can succeed.
    await page.unrouteAll();
    const finger = await pointerOf(page, true);
    // Ionic loads its gestures a moment after the page.
    await expect(async () => {
      // The finger goes down 300 pixels in 15 moves, as a gesture needs movement along the way to
      // be recognised. The whole pull is repeated if it came too early.
      await finger.down({ x: 200, y: 400 });
      await finger.move({ x: 200, y: 700 }, 15);
      await finger.up();
      // The shorter limit ends a failed attempt after five seconds and leaves time for another
      // pull.
      await expect(current).toContainText('Izzet Tempo', { timeout: 5000 });
    }).toPass();
  });
});
