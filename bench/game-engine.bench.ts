/*
 * Takes two timings from a probe in a blank page, one of a tap at a full table and one of plain
 * copying and hashing, and compares them.
 */
import { inBlankPage } from './browser';
import { type Benchmark, within } from './harness';

const benchmark: Benchmark = async () => {
  const { ours, reference } = await inBlankPage(
    'pages/game-engine-page.ts',
    'gameEngineProbe',
    (page) => page.evaluate(() => gameEngineProbe!()),
  );
  const work =
    'tap one of 40 permanents at a table of four, through the store and all zone streams';
  return [
    within(2, { work, ours, reference, against: 'two JSON copies of the state and its MD5' }),
  ];
};

export default benchmark;
