/*
 * Plays on one simulated table and measures it in three stages that build on each other. The
 * host's table is filled and its redraws and long tasks are observed; then it is shared, and a
 * second browser page times how soon a move arrives; at last the shared address is entered and
 * left many times to count what stays behind. The order matters, as sharing needs the filled table
 * and the last stage needs the shared address.
 */
import type { Page } from '@playwright/test';
import { openAccount } from '../e2e/support/account';
import { findCards } from '../e2e/support/catalogue';
import { serverDecks } from '../e2e/support/deck-editor';
import { actionMenu } from '../e2e/support/drivers';
import { gameTable } from '../e2e/support/game-table';
import type { Server } from '../e2e/support/server';
import { inBrowser } from './browser';
import { countLeftovers } from './count-leftovers';
import { type Benchmark, type Row, under } from './harness';

const HOST = 'host@example.org';
const GUEST = 'guest@example.org';
const PERMANENTS = 40;
const LOG_LINES = 500;
const VISITS = 50;
const MOVES = 9;
/** resclient keeps a resource for this long after its last listener has gone. */
const UNSUBSCRIBE_MS = 5000;

/** Lays out the first of four decks, so that the table is as full as a long game's. */
async function fillTable(page: Page): Promise<void> {
  const table = gameTable(page);
  await table.keep();
  await table.button('DECK').click();
  await actionMenu(page).choose('Move top X cards to...');
  await page.getByRole('spinbutton').fill(String(PERMANENTS));
  await page.getByRole('button', { name: 'Okay' }).click();
  await actionMenu(page).choose('Battlefield');
  await table.cards('interactive').first().waitFor();
  // Right and left alternate, with 250 presses each way.
  for (let line = 0; line < LOG_LINES; line++) {
    await page.keyboard.press(line % 2 ? 'ArrowLeft' : 'ArrowRight');
  }
  // Seat 1 is already laid out above, so three more decks make a table of four.
  for (let seat = 2; seat <= 4; seat++) {
    await page.getByRole('button', { name: 'Add Deck' }).click();
    await page.getByRole('button', { name: 'Use Mine' }).click();
    await page.getByRole('option').first().click();
    await page.locator('qv-list-picker ion-footer ion-button').last().click();
    await table.keep();
  }
  await table.button('P-1').click();
  await page.waitForTimeout(5000);
}

async function measureBoard(page: Page): Promise<Row[]> {
  const table = gameTable(page);
  // The handle keeps this object alive in the page. The observers go on writing to it, and the
  // later `evaluate` calls read and reset it.
  const seen = await page.evaluateHandle(() => {
    const seen = { tiles: new Set<Element>(), longest: 0 };
    new MutationObserver((changes) => {
      for (const { target } of changes) {
        // A text node has no `closest`, so its parent is asked instead. The set counts a tile once
        // however many of its nodes change, and changes outside a tile are left out.
        const tile = (target instanceof Element ? target : target.parentElement)?.closest('.slot');
        if (tile) seen.tiles.add(tile);
      }
    }).observe(document.body, { subtree: true, childList: true, attributes: true });
    new PerformanceObserver((list) => {
      for (const { duration } of list.getEntries()) seen.longest = Math.max(seen.longest, duration);
    }).observe({ type: 'longtask' });
    return seen;
  });
  await table.cards('interactive').first().dispatchEvent('click');
  await table.cards('interactive').first().locator('.turned').waitFor();
  const redrawn = await seen.evaluate(({ tiles }) => tiles.size);

  // Without this reset, a long task of the tap would be counted as one of the drag.
  await seen.evaluate((seen) => (seen.longest = 0));
  const stops = ['mana', 'reference', 'hand', 'graveyard'].map(table.grid);
  await table.drag(table.cards('interactive').nth(2), ...stops);
  await page.waitForTimeout(300);
  return [
    under(1, { work: 'game table: tiles redrawn by a tap', ours: redrawn, unit: 'tiles' }),
    under(50, {
      work: 'game table: longest task of a drag (0: none over 50 ms)',
      ours: await seen.evaluate(({ longest }) => longest),
    }),
  ];
}

