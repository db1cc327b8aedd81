import type { Page } from '@playwright/test';

/** What the user put in, as opposed to versions, dates, prices and verdicts. */
const CONTENT = 'name description format type tags private main sb command maybe cards'.split(' ');

/** The content of these decks and binders on the device, by id. A deleted one is left out. */
export async function storedContent(page: Page, ids: string[]): Promise<Record<string, object>> {
  const records = await page.evaluate(async (ids) => {
    // Makes the application write what it would otherwise hold back for two seconds.
    dispatchEvent(new Event('pagehide'));
    await new Promise((resolve) => setTimeout(resolve, 30));
    const result = <T>(request: IDBRequest<T>) =>
      new Promise<T>((resolve) => (request.onsuccess = () => resolve(request.result)));
    const database = await result(indexedDB.open('quivane'));
    const values = database.transaction('values').objectStore('values');
    const found = ids.flatMap((id) =>
      ['decks', 'collection'].map((store) =>
        result<unknown>(values.get(`state:${JSON.stringify([store, 'entities', id])}`)),
      ),
    );
    database.close();
    return (await Promise.all(found)) as (Record<string, unknown> | undefined)[];
  }, ids);
  const contentOf = (record: Record<string, unknown>) =>
    Object.fromEntries(CONTENT.map((field) => [field, record[field] ?? null]));
  return Object.fromEntries(
    records.flatMap((record) =>
      record && !record['deleted'] ? [[record['id'], contentOf(record)]] : [],
    ),
  );
}
