/*
 * Times the grouping of precons and the search through rules, each on generated data and beside a
 * plainer computation. `precons` watches its first grouping with a timer before it measures
 * repeated ones, since later calls may profit from a warm start. The two parts run in turn, so
 * that the work of one can't show up in the times of the other.
 */
import { createEmptyDeck } from '#decks/core/pure';
import { Dates, MOD_GROUPS, MOD_ONLY, Strings, Time } from '#util';
import { groupPrecons } from '#cards/pages/pure';
import { matchRules, topicEntries } from '#search/global/pure';
import { type Benchmark, faster, measure, type Row, under, within } from './harness';

const range = (length: number) => Array.from({ length }, (_, index) => index);

async function precons(): Promise<Row[]> {
  const days = range(600).map((day) => new Date(Date.UTC(2020, 0, 1) + day * Time.DAY));
  // Decks with the same product also share a day, because 1200 is a multiple of 600: decks 0, 1200
  // and 2400 are all `Product 0` on the first day. Each day has five decks.
  const decks = range(3000).map((index) =>
    createEmptyDeck({
      id: `deck-${index}`,
      description: `Product ${index % 1200}`,
      created: days[index % days.length]?.toISOString(),
    }),
  );

  let [last, longest] = [performance.now(), 0];
  const tick = () => {
    longest = Math.max(longest, performance.now() - last);
    last = performance.now();
  };
  const watch = setInterval(tick, 1);
  await groupPrecons(decks, 'product');
  // If the grouping never yields, the timer has had no chance to fire, and this call alone records
  // the block. It must come before the result is read.
  tick();
  clearInterval(watch);

  // Each call compares 600 days with 3,000 decks, which makes 1.8 million comparisons.
  const byPairs = () =>
    days.map((day) => decks.filter((deck) => Dates.areSameDay(day, deck.created)));
  return [
    faster(10, {
      work: 'precons: 3,000 decks on 600 days are grouped',
      ours: await measure(() => groupPrecons(decks, 'product'), { runs: 5 }),
      reference: await measure(byPairs, { runs: 1 }),
      against: 'areSameDay for each pair',
    }),
    under(50, { work: 'precons: longest task of the first grouping', ours: longest }),
  ];
}

async function rules(): Promise<Row> {
  const verbs = ['attacks', 'blocks', 'dies', 'is tapped', 'deals combat damage'];
  const lineOf = (number: number) =>
    `${number}. Whenever a creature that its owner controls ${verbs[number % verbs.length]}, the active player gets priority and the game goes on.`;
  const topicOf = (topic: number) =>
    Object.fromEntries(range(30).map((sub) => [`${topic}${sub}. Rule`, range(10).map(lineOf)]));
  const data = Object.fromEntries(range(10).map((topic) => [`${topic}. Topic`, topicOf(topic)]));
  const lines = Object.values(data).flatMap((topic) => Object.values(topic).flat());
  const term = 'combat damage';
  // Built once outside the measurement, so the reference pays for testing the lines but not for
  // making the pattern.
  const pattern = Strings.generateFuzzyRegex(term, MOD_ONLY, MOD_GROUPS);
  return within(2, {
    work: 'rules: all views for one term over 3,000 lines',
    ours: await measure(() => [...matchRules(data, term).values()].map(topicEntries), {
      calls: 10,
    }),
    reference: await measure(() => lines.filter((line) => pattern.test(line)), { calls: 10 }),
    against: 'one pass with its pattern',
  });
}

const benchmark: Benchmark = async () => [...(await precons()), await rules()];

export default benchmark;
