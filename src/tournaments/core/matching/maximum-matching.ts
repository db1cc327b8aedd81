/*
 * Edmonds' weighted blossom algorithm for general graphs, in O(n³). After Jack Edmonds, "Maximum
 * matching and a polyhedron with 0,1-vertices" (1965), and Zvi Galil, "Efficient algorithms for
 * finding maximum matching in graphs" (1986).
 *
 * Each search adds one edge and leaves the heaviest matching of that size. The duals of vertices
 * may fall below zero, so the searches go on for as long as there is an augmenting path at all.
 */
import { DualMatching, UNMATCHED } from './dual-matching';
import { PathSearch } from './path-search';
import { type WeightedEdge, WeightedGraph } from './weighted-graph';

/**
 * The heaviest among the matchings with the most edges. Gives the mate of every vertex number up to
 * the highest in an edge, or -1. Of two edges between one pair, the heavier counts.
 */
export function maximumMatching(edges: readonly WeightedEdge[]): number[] {
  const graph = new WeightedGraph(edges);
  const matching = new DualMatching(graph);
  while (new PathSearch(matching).augment());

  const mates = new Array<number>(Math.max(-1, ...graph.names) + 1).fill(UNMATCHED);
  graph.names.forEach((name, vertex) => {
    mates[name] = graph.names[matching.mates[vertex]!] ?? UNMATCHED;
  });
  return mates;
}
