/*
 * Plays games on the life counter with the mouse, the keyboard and raw touch events, and checks
 * that their state outlives reloads and minimizing. The tests begin with startGame, which also
 * closes the hint, so that nothing covers the seats. seat and life build lazy locators, so they
 * work again after a reload.
 */
import type { Locator, Page } from '@playwright/test';
import { expect, expectAccessible, SIZES, test } from '../support';
import { button } from '../support/account';
import { actionMenu } from '../support/drivers';

const seat = (page: Page, n: number) => page.getByRole('group', { name: `Player ${n}` });
/**
 * By default "Life" would match any label that contains the word, whatever its case.
 */
const life = (page: Page, n: number) => seat(page, n).getByLabel('Life', { exact: true });

async function startGame(page: Page, players: number, startingLife: number): Promise<void> {
  await page.goto('/cards');
  await button(page, 'Life counter').click();
  await button(page, `${players} players`).click();
  await button(page, `${startingLife}`).click();
  await expectAccessible(page, 'app-life-counter-start');
  // The ring shows only for a moment, so the page itself looks out for it.
  await Promise.all([
    page.waitForFunction(() => document.querySelector('.ringed')),
    button(page, 'Start').click(),
  ]);
  await expect(page.locator('qv-popover')).toContainText('Long press each player');
  await page.locator('qv-popover-close-button').click();
  await expect(page.locator('qv-popover')).toHaveCount(0);
}

/**
 * Gives the middle of the element in viewport pixels, the unit of raw touch events: a box at x 100
 * that is 60 wide gives 130. The element has to be visible, or there is no box.
 */
async function centreOf(target: Locator) {
  const { x, y, width, height } = (await target.boundingBox())!;
  return { x: x + width / 2, y: y + height / 2 };
}

// Playwright waits for a button to stand still, and some of these pulse without end.
test.use({ reducedMotion: 'reduce' });

test('a game of four by mouse and keys, offline, outlives minimizing and a reload', async ({
  page,
  context,
}) => {
  const announcements = page.waitForResponse(/announcements/);
  await startGame(page, 4, 40);
  await button(seat(page, 3), 'Add life').click({ button: 'right' });
  const details = page.getByRole('dialog', { name: 'Player details' });
  await expectAccessible(page, 'ion-modal');
  await page.getByRole('switch', { name: 'Monarch' }).click();
  await page.keyboard.press('Escape');
  await expect(details).toHaveCount(0);

  // The network may go only after this answer, or the request could fail halfway.
  await announcements;
  await context.setOffline(true);
  await button(seat(page, 1), 'Deal commander damage').click();
  // Player 1 is dealing commander damage, so the three clicks take life and also count as that
  // damage: 40 - 3 = 37.
  await button(seat(page, 2), 'Remove life').click({ clickCount: 3, delay: 40 });
  await expect(life(page, 2)).toHaveText('37');
  await expect(seat(page, 2).getByLabel('3 commander damage from player 1')).toBeVisible();
  await expect(seat(page, 1).getByRole('button', { pressed: true })).toHaveCount(0);
  await button(seat(page, 1), 'Pass the monarch').click();
  // While the monarch is being passed, the key picks player 4 and adds no life, which is why 40 is
  // expected below.
  await button(seat(page, 4), 'Add life').press('Enter');
  await expect(button(seat(page, 4), 'Pass the monarch')).toBeVisible();
  await expect(life(page, 4)).toHaveText('40');
  await expectAccessible(page, 'app-life-counter');
  await context.setOffline(false);

  await button(page, 'Full screen').press('Tab');
  await expect(page.locator('ion-menu.global-tools')).toBeFocused();

  await button(page, 'Game menu').click();
  await button(page, 'HISTORY').click();
  // The three clicks make a single entry, as toHaveText with a string accepts just one badge.
  await expect(page.getByRole('list', { name: 'Player 2' }).locator('.badge')).toHaveText('3');
  await button(page, 'Back').click();
  await button(page, 'DICE').click();
  await button(page, 'ROLL').click();
  await expect(page.getByLabel('Result')).toHaveText(/^[1-6]$/);
  await page.keyboard.press('Escape');
  await expect(page.locator('app-life-counter')).toHaveCount(0);

  await page.reload();
  await button(page, 'Life counter').click();
  // The reload has emptied the page's memory, so this 37 comes from stored state.
  await expect(life(page, 2)).toHaveText('37');
  await button(page, 'Game menu').click();
  await button(page, 'RESET').click();
  await expect(button(page, '4 players')).toHaveAttribute('aria-pressed', 'true');
});

