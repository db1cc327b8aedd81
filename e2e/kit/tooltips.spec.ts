/*
 * Opens tooltips by mouse, keyboard and touch, and measures where they stand. `edges` does the
 * measuring: it hovers a button, reads the boxes and leaves no tooltip behind, so calls can follow
 * one another. The other tests wait for full opacity or for an empty page between their steps,
 * because tooltips fade in and go away with a delay.
 */
import type { Page } from '@playwright/test';
import { expect, expectAccessible, SIZES, test } from '../support';

const button = (page: Page, name: string) => page.locator('ion-button', { hasText: name });

async function edges(page: Page, name: string) {
  await button(page, name).hover();
  await expect(page.locator('qv-popover')).toHaveCount(1);
  await expect(page.getByRole('tooltip')).toBeVisible();
  const [target, box, arrow] = await Promise.all(
    [button(page, name), page.getByRole('tooltip'), page.locator('qv-popover-arrow')].map((part) =>
      part.evaluate((element) => element.getBoundingClientRect().toJSON() as DOMRect),
    ),
  );
  // Moving the pointer away and waiting for the removal keeps the next call from finding two
  // tooltips.
  await page.mouse.move(0, 0);
  await expect(page.locator('qv-popover')).toHaveCount(0);
  return { target: target!, box: box!, arrow: arrow! };
}

test.beforeEach(({ page }) => page.goto('/tooltips'));

test('a tooltip stands 15 px off its side of the target, and inside the window', async ({
  page,
}) => {
  const opposite = { top: 'bottom', right: 'left', bottom: 'top', left: 'right' } as const;
  for (const side of ['top', 'right', 'bottom', 'left'] as const) {
    const { target, box } = await edges(page, side);
    // Compares facing edges: for `top`, the target's top with the box's bottom. The precision of 0
    // digits allows less than half a pixel of error.
    expect(Math.abs(target[side] - box[opposite[side]])).toBeCloseTo(15, 0);
  }

  const { target, box, arrow } = await edges(page, 'Corner');
  // The box is held back from the window's edge, so it is no longer centred on the target; the
  // arrow has to make up for that and still point at the middle.
  expect(box.right).toBeCloseTo(1430, 0);
  expect(Math.abs(arrow.x + arrow.width / 2 - (target.x + target.width / 2))).toBeLessThan(2);
});

test('a tooltip follows a target that moves', async ({ page }) => {
  await button(page, 'Hint').click();
  const hint = page.getByRole('dialog', { name: 'Advanced Search' });
  await expect(hint).toHaveCSS('opacity', '1');
  const left = async () => (await hint.boundingBox())!.x;
  const before = await left();
  await page.addStyleTag({ content: 'main { padding-right: 400px }' });
  // The padding of 400 px shifts the centred target by half of it, and the hint must go along by
  // the same 200 px.
  await expect.poll(left).toBeCloseTo(before - 200, 0);
});

test('the keyboard opens and closes a tooltip', async ({ page }) => {
  // Tab pressed before the buttons exist would focus nothing, so the page has to be there first.
  await expect(page.getByRole('button', { name: 'top' })).toBeVisible();
  await page.keyboard.press('Tab');
  await expect(page.getByRole('tooltip')).toHaveText('You own 3, the deck needs 4');
  await page.keyboard.press('Escape');
  await expect(page.locator('qv-popover')).toHaveCount(0);
});

test('a hint can be closed by its button, and a template reaches its tooltip', async ({ page }) => {
  await button(page, 'Hint').click();
  await expect(page.getByRole('dialog', { name: 'Advanced Search' })).toHaveCSS('opacity', '1');
  await expectAccessible(page);
  await page.getByRole('button', { name: 'Close' }).click();
  await expect(page.locator('qv-popover')).toHaveCount(0);

  await button(page, 'Template').hover();
  await expect(page.getByRole('dialog')).toContainText('You have 4 copies');
  await button(page, 'Got it').click();
  await expect(page.locator('qv-popover')).toHaveCount(0);
});

test.describe('by touch', () => {
  test.use({ hasTouch: true, isMobile: true, viewport: SIZES.phone });

  test('a long press opens a tooltip, which stays until a touch elsewhere', async ({ page }) => {
    await expect(page.getByRole('button', { name: 'Golden' })).toBeVisible();
    const { x, y } = (await button(page, 'Golden').boundingBox())!;
    const screen = await page.context().newCDPSession(page);
    // Playwright's own tap can't hold a finger down, so the touch is sent through the DevTools
    // protocol and lifted in a separate step.
    await screen.send('Input.dispatchTouchEvent', {
      type: 'touchStart',
      touchPoints: [{ x: x + 20, y: y + 20 }],
    });
    await expect(page.getByRole('tooltip')).toHaveCSS('opacity', '1');
    await screen.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] });
    // Gives the page one frame to react to the lifted finger; without it the check could pass
    // before a wrong closing shows.
    await page.evaluate(() => new Promise(requestAnimationFrame));
    await expect(page.getByRole('tooltip')).toContainClass('visible');

    await page.touchscreen.tap(20, 100);
    await expect(page.locator('qv-popover')).toHaveCount(0);
  });
});
