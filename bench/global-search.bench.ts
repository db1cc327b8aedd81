/*
 * Measures the global search and the card picker on large data without a large server. The search
 * gets its lists from the device's storage and its 30,000 names from an intercepted request, and
 * both must be in place before the application is opened. One typed letter then gives the drawing
 * time, the longest task and the size of what is stored. The picker is fed endless pages made from
 * one real reply, and its late pages are compared with its early ones.
 */
import type { Page } from '@playwright/test';
import { inBrowser } from './browser';
import { type Benchmark, type Row, under, within } from './harness';

/** The field's pause, the wait of a one-letter term, and the settling of the result. */
const FIXED_WAITS = 50 + 700 + 25;
/**
 * One word for each digit, so that a card's number spells its name: 407 becomes "Ember Ancient
 * Harbor".
 */
const WORDS = 'Ancient Blade Cinder Dragon Ember Fang Grove Harbor Iron Knight'.split(' ');

const range = (length: number) => Array.from({ length }, (_, index) => index);
const median = (values: number[]) => values.toSorted((a, b) => a - b)[values.length >> 1] ?? NaN;

/** Writes 500 decks and a binder of 20,000 entries to the device's storage. */
function storeLists(page: Page): Promise<void> {
  return page.evaluate(async () => {
    const ref = (card: number) => ({ id: `p${card}`, oracle_id: `o${card}`, quantity: 1 });
    const opening = indexedDB.open('quivane', 1);
    // Runs only if the database doesn't exist yet. The application hasn't been opened at this
    // point, so the store has to be created here.
    opening.onupgradeneeded = () => opening.result.createObjectStore('values');
    await new Promise((resolve) => (opening.onsuccess = resolve));
    // One transaction takes all the writes. Nothing may be awaited between the puts, since
    // IndexedDB commits a transaction once it has no requests left.
    const writing = opening.result.transaction('values', 'readwrite');
    const put = (value: unknown, ...path: string[]) =>
      writing.objectStore('values').put(value, `state:${JSON.stringify(path)}`);
    for (let deck = 0; deck < 500; deck++) {
      // Deck 2 holds cards 120 to 179, and deck 499 ends at 29,999. The decks thus use each of the
      // 30,000 names once, and no two share a card.
      const main = Array.from({ length: 60 }, (_, card) => ref(deck * 60 + card));
      const id = `deck-${deck}`;
      put(
        { id, name: `List ${deck}`, main, sb: [], command: [], maybe: [] },
        'decks',
        'entities',
        id,
      );
      put({ id, syncState: 'SYNCED' }, 'UI/decks', 'entities', id);
    }
    const cards: Record<string, object> = {};
    for (let card = 0; card < 20_000; card++) {
      cards[`o${card}`] = { [`p${card}`]: [{ refId: `r${card}`, quantity: 1 }] };
    }
    put({ id: 'box', name: 'Box', type: 'custom', cards }, 'collection', 'entities', 'box');
    put({ id: 'box', syncState: 'SYNCED' }, 'UI/collection', 'entities', 'box');
    // The page is left right after this, so the function waits until the writes are committed and
    // not merely requested.
    await new Promise((resolve) => (writing.oncomplete = resolve));
  });
}

function typeOneLetter(page: Page) {
  return page.evaluate(async () => {
    const frame = () => new Promise(requestAnimationFrame);
    let longest = 0;
    new PerformanceObserver((tasks) => {
      longest = Math.max(longest, ...tasks.getEntries().map(({ duration }) => duration));
    }).observe({ type: 'longtask' });
    const field = document.querySelector('app-global-search input') as HTMLInputElement;
    // Setting the value fires no event, so the field hears of the letter only through the
    // `InputEvent` below.
    field.value = 'e';
    const start = performance.now();
    field.dispatchEvent(new InputEvent('input'));
    while (!document.querySelector('app-cards-segment app-card-row')) await frame();
    await frame();
    const drawn = performance.now() - start;
    const lists = document.querySelectorAll('app-item-rows ion-item').length;

    await new Promise((resolve) => setTimeout(resolve, 3500));
    const opening = indexedDB.open('quivane');
    await new Promise((resolve) => (opening.onsuccess = resolve));
    const prefix = 'state:["tools-global-search"';
    // The upper bound covers the keys that begin with the prefix. As the prefix leaves the path's
    // bracket open, entries stored deeper below `tools-global-search` are counted too.
    const keys = IDBKeyRange.bound(prefix, `${prefix}\uffff`);
    const reading = opening.result.transaction('values').objectStore('values').getAll(keys);
    await new Promise((resolve) => (reading.onsuccess = resolve));
    return { drawn, lists, longest, stored: JSON.stringify(reading.result).length / 1000 };
  });
}

