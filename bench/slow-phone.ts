import type { Browser } from '@playwright/test';
import { setTimeout as delay } from 'node:timers/promises';
import { startSlowLine } from './slow-line';
import { type UnwatchedTab, withNewProfile } from './unwatched-tab';

const SCREEN = { width: 390, height: 844, deviceScaleFactor: 1, mobile: false };
const PROCESSOR_SLOWED = 4;

/** When its stages were drawn, in milliseconds since the navigation began; 0 for one to come. */
export interface Visit {
  paint: number;
  /** The search field and the movers: on a phone they fill the cards page's first screen. */
  top: number;
  tiles: number;
}

/** Runs in the page from its start, and notes when a frame with each of the stages was drawn. */
function markStages(): void {
  const stages = { top: ['input[type=search]', 'app-movers-carousel a'], tiles: ['a.tile'] };
  const waiting = new Map(Object.entries(stages));
  const observer = new MutationObserver(() => {
    for (const [stage, selectors] of waiting) {
      if (!selectors.every((selector) => document.querySelector(selector))) continue;
      requestAnimationFrame(() => setTimeout(() => performance.mark(stage)));
      waiting.delete(stage);
    }
    if (!waiting.size) observer.disconnect();
  });
  observer.observe(document, { childList: true, subtree: true });
}

function readStages(): Visit {
  const timeOf = (name: string) => performance.getEntriesByName(name)[0]?.startTime ?? 0;
  return { paint: timeOf('first-contentful-paint'), top: timeOf('top'), tiles: timeOf('tiles') };
}

async function visit(tab: UnwatchedTab, url: string, stages: (keyof Visit)[]): Promise<Visit> {
  await tab.send('Emulation.setDeviceMetricsOverride', SCREEN);
  await tab.send('Emulation.setCPUThrottlingRate', { rate: PROCESSOR_SLOWED });
  await tab.addInitScript(`(${String(markStages)})()`);
  await tab.send('Page.navigate', { url: `${url}/cards` });
  for (;;) {
    const times = await tab.evaluate(readStages);
    if (stages.every((stage) => times[stage])) {
      await tab.send('Emulation.setCPUThrottlingRate', { rate: 1 });
      return times;
    }
    await delay(250);
  }
}

/**
 * Times a first visit of the cards page, and a second one in a new tab after `between`. The slowed
 * processor and the slow line stand for a cheap phone on the road. `between` has a fast line.
 */
export async function visitTwice(
  browser: Browser,
  serverUrl: string,
  stages: (keyof Visit)[],
  between?: (tab: UnwatchedTab) => Promise<void>,
): Promise<{ first: Visit; second: Visit }> {
  const line = await startSlowLine(serverUrl);
  try {
    return await withNewProfile(browser, async (openTab) => {
      const tab = await openTab();
      const first = await visit(tab, line.url, stages);
      line.setSlow(false);
      await between?.(tab);
      line.setSlow(true);
      await tab.close();
      return { first, second: await visit(await openTab(), line.url, stages) };
    });
  } finally {
    line.stop();
  }
}
