// A seeded random walk over all areas, signed in: `npm run walk -- [seed] [steps]`.
// It looks for uncaught errors, stuck overlays, and decks or binders that change by themselves.
import { isDeepStrictEqual } from 'node:util';
import { SeededRandom } from '../../backend/random/seeded-random';
import { rememberSignIn } from '../../e2e/support/deck-owner';
import { routePatterns, sampleFor, urlOf } from '../../e2e/support/route-urls';
import { inBrowser } from '../browser';
import { storedContent } from './stored-content';
import { type Step, Walker } from './walker';

const [seed = '1', length = '2000'] = process.argv.slice(2);

/** An edit may reach the store this long after its step, since some are buffered. */
const EDIT_DELAY_MS = 4000;
const STEPS_BETWEEN_OVERLAY_CHECKS = 40;

/** Refusals by the back end and blocked outside hosts, which the application logs and handles. */
const HANDLED = /^Failed to load resource|FAILED http/;

const faults = await inBrowser('app', async (first, baseURL, server) => {
  const browser = first.context().browser()!;
  const context = await browser.newContext({
    baseURL,
    hasTouch: true,
    reducedMotion: 'reduce',
    serviceWorkers: 'block',
    permissions: ['clipboard-read', 'clipboard-write'],
  });
  await context.addInitScript('globalThis.__name = (named) => named');
  await context.route(
    (url) => url.origin !== baseURL,
    (route) => route.abort(),
  );
  const account = await server.signUp();
  await rememberSignIn(context, account);
  const samples = [await sampleFor(server, account), await sampleFor(server, account)];
  const ids = samples.flatMap(({ deck, binder }) => [deck, binder]);
  const patterns = await routePatterns(browser);
  const urls = samples.flatMap((sample) => patterns.map((pattern) => urlOf(pattern, sample)));

  const page = await context.newPage();
  const steps: Step[] = [];
  const found = new Set<string>();
  const report = (fault: string) => {
    if (found.has(fault)) return;
    found.add(fault);
    const way = steps.slice(-6).map(({ what }) => `\n    ${what}`);
    console.log(`FAULT at step ${steps.length}, ${page.url()}\n  ${fault}\n  after${way.join('')}`);
  };
  const reportScreen = async (fault: string) => {
    report(`${fault} on ${new URL(page.url()).pathname}`);
    await page.screenshot({ path: `.cache/walk/${seed}-${steps.length}.png` });
  };
  const walker = new Walker(page, new SeededRandom(seed), urls, () =>
    reportScreen('no page shows'),
  );
  page.on('popup', (popup) => void popup.close());
  page.on('filechooser', () => undefined);
  page.on('pageerror', (error) => report(`threw ${error.stack}`));
  page.on('console', (message) => {
    if (message.type() === 'error' && !HANDLED.test(message.text())) report(message.text());
  });

  await page.goto('/decks');
  let content = {} as Awaited<ReturnType<typeof storedContent>>;
  while (Object.keys(content).length < ids.length) {
    await page.waitForTimeout(1000);
    content = await storedContent(page, ids);
  }

  let [lastEdit, edits] = [0, 0];
  while (steps.length < Number(length)) {
    const step = await walker.step();
    steps.push(step);
    if (steps.length % 200 === 0) console.log(`${steps.length} steps, ${edits} edits …`);
    if (step.edits) lastEdit = Date.now();
    await page.waitForTimeout(60);

    // A step may have started a page load, under which the reading fails.
    const now = await storedContent(page, ids).catch(() => content);
    const changed = ids.filter((id) => !isDeepStrictEqual(now[id], content[id]));
    if (changed.length && Date.now() - lastEdit <= EDIT_DELAY_MS) edits++;
    else
      for (const id of changed)
        report(
          `${id} changed without an editing control, to ${JSON.stringify(now[id])?.slice(0, 200)}`,
        );
    content = now;

    if (steps.length % STEPS_BETWEEN_OVERLAY_CHECKS === 0 && !(await walker.closeOverlays())) {
      await reportScreen('an overlay is stuck');
      steps.push(await walker.jump());
    }
  }
  console.log(`Seed ${seed}: ${steps.length} steps, ${edits} edits, ${found.size} faults.`);
  return found.size;
});
process.exit(faults ? 1 : 0);
