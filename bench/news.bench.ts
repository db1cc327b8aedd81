/*
 * Measures what it costs the News page to add a page of articles to a long list and to scroll
 * through it. Real articles from the server are copied under new ids, and the page's requests for
 * articles are answered from those copies. The cost of adding 20 rows to 1,000 is compared with
 * adding them to 20, in alternating rounds.
 */
import type { Page, Route } from '@playwright/test';
import type { Article } from '#news/core/pure';
import type { PagedResult } from '#util';
import { inBrowser } from './browser';
import { type Benchmark, under, within } from './harness';

const PAGE_SIZE = 20;
/**
 * Has to equal the height of a row in the application, since `waitForRows` waits for exactly
 * `count * ROW_HEIGHT`: 120,000 px for 1,000 rows.
 */
const ROW_HEIGHT = 120;
const ROUNDS = 3;
const ARTICLES = /\/content\/articles\/all/;

const median = (times: number[]) => times.toSorted((a, b) => a - b)[times.length >> 1] ?? NaN;

function copies(samples: Article[], from: number, count: number): Article[] {
  return Array.from({ length: count }, (_, at) => ({
    ...samples[at % samples.length]!,
    id: `article-${from + at}`,
  }));
}

async function waitForRows(page: Page, count: number): Promise<void> {
  await page.waitForFunction(
    (height) =>
      document.querySelector('app-content-overview qv-virtual-list')?.clientHeight === height,
    count * ROW_HEIGHT,
  );
  // A timer set in an animation frame callback normally fires after that frame has been rendered,
  // so the drawing of the rows is included.
  await page.evaluate(() => new Promise((done) => requestAnimationFrame(() => setTimeout(done))));
}

/** Opens News with a first page of this many articles. The request for the second one is held. */
async function openNews(page: Page, samples: Article[], count: number) {
  const next = Promise.withResolvers<Route>();
  // Each call adds a handler with its own `next` and `count`; the one from the call before has to
  // go first.
  await page.unroute(ARTICLES);
  await page.route(ARTICLES, async (route) => {
    // `page=0` has to end the address. Other requests get no reply here; the first of them settles
    // `next`, which hands it to the caller.
    if (!route.request().url().endsWith('page=0')) return next.resolve(route);
    await route.fulfill({ json: { docs: copies(samples, 0, count), hasNextPage: true } });
  });
  await page.goto('/news');
  await waitForRows(page, count);
  // Until then the application loads other pages ahead, and stores the list.
  await page.waitForTimeout(9000);
  // Wrapped in an object because an async function waits for a promise it returns. The second
  // request comes only after the caller has scrolled, so a bare promise would never let this
  // function end.
  return { nextRequest: next.promise };
}

/** The main thread's work from the reply to the drawn rows, in ms. */
async function addPage(page: Page, samples: Article[], count: number): Promise<number> {
  const { nextRequest } = await openNews(page, samples, count);
  const devTools = await page.context().newCDPSession(page);
  // Thread ticks count the processor time of the thread, not the time it spends waiting.
  await devTools.send('Performance.enable', { timeDomain: 'threadTicks' });
  const busy = async () => {
    const { metrics } = await devTools.send('Performance.getMetrics');
    // The metric is a running total in seconds, so the caller takes the difference of two
    // readings.
    return 1000 * (metrics.find(({ name }) => name === 'TaskDuration')?.value ?? NaN);
  };
  await page
    .locator('app-content-overview .master > ion-content')
    .evaluate((content: HTMLIonContentElement) => content.scrollToBottom(0));
  const route = await nextRequest;
  // Gives the work caused by scrolling time to end before the first reading.
  await page.waitForTimeout(500);
  const before = await busy();
  await route.fulfill({ json: { docs: copies(samples, count, PAGE_SIZE), hasNextPage: false } });
  await waitForRows(page, count + PAGE_SIZE);
  return (await busy()) - before;
}

/** The longest task while the list is scrolled to its end at five rows a frame; 0 below 50 ms. */
function longestScrollTask(page: Page): Promise<number> {
  return page
    .locator('app-content-overview .master > ion-content')
    .evaluate(async (content: HTMLIonContentElement, step) => {
      let longest = 0;
      new PerformanceObserver((tasks) => {
        longest = Math.max(longest, ...tasks.getEntries().map(({ duration }) => duration));
      }).observe({ type: 'longtask' });
      const scroller = await content.getScrollElement();
      // The height is read anew at each step. With 1,000 rows, steps of 600 px make about 200
      // frames.
      for (let top = 0; top < scroller.scrollHeight; top += step) {
        scroller.scrollTop = top;
        await new Promise(requestAnimationFrame);
      }
      return longest;
    }, 5 * ROW_HEIGHT);
}

export default (() =>
  inBrowser('app', async (page, _url, server) => {
    // The offline worker would take the requests out of the reach of `page.route`.
    await page.addInitScript(() => Reflect.deleteProperty(Navigator.prototype, 'serviceWorker'));
    const { docs } = (
      await server.request<PagedResult<Article>>('GET /api/v1/content/articles/all')
    ).body;
    const [short, long]: [number[], number[]] = [[], []];
    for (let round = 0; round < ROUNDS; round++) {
      short.push(await addPage(page, docs, PAGE_SIZE));
      long.push(await addPage(page, docs, 1000));
    }
    // The second page stays unanswered this time, so no new rows arrive during the scroll.
    await openNews(page, docs, 1000);
    return [
      within(2, {
        work: 'news: a page added to 1,000 rows',
        ours: median(long),
        reference: median(short),
        against: '20 rows',
      }),
      under(50, {
        work: 'news: longest task, scrolling 1,000 rows',
        ours: await longestScrollTask(page),
      }),
    ];
  })) satisfies Benchmark;