test('the timer goes on from its pause after a reload, and takes a new length', async ({
  page,
}) => {
  await startGame(page, 2, 20);
  const pill = page.locator('app-life-counter-centre .pill');
  await button(page, 'Game menu').click();
  await button(page, 'TIMER').click();
  await button(page, 'Start timer').click();
  await expect(pill).toHaveText(/49:\d\d/);
  await pill.click({ button: 'right' });
  await actionMenu(page).choose('Pause timer');
  await expect(pill.locator('.running')).toHaveCount(0);
  // Read after the running mark has gone, so that the text can't change before the reload.
  const paused = await pill.innerText();

  await page.reload();
  await expect(pill).toHaveText(paused);
  await pill.click();
  await button(page, 'Edit timer').click();
  await page.getByText('45 minutes').click();
  // The picker counts in milliseconds: 45 * 60,000 = 2,700,000.
  await expect(page.locator('ion-picker-column')).toHaveJSProperty('value', 45 * 60_000);
  await button(page, 'Confirm').click();
  await expect(pill).toHaveCount(0);
  await expect(page.getByRole('timer')).toHaveText('45:00');
});

test.describe('by touch', () => {
  test.use({ viewport: SIZES.phone, hasTouch: true, isMobile: true });

  test('every finger counts once, and a swipe or a long press not at all', async ({ page }) => {
    await startGame(page, 2, 20);
    // Playwright's own tap has one finger, while the browser's protocol takes several touch points
    // at once.
    const browser = await page.context().newCDPSession(page);
    const [a, b] = [
      await centreOf(button(seat(page, 1), 'Add life')),
      await centreOf(button(seat(page, 2), 'Remove life')),
    ];
    // The events carry times of their own, so that a busy machine can't stretch a tap.
    let timestamp = 0;
    const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...points: (typeof a)[]) => {
      // A start takes the real time in seconds, but never one before the last event; what follows
      // comes 0.04 later. A tap begun at 100.00 thus ends at 100.04, however long the sending
      // takes.
      timestamp = type === 'touchStart' ? Math.max(timestamp, Date.now() / 1000) : timestamp + 0.04;
      const touchPoints = points.map((point, id) => ({ ...point, id }));
      return browser.send('Input.dispatchTouchEvent', { type, touchPoints, timestamp });
    };
    // Distances count from the start, not from the last move: 40 and 80 end 80 pixels to the
    // right. Without any, the stroke is a tap.
    const stroke = async (from: typeof a, ...distances: number[]) => {
      const moves = distances.map((across) => ({ ...from, x: from.x + across }));
      await Promise.all([
        touch('touchStart', from),
        ...moves.map((point) => touch('touchMove', point)),
        touch('touchEnd'),
      ]);
    };

    // Two fingers land and leave together: 20 + 1 = 21 and 20 - 1 = 19.
    await Promise.all([touch('touchStart', a, b), touch('touchEnd')]);
    await expect(life(page, 1)).toHaveText('21');
    await expect(life(page, 2)).toHaveText('19');
    for (let tap = 0; tap < 19; tap++) await stroke(b);
    await expect(life(page, 2)).toHaveText('0');

    // The other player's finger is down as well.
    await touch('touchStart', a, b);
    await expect(page.getByText('Commander Damage', { exact: true })).toBeVisible();
    // Brings the time up to date, as the end would otherwise be stamped 0.04 seconds after the
    // start and make a tap of the long press.
    timestamp = Date.now() / 1000;
    await touch('touchEnd');
    await button(page.locator('app-life-counter-details'), 'Close').tap();
    await expect(page.locator('ion-modal')).toHaveCount(0);

    // The toast soon goes by itself, so the page presses its "Minimize now".
    await page.evaluate(() =>
      addEventListener('ionToastDidPresent', (event) =>
        (event.target as Element).shadowRoot?.querySelector('button')?.click(),
      ),
    );
    await stroke(b, 40, 80);
    await expect(page.locator('app-life-counter')).toHaveCount(0);
    await expect(page.locator('ion-menu.global-tools')).toHaveJSProperty('swipeGesture', true);
    await button(page, 'Life counter').tap();
    // Still the figures from before the long press and the swipe, though these began on the life
    // buttons.
    await expect(life(page, 1)).toHaveText('21');
    await expect(life(page, 2)).toHaveText('0');
  });
});