async function search(page: Page): Promise<Row[]> {
  const docs = range(30_000).map((card) => ({
    oracle_id: `o${card}`,
    name: [...String(card)].map((digit) => WORDS[Number(digit)]).join(' '),
  }));
  await page
    .context()
    .route('**/quick_search_values', (route) => route.fulfill({ json: { docs } }));
  // Storage belongs to an origin, so the lists are written from an empty page of the same one,
  // before any code of the application can read or change them.
  await page.route('/blank', (route) => route.fulfill({ contentType: 'text/html', body: '' }));
  await page.goto('/blank');
  await storeLists(page);
  await page.goto('/cards(tools:tools/search)');
  await page.locator('app-recent-segment').waitFor();
  // Until the names are in the worker, and the start-up is over.
  await page.waitForTimeout(8000);
  const { drawn, lists, longest, stored } = await typeOneLetter(page);
  // A fast result with rows missing would mean nothing, so a wrong count ends the benchmark.
  if (lists !== 6) throw new Error(`Five decks and the binder should be listed, not ${lists}.`);
  return [
    under(150, {
      work: 'global search: "e" among 30,000 names is drawn',
      ours: drawn - FIXED_WAITS,
    }),
    under(50, { work: 'global search: longest task, if any is over 50 ms', ours: longest }),
    under(100, { work: 'global search: stored state', ours: stored, unit: 'kB' }),
  ];
}

/** Scrolls on, and gives the time from the end of the reply until the list has grown. */
function takeInPage(page: Page): Promise<number> {
  return page.evaluate(async () => {
    const list = document.querySelector('qv-modal-card-picker qv-virtual-list') as HTMLElement;
    const grown = new Promise<number>((resolve) =>
      new MutationObserver(() => resolve(performance.now())).observe(list, { attributes: true }),
    );
    // Old entries are dropped, so that an earlier page's reply can't be taken for the one this
    // scroll asks for.
    performance.clearResourceTimings();
    await list.closest('ion-content')?.scrollToBottom(0);
    const end = await grown;
    const requests = performance.getEntriesByType('resource') as PerformanceResourceTiming[];
    // `responseEnd` and `performance.now()` share one clock, so the request's own duration drops
    // out. If no request is found the result is NaN, which meets no goal.
    return end - (requests.findLast(({ name }) => name.includes('limit=100'))?.responseEnd ?? NaN);
  });
}

async function picker(page: Page): Promise<Row> {
  await page.goto('/cards(tools:tools/search)?segment=trade&term=lightning bolt');
  await page.getByRole('button', { name: 'Give Lightning Bolt' }).click();
  await page.locator('qv-trade-entry').waitFor();
  // One real page serves as the pattern for all others. The page number is added to each id, since
  // the same 100 cards would otherwise come back as duplicates.
  const sample = await page.request.post('/api/cards?limit=100', { data: { q: [] } });
  const { docs } = (await sample.json()) as { docs: { id: string }[] };
  await page.context().route(/api\/cards\/\?page=\d+&limit=100/, (route) => {
    const number = Number(new URL(route.request().url()).searchParams.get('page'));
    const cards = docs.map((card) => ({ ...card, id: `${card.id}-${number}` }));
    return route.fulfill({ json: { docs: cards, hasNextPage: true, nextPage: number + 1 } });
  });
  await page.locator('qv-trade-entry').click();
  await page.locator('qv-virtual-list qv-card-list-item').first().waitFor();
  // Its focus would scroll the list up again.
  await page.locator('qv-modal-card-picker input:focus').waitFor();
  const times: number[] = [];
  // Pages must be taken one after another, as each scroll asks for the next. That gives 31 times,
  // of which the first five and the last five are compared by their medians.
  for (let number = 2; number <= 32; number++) times.push(await takeInPage(page));
  return within(1.5, {
    work: 'card picker: pages 28 to 32 are taken in',
    ours: median(times.slice(-5)),
    reference: median(times.slice(0, 5)),
    against: 'pages 2 to 6',
  });
}

const benchmark: Benchmark = async () => [
  ...(await inBrowser('app', search)),
  await inBrowser('app', picker),
];

export default benchmark;
