/*
 * Measures the deck pages with many decks, a long history and a large collection. Decks are put on
 * the server first, then the owner is remembered in the browser context, and only then is a page
 * opened and left to settle before the clock starts. The overview is opened with 20 decks first,
 * and that time becomes the reference for the run with 500. The needs row runs outside the
 * browser, on made-up entries.
 */
import type { Page } from '@playwright/test';
import { calculateMissingWanted } from '#collection/core/pure';
import type { Deck, DeckCard } from '#decks/core/pure';
import { findCards } from '../e2e/support/catalogue';
import { deckOwner } from '../e2e/support/deck-owner';
import type { Server } from '../e2e/support/server';
import { inBrowser } from './browser';
import { countDom } from './count-leftovers';
import { type Benchmark, measure, type Row, under, within } from './harness';

/** Does something in the page, and times it until the frame after `selector` matches. */
function timeClick(page: Page, target: string, selector: string): Promise<number> {
  // The callback runs inside the page, so it can't close over `selector` and gets it as an
  // argument. Timing there keeps Playwright's round trips out of the result.
  return page.locator(target).evaluate(async (element: HTMLElement, selector) => {
    const frame = () => new Promise(requestAnimationFrame);
    const start = performance.now();
    element.click();
    while (!document.querySelector(selector)) await frame();
    // A frame callback runs before its frame is painted. This second one starts after the frame in
    // which the match was found, so that drawing is part of the time.
    await frame();
    return performance.now() - start;
  }, selector);
}

async function entriesOf(server: Server): Promise<DeckCard[]> {
  const cards = await findCards(server, 'cmc=>=0');
  return cards.map(({ id, oracle_id }) => ({ id, oracle_id, refId: id, quantity: 1 }));
}

/** Scrolls to the end and back, and gives the longest task on the way. */
function scrollThrough(page: Page): Promise<number> {
  return page
    .locator('app-decks-overview .master > ion-content')
    .evaluate(async (content: HTMLIonContentElement) => {
      let longest = 0;
      new PerformanceObserver((list) => {
        for (const { duration } of list.getEntries()) longest = Math.max(longest, duration);
      }).observe({ type: 'longtask' });
      const scroller = await content.getScrollElement();
      for (const step of [170, -170]) {
        // Starting from -1 lets the first step run even at the top. Each direction ends when a
        // step no longer moves `scrollTop`, so the end needs no known height, and rows added on
        // the way are scrolled through too.
        for (let before = -1; before !== scroller.scrollTop;) {
          before = scroller.scrollTop;
          scroller.scrollTop += step;
          await new Promise(requestAnimationFrame);
        }
      }
      return longest;
    });
}

async function openOverview(page: Page, server: Server, count: number): Promise<number> {
  const [owner, entries] = [await deckOwner(server), await entriesOf(server)];
  for (let n = 0; n < count; n++) {
    // A window of 100 entries that moves on by one per deck: deck 3 holds entries 3 to 102, and
    // deck 103 holds the same ones. Full decks therefore need 199 entries from the catalogue.
    const main = entries.slice(n % 100, (n % 100) + 100);
    const { id, oracle_id } = main[0]!;
    await owner.putDeck({
      name: `Deck ${n}`,
      tags: [`tag ${n % 7}`],
      main,
      featuredCard: { id, oracle_id },
    });
  }
  await owner.rememberIn(page.context());
  await page.goto('/cards');
  // Time for the sync, and for the overview's code to be fetched ahead.
  await page.waitForTimeout(12_000);
  return timeClick(page, 'text="My Decks" >> visible=true >> nth=0', 'app-deck-row');
}

/** The script time of one letter typed into a deck's notes, beside the given main page. */
async function timeEdit(page: Page, main: string, id: string | undefined): Promise<number> {
  await page.goto(`/${main}(detail:decks/edit-notes/${id})`);
  await page.getByRole('textbox', { name: 'Notes' }).focus();
  await page.waitForTimeout(8000);
  const devtools = await page.context().newCDPSession(page);
  // Thread ticks count the processor time of the thread, so waiting and other processes don't add
  // to the script time. The metric comes in seconds, hence the factor of 1000 below.
  await devtools.send('Performance.enable', { timeDomain: 'threadTicks' });
  const scriptTime = async () => {
    const { metrics } = await devtools.send('Performance.getMetrics');
    return 1000 * (metrics.find(({ name }) => name === 'ScriptDuration')?.value ?? NaN);
  };
  const times: number[] = [];
  for (const letter of 'seven..') {
    const start = await scriptTime();
    await page.keyboard.press(letter);
    // Past the overview's throttle, so that every edit reaches it.
    await page.waitForTimeout(2300);
    times.push((await scriptTime()) - start);
  }
  // Seven letters give seven times, and index 3 is their median, so a single slow edit doesn't
  // decide the row.
  return times.sort((a, b) => a - b)[times.length >> 1] ?? NaN;
}

