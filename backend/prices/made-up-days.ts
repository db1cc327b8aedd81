import { SeededRandom } from '../random/seeded-random';
import { shareOf } from './cents';
import { HISTORY_DAYS, pointsOf, type PriceDays } from './price-history';

/** A walk backwards from 1: a trend of the card's own, some noise, and now and then a jump. */
function walk(seed: string): number[] {
  const random = new SeededRandom(`history ${seed}`);
  const trend = random.between(-0.004, 0.004);
  let factor = 1;
  const earlier = Array.from({ length: HISTORY_DAYS }, () => {
    const jump = random.chance(0.02) ? random.between(-0.25, 0.25) : 0;
    return (factor *= 1 + trend + random.between(-0.025, 0.025) + jump);
  });
  return [1, ...earlier];
}

/** The history of the sample. It ends today, at each printing's prices. */
export function madeUpDays(): PriceDays {
  return {
    get end() {
      return Date.now();
    },
    daysAgo: Array.from({ length: HISTORY_DAYS + 1 }, (_, day) => day),
    pricesOf({ id, prices }) {
      const [today, factors] = [pointsOf(prices), walk(id)];
      return (point, daysAgo) => shareOf(today[point], factors[daysAgo] ?? 1);
    },
  };
}