/** From the host's click to the frame in which a watcher sees the new life total. */
async function measureSharing(page: Page, server: Server): Promise<Row> {
  // A page opened from the browser gets a context of its own, so the guest's session doesn't
  // replace the host's. The new context doesn't inherit the base URL either.
  const watcher = await page.context().browser()!.newPage({ baseURL: server.url });
  await openAccount(watcher, await server.signUpConfirmed(GUEST));
  await watcher.goto(page.url());
  await gameTable(watcher).life.waitFor();
  await watcher.waitForTimeout(5000);
  const times: number[] = [];
  for (let move = 1; move <= MOVES; move++) {
    // The wait begins before the click, so a fast move can't be missed. It yields the wall clock,
    // as `performance.now()` starts at a different moment in each page.
    const drawn = watcher.waitForFunction(
      (life) => document.querySelector('.life')?.textContent.includes(life) && Date.now(),
      String(20 + move),
    );
    await page.waitForTimeout(300);
    // The array is evaluated from left to right: the time is taken first, then the button is
    // clicked, and index 0 returns the time.
    const clickedAt = await gameTable(page)
      .button(/^Increase quantity/)
      .evaluate((button: HTMLElement) => [Date.now(), button.click()][0]!);
    times.push(Number(await (await drawn).jsonValue()) - clickedAt);
  }
  await watcher.close();
  const ours = times.sort((a, b) => a - b)[MOVES >> 1]!;
  return under(100, { work: 'game table: a move drawn in another browser', ours });
}

async function measureLeftovers(page: Page, tableUrl: string): Promise<Row[]> {
  const visit = async (count: number) => {
    for (let turn = 0; turn < count; turn++) {
      // `pushState` changes the address without loading a document or firing an event, so
      // `popstate` is sent by hand for the application to follow. A real load would throw away the
      // very leftovers that are to be counted.
      await page.evaluate((url) => {
        history.pushState(null, '', url);
        dispatchEvent(new PopStateEvent('popstate'));
      }, tableUrl);
      await gameTable(page).life.waitFor();
      await page.locator('qv-decklist-simulate qv-master-detail.enabled').waitFor();
      await page.goBack();
      await page.locator('qv-decklist-simulate').waitFor({ state: 'detached' });
    }
    await page.waitForTimeout(UNSUBSCRIBE_MS);
    return countLeftovers(page);
  };
  await page.goto('/simulate');
  await page.locator('app-simulation-row').first().waitFor();
  // Three visits come first, so that what is set up once is in both counts. The difference is then
  // spread over 50 visits: 25 nodes more in total are 0.5 for each, just within the goal.
  const before = await visit(3);
  const after = await visit(VISITS);
  return (['listeners', 'nodes'] as const).map((unit) =>
    under(unit === 'nodes' ? 0.5 : 0.1, {
      work: `game table: left over for each of ${VISITS} shared tables`,
      ours: (after[unit] - before[unit]) / VISITS,
      unit,
    }),
  );
}

async function measureTable(page: Page, _url: string, server: Server): Promise<Row[]> {
  page.setDefaultTimeout(60_000);
  const account = await server.signUpConfirmed(HOST);
  const creatures = await findCards(server, 'card_faces.types=Creature');
  const names = [...new Set(creatures.map(({ name }) => name))].slice(0, 20);
  // Rounded up, so that the deck never has fewer than 100 cards: 20 names give 5 copies each, and
  // 15 names would give 7 each, or 105 cards.
  const main = Object.fromEntries(names.map((name) => [name, Math.ceil(100 / names.length)]));
  const id = await serverDecks(server, account).create({ name: 'Bench' }, { main });
  await openAccount(page, account);
  await page.goto(`/simulate/deck/${id}`);
  await fillTable(page);
  const rows = await measureBoard(page);

  await gameTable(page).button('Menu').click();
  await actionMenu(page).choose('Share / Host this simulation');
  await page.waitForURL(/simulate\/\d{4}/);
  // Loads the shared address afresh, so the host's page starts from the shared table and not from
  // the state it was built up in.
  await page.goto(page.url());
  rows.push(await measureSharing(page, server));
  return [...rows, ...(await measureLeftovers(page, page.url()))];
}

const benchmark: Benchmark = () =>
  inBrowser('app', measureTable, { ADMIN_EMAILS: HOST, BETA_EMAILS: GUEST });

export default benchmark;
