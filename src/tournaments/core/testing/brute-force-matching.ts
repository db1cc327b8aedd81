/*
 * Recurses on ever smaller graphs, at exponential cost.
 */
import type { WeightedEdge } from '../matching';

export interface MatchingFigures {
  edges: number;
  weight: number;
}

/** The best matching of a small graph, found by trying them all. */
export function bruteForceMatching(edges: readonly WeightedEdge[]): MatchingFigures {
  const [first] = edges;
  if (!first) return { edges: 0, weight: 0 };
  const without = (...gone: number[]) =>
    edges.filter(([u, v]) => !gone.includes(u) && !gone.includes(v));
  // The first vertex stays unmatched here, or takes one of its edges below, which covers every
  // matching.
  let best = bruteForceMatching(without(first[0]));
  for (const [u, v, weight] of edges) {
    if (u === v || (u !== first[0] && v !== first[0])) continue;
    const rest = bruteForceMatching(without(u, v));
    const tried = { edges: rest.edges + 1, weight: rest.weight + weight };
    // Weight only breaks ties: two edges of weight 1 beat one of weight 9.
    if ((tried.edges - best.edges || tried.weight - best.weight) > 0) best = tried;
  }
  return best;
}
