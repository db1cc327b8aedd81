/*
 * Compares the matching search with two other solvers on random graphs, and pins down the shape of
 * its answer in a few fixed cases. The comparison is by number of edges and total weight, not by
 * mates, because several matchings can be equally good.
 */
import * as fc from 'fast-check';
import { bruteForceMatching, loadYardstickMatching, type MatchingFigures } from '../testing';
import { maximumMatching } from './maximum-matching';
import type { WeightedEdge } from './weighted-graph';

/** Also fails if the mates are no matching of these edges. */
function figuresOf(mates: number[], edges: readonly WeightedEdge[]): MatchingFigures {
  const figures = { edges: 0, weight: 0 };
  mates.forEach((mate, vertex) => {
    if (mate >= 0 && mates[mate] !== vertex) throw new Error(`${vertex} is not its mate's mate.`);
    // Skips unmatched vertices, whose mate is -1, and the second sight of a pair.
    if (mate < vertex) return;
    const between = edges.filter(([u, v]) => Math.min(u, v) === vertex && Math.max(u, v) === mate);
    figures.edges++;
    // Of double edges the heavier counts. Mates without an edge between them add -Infinity, which
    // spoils the total.
    figures.weight += Math.max(...between.map(([, , weight]) => weight));
  });
  return figures;
}

/** From sparse to complete, and from equal weights to widely spread ones of both signs. */
function graphs(maxVertices: number) {
  const shape = {
    size: fc.integer({ min: 2, max: maxVertices }),
    density: fc.constantFrom(0.04, 0.1, 0.3, 0.6, 1),
    spread: fc.constantFrom(1, 3, 10, 1000),
    seed: fc.integer({ min: 1, max: 2 ** 30 }),
  };
  return fc.noBias(fc.record(shape)).map(({ size, density, spread, seed }) => {
    // The seed stays between 1 and 2147483646, so a draw lies strictly between 0 and 1.
    const draw = () => (seed = (seed * 48271) % 2147483647) / 2147483647;
    const edges: WeightedEdge[] = [];
    for (let u = 0; u < size; u++) {
      for (let v = 0; v < u; v++) {
        // A spread of 10 gives weights from -5 to 4, and a spread of 1 gives only zeros.
        if (draw() < density + 1 / size)
          edges.push([u, v, Math.floor(draw() * spread) - (spread >> 1)]);
      }
    }
    return edges;
  });
}

it('finds what brute force finds in small graphs, with double edges and gaps', async () => {
  const property = fc.property(graphs(10), (simple) => {
    // The reversed copies are lighter by 2, equal, and heavier by 2, in that order.
    const doubles = simple
      .slice(0, 3)
      .map(([u, v, weight], at) => [v, u, weight + 2 * at - 2] as const);
    const edges = [...simple, ...doubles].map(([u, v, weight]) => [3 * u, 3 * v, weight] as const);
    expect(figuresOf(maximumMatching(edges), edges)).toEqual(bruteForceMatching(edges));
  });
  await fc.assert(property, { numRuns: 3000 });
}, 60_000);

it('agrees with the yardstick on large graphs', async () => {
  const yardstick = loadYardstickMatching();
  const property = fc.property(graphs(100), (edges) => {
    fc.pre(edges.length > 0);
    expect(figuresOf(maximumMatching(edges), edges)).toEqual(
      figuresOf(yardstick(edges, true), edges),
    );
  });
  await fc.assert(property, { numRuns: 400 });
}, 60_000);

it('answers for every number up to the highest', () => {
  expect(maximumMatching([])).toEqual([]);
  // The edge is taken despite its negative weight, since the number of edges comes first.
  expect(maximumMatching([[3, 1, -5]])).toEqual([-1, 3, -1, 1]);
});
