/*
 * Opens a series of pages on a phone with doubled text and measures whether their content spills
 * over. The deck and the binder are made through the server first, because their ids go into the
 * paths. The start page is visited before the sign-in is remembered and again after it, as it
 * shows different content.
 */
import type { Locator } from '@playwright/test';
import { findChromium } from '../../scripts/chromium.mjs';
import { expect, SIZES, test } from '../support';
import { saveBinder } from '../support/binders';
import { findCards } from '../support/catalogue';
import { rememberSignIn } from '../support/deck-owner';
import { serverDecks } from '../support/deck-editor';
import { frameOf } from '../support/frame';

test.use({
  viewport: SIZES.phone,
  hasTouch: true,
  // As if the user had doubled the browser's text size.
  launchOptions: { executablePath: findChromium(), args: ['--blink-settings=defaultFontSize=32'] },
});

/** By how many pixels the content is wider and higher than the element. */
const excess = (element: Locator) =>
  element.evaluate(({ scrollWidth, clientWidth, scrollHeight, clientHeight }) => [
    scrollWidth - clientWidth,
    scrollHeight - clientHeight,
  ]);

test('pages fit a phone with text of twice the size', async ({ page, context, server }) => {
  test.slow(); // Many page loads.
  const account = await server.signUp();
  const [card] = await findCards(server, 'name="Lightning Bolt"');
  const deck = await serverDecks(server, account).create(
    { name: 'Burn', format: 'commander' },
    { main: { 'Lightning Bolt': 4, Mountain: 20 } },
  );
  const binder = await saveBinder(server, account, [[card!, 4]]);

  const { current } = frameOf(page);
  const scroller = current.locator('.master > ion-content .inner-scroll');
  const expectToFit = async (path: string, ready: string) => {
    await page.goto(path);
    await expect(current.locator(ready).first()).toBeVisible();
    // A grid of cards may be half a pixel too wide.
    const excessWidth = async () => (await excess(scroller))[0];
    // Entry 0 is the width; the height may exceed the scroller, as pages scroll down. The poll
    // gives late content time to change the layout.
    await expect.poll(excessWidth, { message: path }).toBeLessThanOrEqual(1);
  };

  await expectToFit('/', 'app-start-bar');
  await rememberSignIn(context, account);
  await expectToFit('/', 'app-quick-actions');
  await expectToFit('/simulate', '.ways');
  await expectToFit('/cards/precons', 'app-precon-row .details');
  // Here the height counts too: [0, 0] means that the row cuts off nothing sideways or below.
  expect(await excess(current.locator('app-precon-row').first())).toEqual([0, 0]);
  for (const [path, figures] of [
    [`/cards/sets/${card!.set_code}`, '.figures'],
    [`/decks/burn/${deck}`, 'qv-deck-stats'],
    [`/collection/${binder}`, '.figures'],
  ] as const) {
    await expectToFit(path, `qv-nav-header ${figures} qv-deck-summary`);
    const header = (await current.locator('qv-nav-header').boundingBox())!;
    const box = (await current.locator(`qv-nav-header ${figures}`).boundingBox())!;
    // The figures must lie within the header. With a header at y 50 and 200 high, a box from 60 to
    // 240 passes, and one that ends at 260 fails.
    expect(box.y, path).toBeGreaterThanOrEqual(header.y);
    expect(box.y + box.height, path).toBeLessThanOrEqual(header.y + header.height);
  }
});