async function measureOverview(page: Page, server: Server, few: number): Promise<Row[]> {
  const ours = await openOverview(page, server, 500);
  const work = 'deck overview: first rows of 500 decks';
  const longest = await scrollThrough(page);
  // Counted after a first pass, so that what is built once and kept isn't taken for a leftover.
  // Only what the second pass adds counts.
  const before = await countDom(page);
  await scrollThrough(page);
  const left = (await countDom(page)).nodes - before.nodes;
  const id = /[\da-f-]{36}/.exec(
    (await page.locator('app-deck-row a').first().getAttribute('href'))!,
  )?.[0];
  // Both runs edit the same deck, once beside the overview and once beside the sets page. Editing
  // costs 9 ms and 6 ms, say: the overview's share is then 3 ms.
  const edit = (await timeEdit(page, 'decks', id)) - (await timeEdit(page, 'cards/sets', id));
  return [
    under(5, { work: 'deck overview: its share of an edit of one of 500 decks', ours: edit }),
    under(200, { work, ours }),
    within(1.5, { work, ours, reference: few, against: '20 decks' }),
    under(50, {
      work: 'deck overview: longest task while scrolling (0: none over 50)',
      ours: longest,
    }),
    under(0, { work: 'deck overview: left by scrolling', ours: left, unit: 'nodes' }),
  ];
}

async function measureHistory(page: Page, server: Server): Promise<Row> {
  const [owner, entries] = [await deckOwner(server), await entriesOf(server)];
  let deck: Partial<Deck> = { name: 'Long-lived' };
  // Each save spreads the deck that the previous one returned, so all 501 go to one deck. Its main
  // list changes every time, by one card at either end or, at each hundredth save, back to the
  // first window.
  for (let n = 0; n < 501; n++) {
    deck = await owner.putDeck({ ...deck, main: entries.slice(n % 100, (n % 100) + 100) });
  }
  await owner.rememberIn(page.context());
  await page.goto(`/decks(detail:decks/edit-details/${deck.id}/history)`);
  await page.waitForTimeout(8000);
  const ours = await timeClick(page, 'app-history-segment .entry >> nth=499', '.opened .card');
  return under(100, { work: 'deck history: entry 500 is opened', ours });
}

async function measureNeeds(): Promise<Row> {
  const entry = (n: number) => ({
    id: `id-${n}`,
    oracle_id: `card-${n}`,
    refId: `${n}`,
    quantity: 2,
  });
  const deck = Array.from({ length: 100 }, (_, n) => entry(n + 50));
  const against = (length: number) => {
    // Odd numbers stay positive and even ones turn negative, so either binder holds the same 50
    // cards of the deck: the odd ones from 51 to 149. Only the number of unrelated entries differs
    // between the two runs.
    const held = Array.from({ length }, (_, n) => entry(n % 2 ? n : -n));
    const cards = Object.fromEntries(held.map((one) => [one.oracle_id, { [one.id]: [one] }]));
    const haves = [{ id: 'binder', type: 'haves' as const, cards }];
    return measure(() => calculateMissingWanted({ haves }, deck), { calls: 200 });
  };
  const [reference, ours] = [await against(200), await against(20_000)];
  const work = 'needed cards of a deck against 20,000 entries';
  return within(1.5, { work, ours, reference, against: '200 entries' });
}

const benchmark: Benchmark = async () => {
  const few = await inBrowser('app', (page, _url, server) => openOverview(page, server, 20));
  return [
    await measureNeeds(),
    ...(await inBrowser('app', (page, _url, server) => measureOverview(page, server, few))),
    await inBrowser('app', (page, _url, server) => measureHistory(page, server)),
  ];
};

export default benchmark;
