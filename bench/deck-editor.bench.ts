/*
 * Measures the deck editor in the full app: clicks on "+" in each display mode and among search
 * results, changing the zone, and opening decks from the overview. A new account with one deck and
 * no binder gives the reference times; a second account with 500 decks and a large binder is then
 * measured against them. The steps share one page and depend on their order, since each leaves the
 * display mode, the search field or the address as the next one expects it.
 */
import type { Page } from '@playwright/test';
import { choose, scrollToEnd } from '../e2e/support/catalogue';
import { rememberSignIn } from '../e2e/support/deck-owner';
import type { Server } from '../e2e/support/server';
import { inBrowser } from './browser';
import { countLeftovers } from './count-leftovers';
import { type Benchmark, type Row, under, within } from './harness';
import { createBinder, createDecks } from './large-account';
import { CATALOGUES, withCatalogue } from './prepared-catalogue';

const DECKS = 500;
const MODES = ['Stacks', 'Visual', 'List', 'Compact', 'Arena'];
const TAPS = 9;
const VISITS = 50;
/**
 * Leaves out a deck view that is still in the document but hidden behind another page.
 */
const ROW = 'app-decklist-view:not(.ion-page-hidden) qv-deck-active-zone-card';
/** The work area waits this long before it draws the first group. */
const FIRST_STEP_MS = 25;

/**
 * Sorts the given array in place. Nine times give the fifth smallest, and an empty array gives
 * NaN.
 */
const median = (times: number[]) => times.sort((a, b) => a - b)[times.length >> 1] ?? NaN;

/** The median time of script, style and layout from a click to the frame that shows it. */
async function timeClicks(
  page: Page,
  selectors: string[],
): Promise<{ ms: number; rebuilt: number }> {
  const browser = await page.context().newCDPSession(page);
  await browser.send('Performance.enable', { timeDomain: 'threadTicks' });
  // The metrics are running totals in seconds, so the cost of a click is the difference between
  // two readings, in milliseconds.
  const spent = async () => {
    const { metrics } = await browser.send('Performance.getMetrics');
    const counted = metrics.filter(({ name }) =>
      /^(Script|Layout|RecalcStyle)Duration$/.test(name),
    );
    return counted.reduce((sum, { value }) => sum + value * 1000, 0);
  };
  // In stacks the later copies of the first group shift, and may be built anew.
  const others = `${ROW}:not(qv-deck-active-zone-group:first-child .stacks *)`;
  // Holds on to the very elements present before the first click. Those no longer in the document
  // at the end were replaced, even if a new row looks the same.
  const rows = await page.evaluateHandle((row) => [...document.querySelectorAll(row)], others);
  const times: number[] = [];
  for (let turn = 0; turn < TAPS; turn++) {
    // Looked up anew on each turn, as the last click may have replaced the element. Several
    // selectors take turns: with two, nine clicks go five times to the first and four times to the
    // second.
    const target = await page
      .locator(selectors[turn % selectors.length]!)
      .first()
      .elementHandle();
    const before = await spent();
    await target?.evaluate(async (element: HTMLElement) => {
      // In a timer, since the browser leaves the driver's own script out of its count.
      await new Promise((resolve) => setTimeout(() => resolve(element.click())));
      // A timer set in a frame callback fires after that frame's style and layout, so their cost
      // is in before the next reading.
      await new Promise((resolve) => requestAnimationFrame(() => setTimeout(resolve)));
    });
    times.push((await spent()) - before);
    await target?.dispose();
    await page.waitForTimeout(150);
  }
  const rebuilt = await rows.evaluate((all) => all.filter((row) => !row.isConnected).length);
  await rows.dispose();
  await browser.detach();
  return { ms: median(times), rebuilt };
}

async function openEditor(page: Page, deckId: string): Promise<void> {
  await page.goto(`/decks/bench/${deckId}?edit=true`);
  // Waits for the 115th row, and just for it to be attached, since most rows lie outside the
  // visible part.
  await page.locator(ROW).nth(114).waitFor({ state: 'attached' });
}

async function timePlus(page: Page, mode: string) {
  await choose(page, 'Display mode', mode);
  await page.locator(ROW).nth(114).waitFor({ state: 'attached' });
  // Tiles show their controls once they are selected.
  while (!(await page.locator(`${ROW}.card--selected`).count())) {
    // With the focus in the search field, the arrow key would go to the field and select no tile.
    await page.locator('qv-search-bar input').blur();
    await page.keyboard.press('ArrowDown');
    await page.waitForTimeout(500);
  }
  await page.waitForTimeout(3000);
  return timeClicks(page, [`${ROW} [aria-label^="Increase quantity"]`]);
}

async function timePlusInResults(page: Page): Promise<Row[]> {
  await choose(page, 'Display mode', 'List');
  await page.locator('qv-search-bar input').fill('mv>0');
  // Listens before the scrolling starts, or the response could pass unseen.
  const lastPage = page.waitForResponse(/api\/cards\/?\?page=5/, { timeout: 60_000 });
  const scrolling = setInterval(() => void scrollToEnd(page), 300);
  // Stops the scrolling when the wait fails as well; otherwise the timer would go on during later
  // steps.
  await lastPage.finally(() => clearInterval(scrolling));
  await page.waitForTimeout(3000);
  const { ms, rebuilt } = await timeClicks(page, [
    'qv-found-cards [aria-label^="Increase quantity"]',
  ]);
  // Empties the search so that the results close. `measureEditor` waits for that before it changes
  // the zone.
  await page.locator('qv-search-bar input').fill('');
  return [
    under(16, { work: 'deck editor: "+" among 500 results', ours: ms }),
    under(0, { work: 'deck editor: rows rebuilt among results', ours: rebuilt, unit: 'rows' }),
  ];
}

