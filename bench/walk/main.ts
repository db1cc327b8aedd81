// A seeded random walk over all areas, signed in: `npm run walk -- [seed] [steps]`.
// It looks for uncaught errors, blank pages, stuck overlays, and decks or binders that change by
// themselves or don't reach the back end. It edits and reads in turns: while it reads, it leaves
// alone whatever is there to edit, so that each change is a fault.
import { SeededRandom } from '../../backend/random/seeded-random';
import { rememberSignIn } from '../../e2e/support/deck-owner';
import { routePatterns, sampleFor, urlOf } from '../../e2e/support/route-urls';
import { inBrowser } from '../browser';
import { FaultLog } from './fault-log';
import { changesBetween, differencesFromServer, hasUnsent, readDevice } from './records';
import { Walker } from './walker';

const [seed = '1', length = '2000'] = process.argv.slice(2);

const STEPS_OF_EDITING = 20;
const STEPS_OF_READING = 20;
/** After so many steps without an edit, it comes back to the record. */
const STEPS_WITHOUT_EDIT = 5;
/** While reading, it goes to another page this often, and every other time to one of its records. */
const STEPS_ON_PAGE = 5;
/** A record that has just been opened takes no keys before it shows. */
const LOAD_MS = 1000;
/** The last edits may reach the store this long after their step, since some ask the back end. */
const EDIT_DELAY_MS = 2500;
const SYNC_TIMEOUT_MS = 90_000;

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
  let isOffline = false;
  await context.route(
    ({ origin, pathname }) => origin !== baseURL || (isOffline && pathname.startsWith('/api/')),
    (route) => route.abort(),
  );
  const account = await server.signUp();
  await rememberSignIn(context, account);
  const samples = [await sampleFor(server, account), await sampleFor(server, account)];
  const patterns = await routePatterns(browser);
  const urls = samples.flatMap((sample) => patterns.map((pattern) => urlOf(pattern, sample)));
  const ids = samples.flatMap(({ deck, binder }) => [deck, binder]);
  const recordUrls = urls.filter((url) => ids.some((id) => url.includes(id)));

  const random = new SeededRandom(seed);
  const log = new FaultLog(seed);
  const openTab = async () => {
    const page = await context.newPage();
    log.watch(page);
    return new Walker(page, random, urls, () => log.reportScreen(page, 'no page shows'));
  };
  const tab = await openTab();
  const { page } = tab;
  await tab.open('/decks');
  let records = await readDevice(page);
  while (Object.keys(records).length < ids.length) {
    await page.waitForTimeout(500);
    records = await readDevice(page);
  }

  /** Waits until the page rests, and gives how the records have changed since the last call. */
  const changesWithin = async (millis: number) => {
    await page.waitForTimeout(millis);
    await tab.settle();
    // A step may have started a page load, under which the reading fails.
    const now = await readDevice(page).catch(() => records);
    const changes = changesBetween(records, now);
    records = now;
    return changes;
  };
  const setOffline = async (offline: boolean) => {
    if (isOffline === offline) return;
    isOffline = offline;
    const event = offline ? 'offline' : 'online';
    await page.evaluate((event) => dispatchEvent(new Event(event)), event);
    log.add(`go ${event}`);
  };
  const closeOverlays = async () => {
    if (await tab.closeOverlays()) return;
    await log.reportScreen(page, 'an overlay is stuck');
    log.add(await tab.open('/decks'));
  };

  let edits = 0;
  const edit = async () => {
    const { deck, binder } = random.pick(samples);
    const [id, path] = random.pick([
      [deck, `/decks/sample/${deck}`],
      [binder, `/collection/${binder}`],
    ] as const);
    const second = random.chance(0.2) ? await openTab() : undefined;
    const tabs = second ? [tab, second] : [tab];
    let stepsSinceEdit = 0;
    for (let step = 0; step < STEPS_OF_EDITING; step++) {
      const one = random.pick(tabs);
      const isThere = stepsSinceEdit < STEPS_WITHOUT_EDIT && one.page.url().includes(id);
      const what = await (isThere ? one.edit() : one.open(`${path}?edit=true`));
      const hasEdited = (await changesWithin(isThere ? 0 : LOAD_MS)).length > 0;
      if (hasEdited) edits++;
      stepsSinceEdit = isThere && !hasEdited ? stepsSinceEdit + 1 : 0;
      const where = one === second ? 'in a second tab, ' : '';
      log.add(`${where}${what}${hasEdited ? ', which edits' : ''}`);
    }
    if (random.chance(0.6)) log.add(await tab.save());
    // What the second tab holds back must be on the disk before it closes.
    if (second) await readDevice(second.page).catch(() => undefined);
    await second?.page.close();
    await closeOverlays();
    await changesWithin(EDIT_DELAY_MS);
  };
  const read = async () => {
    for (let step = 0; step < STEPS_OF_READING; step++) {
      const opens = step % STEPS_ON_PAGE === 0;
      const offered = step % (2 * STEPS_ON_PAGE) ? urls : recordUrls;
      log.add(await (opens ? tab.open(random.pick(offered)) : tab.read()));
      for (const change of await changesWithin(0)) log.report(`changed while reading: ${change}`);
    }
    await closeOverlays();
  };

  while (log.length < Number(length)) {
    await setOffline(random.chance(0.2));
    await edit();
    await read();
    console.log(`${log.length} steps, ${edits} edits …`);
  }

  await setOffline(false);
  log.add(await tab.open('/decks'));
  const deadline = Date.now() + SYNC_TIMEOUT_MS;
  while (hasUnsent(records) && Date.now() < deadline) await changesWithin(1000);
  for (const difference of await differencesFromServer(server, account, records))
    log.report(difference);
  console.log(`Seed ${seed}: ${log.length} steps, ${edits} edits, ${log.count} faults.`);
  return log.count;
});
process.exit(faults ? 1 : 0);
