/*
 * Compares how soon the app and a blank build show their content on a slow phone, on a first and
 * on a second visit. `measureVisits` repeats the pair of visits, `median` picks one stage of one
 * visit from those runs, and `rowsOf` sets the medians against the goals. The app's runs are over
 * before those of the blank build begin.
 */
import type { Browser } from '@playwright/test';
import { setTimeout as delay } from 'node:timers/promises';
import { missingOfflineFiles } from '../e2e/support/offline';
import { inBrowser } from './browser';
import { type Benchmark, type Row, under } from './harness';
import { type Visit, visitTwice } from './slow-phone';
import type { UnwatchedTab } from './unwatched-tab';

const RUNS = 3;

type Visits = Awaited<ReturnType<typeof visitTwice>>;

async function finishOfflineCopy(tab: UnwatchedTab): Promise<void> {
  // The second visit waits for this, so it starts with a complete offline copy. The list of
  // missing files is asked for again a second after each answer that is not empty.
  while ((await missingOfflineFiles(tab)).length) await delay(1000);
}

const visitOurs = (browser: Browser, url: string) =>
  visitTwice(browser, url, ['top', 'tiles'], finishOfflineCopy);

/**
 * Waits for `tiles` alone, the one stage that the rows take from the blank build.
 */
const visitBlank = (browser: Browser, url: string) => visitTwice(browser, url, ['tiles']);

function measureVisits(build: 'app' | 'blank', visit: typeof visitOurs): Promise<Visits[]> {
  return inBrowser(build, async (page, url) => {
    const browser = page.context().browser()!;
    const runs: Visits[] = [];
    // The visits run one after the other, so that they don't compete for the processor and distort
    // each other's times.
    while (runs.length < RUNS) runs.push(await visit(browser, url));
    return runs;
  });
}

function median(runs: Visits[], visit: keyof Visits, stage: keyof Visit): number {
  const times = runs.map((run) => run[visit][stage]).sort((a, b) => a - b);
  // Three runs give index 1, the middle one. Without runs the result is NaN, which fails the
  // comparison for the tiles.
  return times[times.length >> 1] ?? NaN;
}

const benchmark: Benchmark = async () => {
  const ours = await measureVisits('app', visitOurs);
  const blank = await measureVisits('blank', visitBlank);

  const rowsOf = (visit: keyof Visits, goals: { top: number; tiles: number }): Row[] => {
    const work = `slow phone, ${visit} visit`;
    const tiles = median(ours, visit, 'tiles');
    // The blank page can only loosen the goal: at 2400 ms it raises a limit of 3000 ms to 3600 ms,
    // while at 1000 ms the limit stays at 3000 ms.
    const reference = median(blank, visit, 'tiles');
    return [
      under(1000, { work: `${work}: first paint`, ours: median(ours, visit, 'paint') }),
      under(goals.top, {
        work: `${work}: search field and movers`,
        ours: median(ours, visit, 'top'),
      }),
      {
        work: `${work}: tiles`,
        ours: tiles,
        reference,
        against: 'a blank Ionic page',
        goal: `under ${goals.tiles} ms, or within 1.5 times`,
        met: tiles <= Math.max(goals.tiles, reference * 1.5),
      },
    ];
  };
  return [
    ...rowsOf('first', { top: 2000, tiles: 3000 }),
    ...rowsOf('second', { top: 1000, tiles: 1500 }),
  ];
};

export default benchmark;
