/*
 * Times tournament pairing in this process first, then opens the tournament page in a browser
 * twice: once as the only stored tournament, once among 200. The first session counts document
 * changes and times taps, and its tap time then serves as the reference for the second. Each
 * measurement is awaited before the next starts, so none competes with another.
 */
import type { Page } from '@playwright/test';
import {
  generateNextRound,
  maximumMatching,
  startNextRound,
  SwissPairing,
  getAllMatches,
  updateRoundEndTime,
  type WeightedEdge,
} from '#tournaments/core/pure';
import { largeTournament, loadYardstickMatching } from '#tournaments/core/testing';
import type { Server } from '../e2e/support/server';
import { tournamentHost } from '../e2e/support/tournaments';
import { inBrowser } from './browser';
import { type Benchmark, measure, type Row, under, within } from './harness';

async function measurePairing(players: number, limit: number): Promise<Row[]> {
  // Each run gets this same object, so generateNextRound must leave it unchanged, or later runs
  // would pair another round.
  const tourney = largeTournament(players, 5);
  const mappings = SwissPairing.getMappings(tourney.participants, getAllMatches(tourney));
  // The slice up to u yields each pair once, with v below u: 64 players give 64 × 63 / 2 = 2,016
  // edges.
  const edges = mappings.flatMap((one, u) =>
    mappings.slice(0, u).map((other, v): WeightedEdge => {
      const rematch = one.opponents.includes(other.id) ? 100 : 0;
      // The weight is a negated cost. Two players 2 points apart who have already met get -(4 +
      // 100) = -104, while a first meeting on equal points gets 0.
      return [u, v, -((one.points - other.points) ** 2 + rematch)];
    }),
  );
  const yardstick = loadYardstickMatching();
  return [
    under(limit, {
      work: `pairing round 6 of ${players} players`,
      ours: await measure(() => generateNextRound(tourney)),
    }),
    within(1, {
      work: `matching of ${players} players`,
      ours: await measure(() => maximumMatching(edges)),
      reference: await measure(() => yardstick(edges, true), { runs: 5 }),
      against: 'edmonds-blossom-fixed',
    }),
  ];
}

/** Opens round 6 of 64 players from the overview, with its timer running. */
async function openRound(page: Page, server: Server, stored: number): Promise<void> {
  const host = await tournamentHost(server);
  // Starts at 1 because the large tournament counts too: 200 stored means 199 small ones, and 1
  // means none.
  for (let n = 1; n < stored; n++) await host.put(largeTournament(16, 4));
  // 3e6 ms puts the end 50 minutes ahead, so the timer can't run out while it is measured.
  const round6 = updateRoundEndTime(
    startNextRound(largeTournament(64, 5)),
    new Date(Date.now() + 3e6),
  );
  // The name must be unique in the overview, since Playwright refuses to click a text that matches
  // several elements.
  await host.put({ ...round6, name: 'Large', updated: '2999-01-01T00:00:00.000Z' });
  await host.rememberIn(page.context());
  await page.goto('/tourneys');
  await page.getByText('Large', { exact: true }).click();
  await page.locator('.score').first().waitFor();
  await page.waitForTimeout(8000);
}

/** The median time from a tap to the end of the frame that shows it. */
function timeTap(page: Page): Promise<number> {
  return page
    .locator('.score')
    .first()
    .evaluate(async (button: HTMLElement) => {
      const times: number[] = [];
      while (times.length < 21) {
        await new Promise((resolve) => setTimeout(resolve, 150));
        await new Promise(requestAnimationFrame);
        const [before, start] = [button.textContent, performance.now()];
        button.click();
        // The timeout set inside a frame callback fires after that frame. The loop ends only once
        // the text differs, so each tap must change the text of this same element.
        do await new Promise((resolve) => requestAnimationFrame(() => setTimeout(resolve)));
        while (button.textContent === before);
        times.push(performance.now() - start);
      }
      // Index 10 is the middle of 21 sorted times.
      return times.sort((a, b) => a - b)[10] ?? NaN;
    });
}

/** The changes of the document in ten seconds, inside the timer and outside it. */
function countChanges(page: Page): Promise<{ inside: number; outside: number }> {
  return page.locator('qv-tournament-round-timer').evaluate(async (timer) => {
    const counts = { inside: 0, outside: 0 };
    const observer = new MutationObserver((records) => {
      // A record's target is the node that changed, or the parent whose children did, so replacing
      // the timer element itself counts as outside.
      for (const { target } of records) counts[timer.contains(target) ? 'inside' : 'outside']++;
    });
    observer.observe(document.body, {
      subtree: true,
      childList: true,
      attributes: true,
      characterData: true,
    });
    await new Promise((resolve) => setTimeout(resolve, 10_000));
    observer.disconnect();
    return counts;
  });
}

const benchmark: Benchmark = async () => {
  const pairing = [...(await measurePairing(64, 15)), ...(await measurePairing(256, 250))];
  const { changes, alone } = await inBrowser('app', async (page, _url, server) => {
    await openRound(page, server, 1);
    // Counting comes first, since taps change the score and would add to the outside count.
    return { changes: await countChanges(page), alone: await timeTap(page) };
  });
  const among = await inBrowser('app', async (page, _url, server) => {
    await openRound(page, server, 200);
    return timeTap(page);
  });
  return [
    ...pairing,
    under(50, { work: 'score tap with 64 players', ours: alone }),
    within(1.5, {
      work: 'score tap among 200 tournaments',
      ours: among,
      reference: alone,
      against: 'alone',
    }),
    under(11, { work: 'round timer: its changes in 10 s', ours: changes.inside, unit: 'changes' }),
    under(0, {
      work: 'round timer: other changes in 10 s',
      ours: changes.outside,
      unit: 'changes',
    }),
  ];
};

export default benchmark;
