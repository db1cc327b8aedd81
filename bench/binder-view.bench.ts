/*
 * Measures the binder page of the built application with a large binder, from the first rows after
 * a reload to searching, sorting, selecting and scrolling. The benchmark takes its cards from the
 * same definition as the prepared catalogue, starts the application on that catalogue and hands
 * both to measureView. The steps there share one page and build on each other: the cards must be
 * on the device before the reload is timed, and each step starts from the view that the last one
 * left, after a pause to let it settle.
 */
import type { Locator, Page } from '@playwright/test';
import type { Card } from '#cards/core/pure';
import { storeBinder } from '../e2e/support/catalogue';
import { inBrowser } from './browser';
import { countDom } from './count-leftovers';
import { type Benchmark, type Row, under, within } from './harness';
import { CATALOGUES, withCatalogue } from './prepared-catalogue';

const BINDER_ID = '0b1d0e20-0000-4000-8000-000000000000';
/** The search bar's typing pause, and the time in which the page gathers its inputs. */
const SEARCH_WAITS = 50 + 10;
const TILE = 'app-binder-tile';

/** From a click or an input to the frame after the text of `watched` has changed. */
function timeUntilDrawn(control: Locator, watched: string, typed?: string): Promise<number> {
  // The clock runs inside the page, so the trips between the test process and the browser are not
  // counted.
  return control.evaluate(
    async (element: HTMLInputElement, { watched, typed }) => {
      const frame = () => new Promise(requestAnimationFrame);
      const text = () => document.querySelector(watched)?.textContent;
      // Read before the action, as the wait below ends when the text differs from this. The action
      // must therefore change the text of the first match.
      const before = text();
      const start = performance.now();
      // An empty string is typed too, to clear the field, so only undefined means a click.
      if (typed === undefined) element.click();
      else Object.assign(element, { value: typed }).dispatchEvent(new InputEvent('input'));
      // A list that is empty for a moment does not count as drawn. An element that was absent
      // before counts as soon as it has text.
      while (!text() || text() === before) await frame();
      // Frame callbacks run before the browser paints, so a task after them brings the paint into
      // the measured time.
      await new Promise((resolve) => setTimeout(resolve));
      return performance.now() - start;
    },
    { watched, typed },
  );
}

/** The plainest way to the cards on the device: all records of their database, on the page's thread. */
function timeBareRead(page: Page): Promise<number> {
  return page.evaluate(async () => {
    const result = <T>(request: IDBRequest<T>) =>
      new Promise<T>((resolve) => (request.onsuccess = () => resolve(request.result)));
    const name = (await indexedDB.databases()).find((one) => /card/i.test(one.name ?? ''))?.name;
    // The clock starts after the database has been looked up by name, so only opening and reading
    // count.
    const start = performance.now();
    const database = await result(indexedDB.open(name ?? ''));
    for (const table of Array.from(database.objectStoreNames)) {
      await result(database.transaction(table).objectStore(table).getAll());
    }
    database.close();
    return performance.now() - start;
  });
}

function countStoredCards(page: Page): Promise<number> {
  return page.evaluate(async () => {
    const result = <T>(request: IDBRequest<T>) =>
      new Promise<T>((resolve) => (request.onsuccess = () => resolve(request.result)));
    // Opening by name alone would create an empty database if there were none, and the transaction
    // would then fail. measureView therefore calls this after the first tile has shown.
    const database = await result(indexedDB.open('cardcache'));
    const counting = database.transaction('cards').objectStore('cards').count();
    // Closed after each count, because the caller polls and open connections would pile up.
    return result(counting).finally(() => database.close());
  });
}

function longestTask(page: Page, millis: number): Promise<number> {
  return page.evaluate(async (millis) => {
    // Browsers report only tasks of more than 50 ms as long, so 0 means that none was seen, not
    // that nothing ran.
    let longest = 0;
    new PerformanceObserver((list) => {
      longest = Math.max(longest, ...list.getEntries().map(({ duration }) => duration));
    }).observe({ type: 'longtask' });
    await new Promise((resolve) => setTimeout(resolve, millis));
    return longest;
  }, millis);
}

/** How many nodes and listeners are left over after scrolling to the end and back. */
async function scrollGrowth(page: Page): Promise<number> {
  const roundTrip = async () => {
    // The trip ends at the top, so both counts are taken at the same place.
    for (const share of [0.2, 0.4, 0.6, 0.8, 1, 0.5, 0]) {
      await page
        .locator('.master > ion-content')
        .evaluate(async (content: HTMLIonContentElement, share) => {
          // The content element scrolls through an inner element, which has to be asked for.
          const scroller = await content.getScrollElement();
          scroller.scrollTop = scroller.scrollHeight * share;
        }, share);
      await page.waitForTimeout(400);
    }
    const { nodes, listeners } = await countDom(page);
    return nodes + listeners;
  };
  // The first trip fills the list's pool of rows.
  const before = await roundTrip();
  return (await roundTrip()) - before;
}

