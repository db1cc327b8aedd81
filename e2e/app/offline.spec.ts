import type { Page } from '@playwright/test';
import { createHash } from 'node:crypto';
import { cp, mkdtemp, readFile, rename, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { test as base, expect, type Server, startServer } from '../support';
import { readSourcesByFile } from '../support/build-stats';
import { missingOfflineFiles } from '../support/offline';

/** A copy of the release on a server of its own, which a test may change or stop. */
interface Site {
  dir: string;
  server: Server;
}

const test = base.extend<{ site: Site }>({
  site: async ({ appDir, page }, use) => {
    const dir = await mkdtemp(path.join(tmpdir(), 'quivane-site-'));
    await cp(appDir, dir, { recursive: true });
    const server = await startServer(dir);
    await use({ dir, server });
    // A page that outlived its server would log the chunk that it was loading as failed.
    await page.close();
    await server.stop();
    await rm(dir, { recursive: true });
  },
});

test.use({ serviceWorkers: 'allow' });

// Every request that a reload or the stopped server cuts off is logged, in no fixed words. What
// must not happen is that a script or a template fails.
test.beforeEach(({ expectedErrors }) => {
  expectedErrors.push(/^(?!.*(dynamically imported|ReferenceError|is not a function|NG0\d+))/s);
});

/** The scripts of a build. Those of Firebase are switched off: the tests don't set it up. */
function scriptsOf(appDir: string): { needed: string[]; switchedOff: string[] } {
  const scripts = { needed: [] as string[], switchedOff: [] as string[] };
  for (const [name, sources] of readSourcesByFile(appDir)) {
    const isFirebase = sources.some((source) => /^node_modules\/@?firebase\//.test(source));
    if (name.endsWith('.js')) scripts[isFirebase ? 'switchedOff' : 'needed'].push(name);
  }
  return scripts;
}

/** Visits the site, and waits until the worker has every file that the application starts with. */
async function install(page: Page, url: string): Promise<void> {
  await page.goto(url);
  // Looking more often slows the worker down, and a busy machine takes more than a minute.
  const patience = { timeout: 120_000, intervals: [2000] };
  await expect.poll(() => missingOfflineFiles(page), patience).toEqual([]);
}

interface FileList {
  assetGroups: [{ urls: string[] }];
  hashTable: Record<string, string>;
}

/** Changes the list of the files that the worker keeps a copy of. */
async function changeList(dir: string, change: (list: FileList) => void): Promise<void> {
  const file = path.join(dir, 'ngsw.json');
  const list = JSON.parse(await readFile(file, 'utf8')) as FileList;
  change(list);
  // The worker also looks by itself, and must not find half a list.
  await writeFile(`${file}.next`, JSON.stringify(list));
  await rename(`${file}.next`, file);
}

/** Visits a site of whose many scripts the worker keeps none, so that its copy is soon complete. */
async function installQuickly(page: Page, { dir, server }: Site): Promise<void> {
  await changeList(dir, ({ assetGroups: [group] }) => {
    group.urls = group.urls.filter((url) => !url.startsWith('/chunk-'));
  });
  await install(page, server.url);
}

/** Changes the page, and tells the worker's list of files so, as a new build would. */
async function publishNewBuild(dir: string): Promise<void> {
  const file = path.join(dir, 'index.html');
  const page = (await readFile(file, 'utf8')).replace('<html', '<html data-build="next"');
  await writeFile(file, page);
  await changeList(dir, ({ hashTable }) => {
    hashTable['/index.html'] = createHash('sha1').update(page).digest('hex');
  });
}

/** Has Angular's worker look for a new build, and waits until it is done. */
async function lookForUpdate(page: Page): Promise<void> {
  await page.evaluate(
    () =>
      new Promise<void>((resolve) => {
        const { serviceWorker } = navigator;
        const nonce = Math.random();
        serviceWorker.addEventListener('message', ({ data }) => {
          if (data.type === 'OPERATION_COMPLETED' && data.nonce === nonce) resolve();
        });
        serviceWorker.controller?.postMessage({ action: 'CHECK_FOR_UPDATES', nonce });
      }),
  );
}

test('installs, and starts without its server', async ({ page, site, appDir }) => {
  await install(page, site.server.url);
  const browser = await page.context().newCDPSession(page);
  const { installabilityErrors } = await browser.send('Page.getInstallabilityErrors');
  // Every test runs in a private window.
  expect(installabilityErrors.filter(({ errorId }) => errorId !== 'in-incognito')).toEqual([]);

  // The worker has no hand in the back end's replies, and pages under /api are not ours.
  const reply = await page.goto(`${site.server.url}/api/forms/submit`);
  expect([reply?.fromServiceWorker(), reply?.status()]).toEqual([false, 400]);

  await site.server.stop();
  await browser.send('Network.clearBrowserCache');
  await page.goto(`${site.server.url}/?pwa=true`);
  await expect(page.getByRole('heading', { name: 'Latest Spoilers' })).toBeVisible();

  const { needed, switchedOff } = scriptsOf(appDir);
  const files = [...needed, ...switchedOff, 'api/cards'];
  const unreachable = await page.evaluate(async (names) => {
    const statuses = names.map((name) =>
      fetch(`/${name}`).then(
        ({ status }) => status,
        () => 0,
      ),
    );
    return (await Promise.all(statuses)).flatMap((status, index) =>
      status === 200 ? [] : `${names[index]}: ${status}`,
    );
  }, files);
  expect(files.length).toBeGreaterThan(10);
  expect(switchedOff).not.toEqual([]);
  expect(unreachable).toEqual([...switchedOff, 'api/cards'].map((name) => `${name}: 0`));
});

test('reloads and opens a card while the worker is still fetching its copy', async ({
  page,
  context,
  site,
  appDir,
}) => {
  // The cards page doesn't show this image, but the copy is not whole without it.
  await context.route('**/logo-white-256.png', () => undefined);
  await page.goto(`${site.server.url}/cards`);
  await page.waitForFunction(() => navigator.serviceWorker.controller);
  await page.reload();
  const { needed } = scriptsOf(appDir);
  await page.evaluate(
    (names) => Promise.all(names.map((name) => fetch(`/${name}`).then((reply) => reply.text()))),
    [...needed, 'assets/img/avatar.svg'],
  );
  await page.locator('a.tile').first().click();
  await expect(page.getByRole('tab', { name: /Versions/i })).toBeVisible();
  expect(await page.evaluate(() => caches.match('/assets/img/logo-white-256.png'))).toBeUndefined();
});

test('starts a new build at once while the copy of the old one is incomplete', async ({
  page,
  context,
  site,
}) => {
  await context.route('**/logo-white-256.png', () => undefined);
  // At an address that is not the local machine, Angular's worker answers before it has its copy.
  const url = new URL(site.server.url);
  url.hostname = 'quivane.localhost';
  await page.goto(url.href);
  await page.waitForFunction(() => navigator.serviceWorker.controller);
  await page.reload();
  const hasPage = () => page.evaluate(async () => !!(await caches.match('/index.html')));
  await expect.poll(hasPage).toBe(true);
  await publishNewBuild(site.dir);
  await page.reload();
  await expect(page.locator('html')).toHaveAttribute('data-build', 'next');
});

test('asks for a reload when a script is gone from the copy and the server', async ({
  page,
  site,
}) => {
  await installQuickly(page, site);
  await page.evaluate(() => fetch('/chunk-Gone0000.js'));
  await expect(page.getByRole('alertdialog', { name: /Reload required/ })).toContainText(
    'An update failed',
  );
});

test('offers a new build to the tab of the first visit', async ({ page, site }) => {
  await Promise.all([page.waitForRequest(/content\/announcements/), installQuickly(page, site)]);
  await publishNewBuild(site.dir);
  await page.evaluate(() => document.dispatchEvent(new Event('resume')));
  await expect(page.getByRole('alertdialog', { name: /Reload required/ }).first()).toContainText(
    'A new version',
  );
});

test('opens the stored application whatever stands in for the server, then takes an update', async ({
  page,
  context,
  site,
}) => {
  await installQuickly(page, site);
  const failures: [status: number, body: string, urls?: RegExp][] = [
    [502, 'Bad Gateway'],
    [404, 'Not Found'],
    [200, '<html>Please sign in to this network</html>'],
    // The line breaks in the middle of an update.
    [502, '', /^(?!.*(chunk-|ngsw.json))/],
  ];
  for (const [status, body, urls = /^(?!.*chunk-)/] of failures) {
    if (!body) await publishNewBuild(site.dir);
    await context.route(urls, (route) => route.fulfill({ status, body }));
    await lookForUpdate(page);
    await page.goto(`${site.server.url}/decks`);
    await expect(page).toHaveTitle(/Quivane/);
    await context.unroute(urls);
  }
  await lookForUpdate(page);
  await page.reload();
  await expect(page.locator('html')).toHaveAttribute('data-build', 'next');
});

test('offers a build that the worker has fetched right at the start', async ({ page, site }) => {
  await installQuickly(page, site);
  // A clock that stands holds back the start-up work, which is due after three seconds.
  await page.clock.install();
  await page.clock.pauseAt(Date.now() + 600_000);
  await page.reload();

  await publishNewBuild(site.dir);
  await lookForUpdate(page);
  await page.clock.resume();
  await expect(page.getByRole('alertdialog', { name: /Reload required/ })).toBeVisible();
});

test('offers a new build as an update', async ({ page, site }) => {
  await installQuickly(page, site);
  await page.reload();

  await publishNewBuild(site.dir);
  const question = page.getByRole('alertdialog', { name: /Reload required/ }).first();
  // The application listens for this event only once its start-up work is done.
  await expect(async () => {
    await page.evaluate(() => document.dispatchEvent(new Event('resume')));
    await expect(question).toBeVisible({ timeout: 10_000 });
  }).toPass();
  await expect(question).toContainText('A new version of Quivane is available.');
  await question.getByRole('button', { name: 'Cancel' }).click();
  await expect(page.locator('html')).not.toHaveAttribute('data-build');

  const entry = page.locator('#app_menu').getByText('Update now');
  await expect(entry).toBeVisible();
  // Had the worker looked at the same moment as we, the question might be in the way once more.
  await entry.dispatchEvent('click');
  await expect(page.locator('html')).toHaveAttribute('data-build', 'next');
});
