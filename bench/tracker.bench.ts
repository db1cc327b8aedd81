/*
 * Replays game messages into trackers and sets the cost against a reference: parsing the same log,
 * the start of the same game, or working out chances row by row. The replays share one card pool,
 * while each measured one starts from a fresh bed.
 */
import type { ArenaLogEvent } from '#desktop/core/pure';
import { testPool, trackerBed } from '#desktop/core/testing';
import { type Benchmark, faster, measure, within } from './harness';
import { longGames, MESSAGES } from './long-games';

const POOL = testPool(400);

/**
 * The default builds a new bed per call. Passing one in continues from the state that earlier
 * events left.
 */
function replay(events: ArenaLogEvent[], { tracker } = trackerBed(POOL)) {
  for (const event of events) tracker.mtgaEventReceived(true, event);
  return tracker;
}

/** The median time per byte of the thousand messages that begin at `start`. */
function costPerByte(events: ArenaLogEvent[], start: number): number {
  const part = events.slice(start, start + 1000);
  const times = Array.from({ length: 7 }, () => {
    const bed = trackerBed(POOL);
    // Brings the tracker up to `start` before the clock runs, so only the thousand messages are
    // timed.
    replay(events.slice(0, start), bed);
    const begin = performance.now();
    replay(part, bed);
    return performance.now() - begin;
  });
  // Index 3 is the median of seven, and 1e6 turns milliseconds into nanoseconds: 2 ms over 400,000
  // characters gives 5.
  return ((times.sort((a, b) => a - b)[3] ?? NaN) * 1e6) / JSON.stringify(part).length;
}

async function measureTracker() {
  const games = longGames(POOL);
  const [log, [game = []]] = [games.flat(), games];
  const text = JSON.stringify(log);
  const tracker = replay(game.slice(0, 2000));
  // Copies, so fields set on the rows don't end up on the shared pool.
  const rows = POOL.slice(0, 60).map((card) => ({ ...card }));
  return [
    within(5, {
      work: 'tracker: replaying ten games of 5,000 messages',
      ours: await measure(() => replay(log), { runs: 5 }),
      reference: await measure(() => JSON.parse(text), { runs: 5 }),
      against: 'JSON.parse of the log',
    }),
    within(2, {
      work: "tracker: a game's last thousand messages",
      ours: costPerByte(game, MESSAGES - 1000),
      reference: costPerByte(game, 0),
      unit: 'ns a byte',
      against: 'its first thousand',
    }),
    faster(5, {
      work: 'tracker: the chances of 60 rows',
      ours: await measure(() => tracker.updateProbabilities(rows), { calls: 20 }),
      reference: await measure(() =>
        rows.map((row) => tracker.getDrawChances().getChanceToDraw(row)),
      ),
      against: 'walking the zones for each row',
    }),
  ];
}

const benchmark: Benchmark = async () => {
  const { log, warn } = console;
  console.log = console.warn = () => undefined;
  // Restores the console even when a measurement fails.
  return measureTracker().finally(() => Object.assign(console, { log, warn }));
};

export default benchmark;