async function measureView(page: Page, cards: Pick<Card, 'id' | 'oracle_id'>[]): Promise<Row[]> {
  const settle = () => page.waitForTimeout(3000);
  const entry = async (menu: string, name: string) => {
    await page.getByRole('button', { name: menu }).first().click();
    await page.waitForTimeout(800);
    // The button is returned without a click, so that the caller can time the click without the
    // opening of the menu.
    return page.locator('ion-action-sheet').getByRole('button', { name, exact: true });
  };
  await page.route('https://pictures.example/**', (route) => route.abort());
  await storeBinder(
    page,
    cards.map((card) => [card, 2]),
    BINDER_ID,
  );
  await page.goto(`/collection/${BINDER_ID}`);
  await page.locator(TILE).first().waitFor({ timeout: 300_000 });
  // The first tile can show before all cards are stored, and the bare read below is a fair
  // reference only with the full number.
  while ((await countStoredCards(page)) < cards.length) await page.waitForTimeout(500);
  await settle();

  // Leaving the binder first keeps its work off the thread while the bare read is timed.
  await page.goto('/blank');
  const bare = await timeBareRead(page);
  await page.goto(`/collection/${BINDER_ID}?edit`, { waitUntil: 'commit' });
  // The page's clock starts with its navigation, so the value at the first tile is already the
  // time since the reload. Waiting only for the commit lets the polling begin early.
  const opened = await page.waitForFunction(
    (tile) => document.querySelector(tile) && performance.now(),
    TILE,
    { timeout: 120_000 },
  );
  await settle();

  await page.locator(`${TILE} button.open`).first().click();
  // Not awaited here: it has to watch while the tap below happens, and its result is collected in
  // the rows.
  const longest = longestTask(page, 4000);
  const increase = page.getByRole('button', { name: 'Increase quantity' }).last();
  const plus = await timeUntilDrawn(increase, TILE);
  // The longest task is shown for information; its row is marked as met whatever the value.
  const rows = [
    within(1.5, {
      work: 'binder of 20,000: first rows after a reload',
      ours: Number(await opened.jsonValue()),
      reference: bare,
      against: 'reading its cards from disk',
    }),
    under(50, { work: 'binder of 20,000: a tap on plus is drawn', ours: plus }),
    {
      work: 'binder of 20,000: longest task until that is on disk',
      ours: await longest,
      goal: 'none',
      met: true,
    },
  ];

  await page.keyboard.press('ControlOrMeta+e');
  await settle();
  const field = page.locator('app-binder-search-bar input');
  // The fixed waits are taken off, so 210 ms on the clock count as 150, just at the limit.
  const search = (await timeUntilDrawn(field, TILE, 'ghost')) - SEARCH_WAITS;
  await settle();
  // The search is cleared untimed, so that the sort below works on the whole binder again.
  await timeUntilDrawn(field, TILE, '');
  await settle();
  const order = await timeUntilDrawn(await entry('Sort mode', 'Price: high to low'), TILE);
  await settle();
  const gridGrowth = await scrollGrowth(page);
  await (await entry('Display cards by mode', 'List')).click();
  await settle();
  const listGrowth = await scrollGrowth(page);
  const select = await timeUntilDrawn(
    await entry('Select', 'Select all entries'),
    'app-binder-choice-bar',
  );
  return [
    ...rows,
    under(150, { work: 'binder of 20,000: a name search', ours: search }),
    under(150, { work: 'binder of 20,000: a new order', ours: order }),
    under(1000, { work: 'binder of 20,000: selecting all', ours: select }),
    under(1, {
      work: 'binder grid: nodes and listeners left by scrolling',
      ours: gridGrowth,
      unit: '',
    }),
    under(1, {
      work: 'binder list: nodes and listeners left by scrolling',
      ours: listGrowth,
      unit: '',
    }),
  ];
}

const benchmark: Benchmark = () => {
  const { size, card } = CATALOGUES.binder;
  // A card without an oracle_id takes its own id in its place.
  const cards = Array.from({ length: size }, (_, number) => card(number)).map(
    ({ id, oracle_id = id }) => ({ id, oracle_id }),
  );
  return withCatalogue(CATALOGUES.binder, (settings) =>
    inBrowser('app', (page) => measureView(page, cards), settings),
  );
};

export default benchmark;
