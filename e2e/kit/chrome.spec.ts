/*
 * Tests the parts around a page's content: sticky bars, scrollbars, the search bar, the back
 * button and the flipper. Most of it depends on the scrolling element within `ion-content`, which
 * `scroller` finds and `scrollTop` and `scrollTo` read and move. Scrolling waits for the search
 * box, as before that there may be nothing to scroll.
 */
import type { Page } from '@playwright/test';
import { expect, expectAccessible, SIZES, test } from '../support';

/**
 * The scrolling element lies in the shadow root of `ion-content`, which Playwright's CSS selectors
 * reach into.
 */
const scroller = (page: Page) => page.locator('ion-content .inner-scroll');
const scrollTop = (page: Page) => scroller(page).evaluate((element) => element.scrollTop);

async function scrollTo(page: Page, top: number): Promise<void> {
  await expect(page.getByRole('searchbox')).toBeVisible();
  await scroller(page).evaluate((element, y) => element.scrollTo(0, y), top);
}

test('the filter bar and a bottom header stick, and know when they do', async ({ page }) => {
  await page.setViewportSize(SIZES.phone);
  await page.goto('/chrome');
  const bar = page.locator('qv-nav-filters .bar');
  const foot = page.locator('qv-sticky-header', { hasText: '60 cards' });
  await expect(foot).toHaveClass(/qv-sticky-header--stuck/);
  await expect(bar).not.toHaveClass(/qv-nav-filters--stuck/);
  await expectAccessible(page);

  // The browser limits this to the real range, so it means the very end. There the two swap
  // states: the bar sticks and the footer has reached its own place.
  await scrollTo(page, 10_000);
  await expect(bar).toHaveClass(/qv-nav-filters--stuck/);
  await expect(foot).not.toHaveClass(/qv-sticky-header--stuck/);
  expect(await bar.boundingBox()).toMatchObject({
    y: (await scroller(page).boundingBox())?.y,
    height: 56,
  });

  await page.getByRole('button', { name: 'Scroll back' }).click();
  await expect(bar).not.toHaveClass(/qv-nav-filters--stuck/);
});

test('overlay scrollbars take no room and can be dragged', async ({ page }) => {
  await page.goto('/chrome?scroll=overlay');
  const handle = page.locator('.scrollbar.y .handle');
  await expect(handle).toBeAttached();
  await expect(scroller(page)).toHaveCSS('scrollbar-width', 'none');
  // Repeats the pointer movement until the handle can be hovered. The short timeout lets a failed
  // try end soon and move the pointer again.
  await expect(async () => {
    await page.mouse.move(300, 300);
    await page.mouse.move(310, 310);
    await handle.hover({ timeout: 500 });
  }).toPass();
  await page.mouse.down();
  // Far below the window, so the handle has to stop at the end of its track.
  await page.mouse.move(600, 5000);
  await page.mouse.up();
  const range = await scroller(page).evaluate((e) => e.scrollHeight - e.clientHeight);
  // A precision of -1 allows a difference of less than 5 pixels.
  expect(await scrollTop(page)).toBeCloseTo(range, -1);
  await expect(page.locator('.scrollbar.x')).toBeHidden();
});

test('the search bar is used by keyboard alone', async ({ page }) => {
  await page.goto('/chrome');
  const field = page.getByRole('searchbox');
  await expect(field).toBeVisible();
  await page.keyboard.press('Control+f');
  await page.keyboard.type('bolt');
  await expect(page.locator('output')).toHaveText('bolt');
  await page.keyboard.press('Escape');
  await expect(field).not.toBeFocused();
  await expect(field).toHaveValue('bolt');

  // The shortcut has to wait until the bar has let go of the focus. Typing then replaces the old
  // word: the output is `opt`, not `boltopt`.
  await expect(page.locator('qv-search-bar')).not.toHaveClass(/has-focus/);
  await page.keyboard.press('Control+f');
  await page.keyboard.type('opt');
  await expect(page.locator('output')).toHaveText('opt');
});

test('a page can cancel the back button', async ({ page }) => {
  await page.goto('/chrome');
  // The first click is refused and leads to the prompt's button; only the second one leaves.
  await page.locator('ion-back-button').click();
  await page.getByRole('button', { name: 'Allow leaving' }).click();
  await expect(page).toHaveURL(/chrome/);
  await page.locator('ion-back-button').click();
  await expect(page).toHaveURL(/prompts/);
});

test('only the face of the flipper that shows can be reached', async ({ page }) => {
  await page.goto('/chrome');
  await page.getByRole('button', { name: 'Show back' }).click();
  // The button `Show back` sits on the front, so once the back shows, the inert face is the one
  // with that text.
  await expect(page.locator('qv-flipper [inert]')).toHaveText('Show back');
  await page.getByRole('button', { name: 'Show front' }).click();
  await expect(page.locator('qv-flipper [inert]')).toHaveText('Show front');
});

test('sticky markers keep their place where no content element publishes an offset', async ({
  page,
}) => {
  await page.goto('/chrome');
  // `initial` makes a custom property invalid, so a `var()` that reads it uses its fallback, as if
  // nobody had set it.
  await page.addStyleTag({ content: 'qv-sticky-header { --offset-top: initial }' });
  await expect(page.locator('qv-nav-filters .marker').first()).toHaveCSS('top', '-56px');
});