/** Opens each deck from the overview and goes back. Gives the times to the first group, and the longest task. */
function visit(page: Page, ids: string[], rowCount = 1) {
  // The function runs in the page, so the ids, the selector and the row count are handed over as
  // arguments.
  return page.evaluate(
    async ([ids, row, rowCount]) => {
      const until = async (test: () => unknown) => {
        while (!test()) await new Promise(requestAnimationFrame);
      };
      let longest = 0;
      const tasks = new PerformanceObserver((list) => {
        for (const { duration } of list.getEntries()) longest = Math.max(longest, duration);
      });
      const times: number[] = [];
      for (const id of ids) {
        tasks.observe({ type: 'longtask' });
        const start = performance.now();
        history.pushState(null, '', `/decks/bench/${id}`);
        // `pushState` fires no event of its own, so this one tells the app's router of the new
        // address without loading the page anew.
        dispatchEvent(new PopStateEvent('popstate'));
        await until(() => document.querySelector(row));
        times.push(performance.now() - start);
        await until(() => document.querySelectorAll(row).length >= rowCount);
        await until(() => document.querySelector('app-decklist-view qv-master-detail.enabled'));
        // Observing ends before the way back, so closing a deck does not count towards the longest
        // task.
        tasks.disconnect();
        history.back();
        // Rows of the closing deck would otherwise pass for the first group of the next one.
        await until(() => !document.querySelector('app-decklist-view'));
      }
      return { times, longest };
    },
    [ids, ROW, rowCount] as const,
  );
}

async function measureOpening(page: Page, ids: string[]): Promise<Row[]> {
  await choose(page, 'Display mode', 'Stacks');
  await page.waitForTimeout(2500);
  await page.goto('/decks');
  await page.waitForTimeout(5000);
  // A warm-up with seven decks. One of them is then opened again for the longest task, this time
  // until 555 rows are there.
  await visit(page, ids.slice(1, 8));
  const { longest } = await visit(page, [ids[1]!], 555);
  const before = await countLeftovers(page);
  // Decks 10 to 59, none of which was opened in the warm-up, so each visit is the first to its
  // deck.
  const { times } = await visit(page, ids.slice(10, 10 + VISITS));
  const after = await countLeftovers(page);
  const left = (unit: 'listeners' | 'nodes') => ({
    work: `deck editor: left over for each of ${VISITS} decks`,
    ours: (after[unit] - before[unit]) / VISITS,
    unit,
  });
  return [
    under(200, {
      work: 'deck editor: first group of a stored deck',
      ours: median(times) - FIRST_STEP_MS,
    }),
    under(50, { work: 'deck editor: longest task, opening 540 entries', ours: longest }),
    under(0.1, left('listeners')),
    under(0.5, left('nodes')),
  ];
}

async function measureEditor(page: Page, _url: string, server: Server): Promise<Row[]> {
  page.setDefaultTimeout(60_000);
  const newcomer = await server.signUp();
  const [plainDeck = ''] = await createDecks(server, newcomer, 1);
  // A page made by the browser gets a context of its own, so the two accounts' sign-ins stay
  // apart.
  const plainPage = await page
    .context()
    .browser()!
    .newPage({ baseURL: server.url, viewport: page.viewportSize() });
  // Functions sent to the page may call a global `__name`, so one that hands back its argument
  // must exist there. Init scripts run on navigation, hence before the editor opens.
  await plainPage.addInitScript('globalThis.__name = (named) => named');
  await rememberSignIn(plainPage.context(), newcomer);
  await openEditor(plainPage, plainDeck);
  const plain = new Map<string, number>();
  for (const mode of MODES) plain.set(mode, (await timePlus(plainPage, mode)).ms);
  await plainPage.close();

  const collector = await server.signUp();
  const ids = await createDecks(server, collector, DECKS);
  await createBinder(server, collector);
  await rememberSignIn(page.context(), collector);
  await openEditor(page, ids[0]!);
  // Time for the sync.
  await page.waitForTimeout(10_000);

  const rows: Row[] = [];
  for (const mode of MODES) {
    const { ms, rebuilt } = await timePlus(page, mode);
    const work = `deck editor: "+" among 100 entries, ${mode}`;
    rows.push(
      under(16, { work, ours: ms }),
      within(1.5, { work, ours: ms, reference: plain.get(mode)!, against: 'no collection' }),
      under(0, { work: `deck editor: other rows rebuilt, ${mode}`, ours: rebuilt, unit: 'rows' }),
    );
  }
  rows.push(...(await timePlusInResults(page)));
  await page.locator('qv-found-cards').waitFor({ state: 'detached' });
  // Starts with the second segment and alternates, so each later click really moves to the other
  // zone.
  const zones = [2, 1].map((place) => `qv-zone-toolbar ion-segment-button:nth-child(${place})`);
  rows.push(
    under(50, { work: 'deck editor: changing the zone', ours: (await timeClicks(page, zones)).ms }),
  );
  // Comes last, because it leaves the editor for the overview.
  return [...rows, ...(await measureOpening(page, ids))];
}

const benchmark: Benchmark = () =>
  withCatalogue(CATALOGUES.account, (settings) => inBrowser('app', measureEditor, settings));

export default benchmark;
