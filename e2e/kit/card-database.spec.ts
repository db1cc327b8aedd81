/*
 * Loads the same page twice against a faked card endpoint and checks that the second load shows
 * the cards without asking for them again.
 */
import { expect, test } from '../support';

const DETAILS = {
  all_parts: [],
  finishes: [],
  keywords: [],
  rulings: [],
  prices: {},
  purchase_uris: {},
};
const docs = ['a', 'b'].map((id) => ({
  ...DETAILS,
  id,
  oracle_id: `oracle-${id}`,
  name: id.toUpperCase(),
  set_code: 'tst',
  collector_number: id,
}));

test('cards are fetched once, and come from the device after a reload', async ({ page }) => {
  const requests: unknown[] = [];
  // The route outlives the reload, so a second request would be recorded as well and fail the last
  // check.
  await page.route('**/api/cards/**', (route) => {
    requests.push(route.request().postDataJSON());
    return route.fulfill({ json: { docs } });
  });
  let workersEnded = 0;
  // Listening starts before the page loads, so that no worker's end is missed.
  page.on('worker', (worker) => worker.on('close', () => workersEnded++));

  await page.goto('/card-database');
  await expect(page.getByRole('listitem')).toHaveText(['A', 'B']);
  // One worker has looked for the cards, and one has written them.
  await expect.poll(() => workersEnded).toBe(2);

  await page.reload();
  await expect(page.getByRole('listitem')).toHaveText(['A', 'B']);
  expect(requests).toEqual([{ q: ['id=a,b'] }]);
});
