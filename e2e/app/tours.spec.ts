/*
 * Drives the guided tours of the home page. Each test opens home at one screen size, starts a tour
 * by its button and goes through it with the arrow keys. A walk stops on its last step without
 * leaving it, so the next walk or the closing action starts from that same step. However a tour is
 * closed, nothing of it may remain on the page and the URL must still be home.
 */
import type { Page } from '@playwright/test';
import { expect, expectAccessible, SIZES, test } from '../support';
import { homeIsFilled } from '../support/home';

// Reduced motion also keeps the carousel on its first slide.
test.use({ reducedMotion: 'reduce' });
test.describe.configure({ timeout: 180_000 });

const boxOf = (page: Page) => page.locator('tour-step').getByRole('dialog');

async function openHome(page: Page, size: keyof typeof SIZES): Promise<void> {
  await page.setViewportSize(SIZES[size]);
  await page.goto('/');
  await homeIsFilled(page);
}

/** Expects every step in turn, none skipped, and leaves each but the last by the key. */
async function walk(page: Page, from: number, to: number, total: number): Promise<void> {
  // The two ends give the direction: from 9 to 1 the key is ArrowLeft and the counter must read
  // 9/9, 8/9 and so on down to 1/9.
  const [key, stride] = to > from ? ['ArrowRight', 1] : ['ArrowLeft', -1];
  for (let step = from; ; step += stride) {
    await expect(page.locator('.tour-step__counter')).toHaveText(`${step}/${total}`, {
      timeout: 30_000,
    });
    await expect(boxOf(page)).toBeInViewport({ ratio: 0.99 });
    await expect(page.locator('.tour-backdrop-target')).toBeInViewport();
    // This is the loop's only regular way out, and it comes before the key press, so the last step
    // stays open for the caller.
    if (step === to) return;
    await page.keyboard.press(key);
  }
}

async function expectEnded(page: Page): Promise<void> {
  await expect(page.locator('tour-step, .tour-backdrop-container')).toHaveCount(0);
  await expect(page).toHaveURL('/');
}

test('the decks tour shows every step on a phone, also above the sheet', async ({ page }) => {
  await openHome(page, 'phone');
  await page.getByRole('button', { name: /Explore The Deck Builder/ }).click();
  await walk(page, 1, 13, 21);
  // The first walk left step 13 open, and the second one checks it again before it moves on.
  await expect(boxOf(page).getByRole('button', { name: 'next' })).toBeFocused();
  await walk(page, 13, 21, 21);
  await boxOf(page).getByRole('button', { name: 'done' }).click();
  await expectEnded(page);
  await expect(page.locator('ion-menu.side-menu')).toHaveJSProperty('swipeGesture', true);
});

test('the other tours follow each other on a desk, and give the focus back', async ({ page }) => {
  await openHome(page, 'desktop');
  await page.getByRole('button', { name: /Grow & Track/ }).click();
  await walk(page, 1, 11, 11);
  await page.keyboard.press('Escape');
  await expectEnded(page);
  await expect(page.getByRole('button', { name: /Grow & Track/ })).toBeFocused();

  await page.getByRole('button', { name: /Tools, Articles/ }).press('Enter');
  await walk(page, 1, 9, 9);
  await walk(page, 9, 1, 9);
  await expectAccessible(page, 'tour-step');
  await page.mouse.click(700, 850);
  await expectEnded(page);
});
