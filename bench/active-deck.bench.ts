/*
 * Times one more copy in a deck, in a blank page with 500 decks and again with 5. The first has a
 * limit of its own, and a limit relative to the second, so that the cost hardly grows with the
 * number of decks.
 */
import { inBlankPage } from './browser';
import { type Benchmark, under, within } from './harness';

const benchmark: Benchmark = async () => {
  const [ours = NaN, reference = NaN] = await inBlankPage(
    'pages/active-deck-page.ts',
    'activeDeckProbe',
    (page) => page.evaluate(() => activeDeckProbe!([500, 5])),
  );
  const work = 'one more copy in a 250-entry deck among 500, through every stream of the editor';
  return [under(4, { work, ours }), within(1.5, { work, ours, reference, against: '5 decks' })];
};

export default benchmark;
