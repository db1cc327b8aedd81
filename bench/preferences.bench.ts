import type { Page } from '@playwright/test';
import type { TestAccount } from '../backend/testing';
import { rememberSignIn } from '../e2e/support/deck-owner';
import type { Server } from '../e2e/support/server';
import { inBrowser } from './browser';
import { type Benchmark, under, within } from './harness';
import { createBinder, createDecks } from './large-account';
import { CATALOGUES, withCatalogue } from './prepared-catalogue';

/** One that is kept with the account, and one that is kept on the device. */
const SWITCHES = ['Full card images', 'Linked search filters'];

/** The median time from a click on a switch until the frame with its effect is painted. */
async function timeSwitch(page: Page, label: string): Promise<number> {
  const toggle = page.locator('ion-toggle', { hasText: label });
  const times: number[] = [];
  for (let run = 0; run < 11; run++) {
    const time = await toggle.evaluate(async (element: HTMLElement) => {
      // Begins just after a frame, so that every click waits equally long for the next.
      await new Promise(requestAnimationFrame);
      const before = element.ariaChecked;
      const start = performance.now();
      element.click();
      while (element.ariaChecked === before) await new Promise(requestAnimationFrame);
      await new Promise((painted) => setTimeout(painted));
      return performance.now() - start;
    });
    times.push(time);
    // Past the writes to the disk and to the server.
    await page.waitForTimeout(2300);
  }
  return times.sort((a, b) => a - b)[times.length >> 1] ?? NaN;
}

function timeSwitches(
  settings: Record<string, string>,
  fill?: (server: Server, account: TestAccount) => Promise<void>,
): Promise<number[]> {
  return inBrowser(
    'app',
    async (page, _url, server) => {
      const account = await server.signUp(`${crypto.randomUUID()}@example.org`);
      await fill?.(server, account);
      await rememberSignIn(page.context(), account);
      await page.goto('/cards(detail:preferences/cards)');
      // Time for the sync.
      await page.waitForTimeout(12_000);
      const times: number[] = [];
      for (const label of SWITCHES) times.push(await timeSwitch(page, label));
      return times;
    },
    settings,
  );
}

const benchmark: Benchmark = () =>
  withCatalogue(CATALOGUES.account, async (settings) => {
    const empty = await timeSwitches(settings);
    const large = await timeSwitches(settings, async (server, account) => {
      await createDecks(server, account, 500);
      await createBinder(server, account);
    });
    return SWITCHES.flatMap((label, index) => {
      const row = {
        work: `preferences: "${label}" with 500 decks and a binder`,
        ours: large[index]!,
      };
      return [under(50, row), within(1.5, { ...row, reference: empty[index]!, against: 'none' })];
    });
  });

export default benchmark;
