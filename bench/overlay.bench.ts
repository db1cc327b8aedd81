import type { Frame } from '@playwright/test';
import type { ArenaLogEvent } from '#desktop/core/pure';
import { buildStage, STAGE_PATH } from '../e2e/stage/build-stage';
import type { Stage } from '../e2e/stage/stage';
import { ensureBuild } from '../scripts/builds.mjs';
import { inBrowser } from './browser';
import { type Benchmark, under } from './harness';
import { longGames } from './long-games';

declare const stage: Stage;

/** How many nodes of the page change within two seconds. */
function countRedraws(overlay: Frame): Promise<number> {
  return overlay.evaluate(async () => {
    let changes = 0;
    const everything = { subtree: true, childList: true, attributes: true, characterData: true };
    new MutationObserver(({ length }) => (changes += length)).observe(document.body, everything);
    await new Promise((resolve) => setTimeout(resolve, 2000));
    return changes;
  });
}

/** Hands the overlay a whole log at once, and gives the longest task until it has been replayed. */
async function longestReplayTask(overlay: Frame, log: ArenaLogEvent[]): Promise<number> {
  const page = overlay.page();
  const replay = await overlay.evaluateHandle(() => {
    const replay = { isComplete: false, longest: 0 };
    console.warn = console.groupCollapsed = () => undefined;
    console.log = (text) => (replay.isComplete ||= text === 'REPLAY COMPLETE');
    return replay;
  });
  // The events pile up while paused, so that the test shell's own work is not measured.
  await page.getByLabel('Pause').check();
  await page.evaluate(async (text) => {
    const events = [
      { type: 'log-read-started' },
      ...JSON.parse(text),
      { type: 'log-read-complete' },
    ];
    for (const event of events) stage.shell.send('mtga-event-received', event, 'overlay');
    await new Promise((resolve) => setTimeout(resolve));
  }, JSON.stringify(log));
  await replay.evaluate((replay) => {
    new PerformanceObserver((tasks) => {
      for (const { duration } of tasks.getEntries())
        replay.longest = Math.max(replay.longest, duration);
    }).observe({ type: 'longtask' });
  });
  await page.getByLabel('Pause').uncheck();
  await overlay.waitForFunction(({ isComplete }) => isComplete, replay, { timeout: 120_000 });
  return replay.evaluate(({ longest }) => longest);
}

export default (async () => {
  await ensureBuild('app');
  const settings = { APP_DIR: await buildStage('dist/stage') };
  return inBrowser(
    'app',
    async (page) => {
      await page.goto(`${STAGE_PATH}?speed=0`);
      await page.locator('body.running').waitFor({ timeout: 60_000 });
      const overlay = page.frame('overlay')!;
      // The main window and the saves of the account's data share the stage's one thread.
      await page.waitForTimeout(7000);
      const log = longGames(await page.evaluate(() => stage.pool)).flat();
      return [
        under(0, {
          work: 'overlay: redrawn while no game runs',
          ours: await countRedraws(overlay),
          unit: 'nodes',
        }),
        under(50, {
          work: 'overlay: the longest task in a replay of ten games (0 if none reaches 50 ms)',
          ours: await longestReplayTask(overlay, log),
        }),
      ];
    },
    settings,
  );
}) satisfies Benchmark;
