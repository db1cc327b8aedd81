import { Numbers } from '#util';

export interface HyperGeometricOptions {
  /** An opening hand by default. */
  draws?: number;
  /** The number of cards drawn from. */
  populationTotal?: number;
  /** The number of copies wanted. */
  successes?: number;
}

/** The chances of drawing exactly, at most, fewer than, more than and at least the wanted number. */
export interface DrawProbabilities {
  /** For each number of copies from 0 to all of them, the chance of drawing at most so many. */
  cumulative: number[];
  eq: number;
  leq: number;
  lt: number;
  gt: number;
  gte: number;
}

/** The odds of finding copies of a card among cards drawn without putting any back. */
export function hyperGeometric(
  copies: number,
  options: HyperGeometricOptions = {},
): DrawProbabilities {
  const inDeck = countOf(copies);
  const population = Math.max(countOf(options.populationTotal), inDeck);
  const draws = Math.min(countOf(options.draws ?? 7), population);
  const wanted = options.successes ?? 1;

  const cumulative = cumulativeChances(population, inDeck, draws);
  const atMost = (count: number) => (count < 0 ? 0 : (cumulative[count] ?? 1));
  const [leq, lt] = [atMost(wanted), atMost(wanted - 1)];
  return { cumulative, eq: leq - lt, leq, lt, gt: 1 - leq, gte: 1 - lt };
}

/**
 * Each count's chance is a simple multiple of the one before, so no factorial is needed: the
 * chances are found relative to each other, as logarithms to keep them in range, and then scaled to
 * a sum of exactly 1.
 */
function cumulativeChances(population: number, copies: number, draws: number): number[] {
  const fewest = Math.max(0, draws + copies - population);
  const logarithms = new Array<number>(copies + 1).fill(-Infinity);
  let [logarithm, largest] = [0, 0];
  for (let count = fewest; count <= Math.min(copies, draws); count++) {
    logarithms[count] = logarithm;
    largest = Math.max(largest, logarithm);
    const others = population - copies - draws + count + 1;
    logarithm += Math.log(((copies - count) * (draws - count)) / ((count + 1) * others));
  }

  let total = 0;
  const sums = logarithms.map((value) => (total += Math.exp(value - largest)));
  return sums.map((sum) => sum / total);
}

function countOf(value: unknown): number {
  return Math.max(0, Numbers.ensureInteger(value));
}
