/*
 * Plays a sample game on a stage, a page that stands in for the desktop shell, and checks what the
 * overlay, the card window and the main window show. The worker-scoped server is replaced by one
 * that serves the built stage, except in the first test, which uses the unextended fixtures. The
 * stage runs in the browser and the tests in Node, so every access to it goes through the page: a
 * test opens the stage, moves its player on by a number of steps, and then reads the frames or the
 * back end.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import type { Page } from '@playwright/test';
import { MADE_UP } from '#desktop/core/testing';
import { buildStage, STAGE_PATH } from '../stage/build-stage';
import type { Stage } from '../stage/stage';
import { expect, test as base, startServer } from '../support';
import { button, openAccount } from '../support/account';

/**
 * This global exists only in the stage page. Use it only inside callbacks that the browser runs,
 * because in Node it is a type without a value.
 */
declare const stage: Stage;

/**
 * Naming appDir makes Playwright set up that fixture first, though its value is not used. The
 * worker scope means one stage build for all the tests of a worker.
 */
const test = base.extend({
  server: [
    async ({ appDir: _ }, use) => {
      // The server reads from this folder, so it is removed only after the server has stopped.
      const folder = mkdtempSync(path.join(tmpdir(), 'quivane-stage-'));
      const server = await startServer(await buildStage(folder));
      await use(server);
      await server.stop();
      rmSync(folder, { recursive: true });
    },
    { scope: 'worker' },
  ],
});

/**
 * The count is handed over as an argument because the callback runs in the browser, where it can't
 * see Node's variables.
 */
const advance = (page: Page, count: number) =>
  page.evaluate((count) => stage.player.advance(count), count);

async function openStage(page: Page) {
  await page.goto(`${STAGE_PATH}?speed=0`);
  await expect(page.locator('body.running')).toBeAttached({ timeout: 60_000 });
  return page.frameLocator('#overlay');
}

// With the usual server there is no shell, so the check waits until the address no longer contains
// "desktop".
base('without the desktop shell, the overlay leads to the start page', async ({ page }) => {
  for (const url of ['/desktop/arena-overlay', '/desktop/arena-overlay-card']) {
    await page.goto(url);
    await expect(page).not.toHaveURL(/desktop/);
  }
});

test("counts a visitor's library down, shows a card and a draft, and quits", async ({ page }) => {
  // Wide enough for the main window to show its menu.
  await page.setViewportSize({ width: 2000, height: 900 });
  const overlay = await openStage(page);
  // Adds up the quantities of the rows, for example 4 + 2 + 1 = 7. It reads the list once without
  // waiting, so callers poll it.
  const cardsLeft = async () => {
    const counts = await overlay.locator('.decklist .quantity').allInnerTexts();
    return counts.reduce((sum, count) => sum + Number(count), 0);
  };
  // Up to the hand of six that is kept after the mulligan.
  await advance(page, 10);
  await expect(overlay.getByRole('heading', { name: 'Sample Deck' })).toBeVisible();
  // The 54 cards in the library and the six in hand make a deck of 60.
  await expect.poll(cardsLeft).toBe(54);
  // A list of patterns also fixes the count: exactly three labels, each a whole percentage such as
  // 33%.
  await expect(overlay.locator('.labels .percent')).toHaveText(Array(3).fill(/^\d+%$/));
  await expect(overlay.locator('.labels .quantity')).toHaveCount(0);
  await overlay.locator('.decklist qv-card-panel').first().hover();
  await expect(page.frameLocator('#card').getByRole('img').first()).toBeVisible();

  await advance(page, 36);
  await overlay.getByRole('button', { name: /^You:/ }).hover();
  await expect.poll(cardsLeft).toBeLessThan(54);

  await page.getByLabel('Log').selectOption('draft');
  await advance(page, 6);
  await expect(overlay.getByText('Your Collection:')).toBeVisible();
  await expect(overlay.locator('.labels qv-card-panel')).toHaveCount(7);
  await button(overlay.locator('header'), 'Keep collapsed').click();
  await expect(overlay.locator('.decklist')).toHaveCount(0);

  // The menu and its question are in the frame of the main window, but the status that answers
  // them is on the stage page itself.
  const main = page.frameLocator('#mainwindow').locator('body');
  await button(main, 'Quit').click();
  await button(main, "Yes, I'm sure.").click();
  await expect(page.getByRole('status')).toHaveText('Quivane has asked to quit.');
});

test('saves what a user played, once, and forgets it at the sign-out', async ({ page, server }) => {
  const account = await server.signUp();
  await openAccount(page, account);
  await openStage(page);
  // Asks the back end itself, with the user's token, so the result shows what was saved and not
  // what a window displays.
  const read = async <T>(what: string) => {
    const url = `GET /api/arena/users/${encodeURIComponent(MADE_UP.account)}/${what}`;
    return (await server.request<T>(url, { token: account.token })).body;
  };
  // Gives a pair of counts for each stored document; [[3, 1]] is a single document with three
  // games and one match.
  const played = async () => {
    const { docs } = await read<{ docs: { games: unknown[]; matches: unknown[] }[] }>('events');
    return docs.map(({ games, matches }) => [games.length, matches.length]);
  };
  await advance(page, 1000);
  await expect.poll(played).toEqual([[3, 1]]);
  await expect
    .poll(() => read('rank'))
    .toMatchObject({ doc: { constructed: { rank: 'Gold', steps: 6 }, seasonId: 'season-7' } });
  await expect.poll(() => read('decks')).toMatchObject({ docs: [{ name: 'Sample Deck' }] });

  // The wait starts before the click, so a quick reply is not missed. The counts are the same
  // before and after, so polling would pass at once; only the finished reply makes the single
  // check below meaningful.
  const resent = page.waitForResponse(/\/match$/);
  await button(page, 'Restart').click();
  await resent;
  expect(await played()).toEqual([[3, 1]]);

  // The stored rank has to be there before the sign-out, or its absence afterwards would prove
  // nothing.
  const stored = () => page.evaluate(() => stage.shell.stores.get('rank', 'user-rank.dat'));
  expect(await stored()).toBeTruthy();
  await page.evaluate(() => stage.shell.send('navigation', { path: '/account' }, 'mainwindow'));
  const main = page.frameLocator('#mainwindow').locator('body');
  await button(main, 'Log out').click();
  await button(main, 'Yes').click();
  await expect.poll(stored).toBeUndefined();
});
