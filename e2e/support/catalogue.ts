import { type Page } from '@playwright/test';
import type { Card } from '#cards/core/pure';
import { actionMenu, tiles } from './drivers';
import type { Server } from './server';

const BLANK = '<link rel="icon" href="data:,">';

export const isCardSearch = (url: URL) => /\/api\/cards\/?$/.test(url.pathname);

/**
 * What the browser and the application log about a request that a test has cut off. The response
 * itself is logged as an object, of which only the name of its class shows.
 */
export const FAILED_REQUEST =
  /ERR_(FAILED|INTERNET_DISCONNECTED)|FAILED http|failed: |^(Uncaught error: |.* prepared\. )?[\w$]+ http:/;

/** The tiles that are drawn now, of a list that draws only what is near the screen. */
export const tilesOf = (page: Page) => tiles(page.locator('app-card-results')).all;

/** Picks an option of a `qv-choice`. */
export async function choose(page: Page, control: string, option: string): Promise<void> {
  await page.getByRole('button', { name: control }).click();
  await actionMenu(page).choose(option);
}

export function scrollToEnd(page: Page): Promise<void> {
  return page
    .locator('.master > ion-content')
    .evaluate((content: HTMLIonContentElement) => content.scrollToBottom(0));
}

export async function findCards(server: Server, ...q: string[]): Promise<Card[]> {
  const path = 'POST /api/cards/?page=1&limit=500';
  return (await server.request<{ docs: Card[] }>(path, { body: { q } })).body.docs;
}

/** Waits until the page has stopped scrolling. */
export async function scrollingDone(page: Page): Promise<void> {
  await page.locator('.master > ion-content').evaluate(async (content: HTMLIonContentElement) => {
    const scroller = await content.getScrollElement();
    for (let still = 0, last = NaN; still < 10; last = scroller.scrollTop) {
      await new Promise(requestAnimationFrame);
      still = scroller.scrollTop === last ? still + 1 : 0;
    }
  });
}

/** Puts a binder with these copies on the device, for the application to find at its next start. */
export async function storeBinder(
  page: Page,
  copies: [Pick<Card, 'id' | 'oracle_id'>, number][],
  id = 'shelf',
): Promise<void> {
  const cards: Record<string, Record<string, object[]>> = {};
  for (const [{ id, oracle_id }, quantity] of copies) {
    (cards[oracle_id] ??= {})[id] = [{ refId: id, quantity }];
  }
  const binder = { id, name: 'Top shelf', type: 'haves', inventoryEnabled: true, cards };
  await storeState(page, 'collection', [
    [['ids'], [id]],
    [['entities', id], binder],
  ]);
}

/** Puts values of a persistent store on the device, each under its path in the store's state. */
export async function storeState(
  page: Page,
  store: string,
  values: [path: string[], value: unknown][],
): Promise<void> {
  await page.route('/blank', (route) => route.fulfill({ contentType: 'text/html', body: BLANK }));
  await page.goto('/blank');
  const records = values.map(([path, value]) => ({
    key: `state:${JSON.stringify([store, ...path])}`,
    value,
  }));
  await page.evaluate(async (records) => {
    const opening = indexedDB.open('quivane', 1);
    opening.onupgradeneeded = () => opening.result.createObjectStore('values');
    await new Promise((resolve) => (opening.onsuccess = resolve));
    const writing = opening.result.transaction('values', 'readwrite');
    for (const { key, value } of records) writing.objectStore('values').put(value, key);
    await new Promise((resolve) => (writing.oncomplete = resolve));
  }, records);
}
