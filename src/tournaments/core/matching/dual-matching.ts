import { type Arc, Blossom } from './blossom';
import type { WeightedGraph } from './weighted-graph';

export const UNMATCHED = -1;

/**
 * A matching together with the dual solution that proves it the heaviest of its size:
 *
 * - no edge has a negative slack, and matched edges and the links of blossoms have none at all;
 * - no cycle has a negative dual;
 * - the unmatched vertices share the lowest dual of all vertices.
 */
export class DualMatching {
  readonly mates: Int32Array;
  /** The outermost blossom of each vertex. */
  readonly tops: Blossom[];
  private readonly duals: Float64Array;

  constructor(readonly graph: WeightedGraph) {
    this.mates = new Int32Array(graph.size).fill(UNMATCHED);
    this.duals = new Float64Array(graph.size).fill(graph.heaviest / 2);
    this.tops = graph.names.map((_, vertex) => new Blossom(vertex));
    this.matchHeaviestEdges();
  }

  /** Holds for an edge between two outermost blossoms. It is Infinity where there is no edge. */
  slack(u: number, v: number): number {
    return this.duals[u]! + this.duals[v]! - this.graph.weight(u, v);
  }

  outermost(): Blossom[] {
    return this.tops.filter(({ base }, vertex) => base === vertex);
  }

  /** Lowers the slack of the edges that leave the trees, and keeps that of the trees' own. */
  shiftDuals(delta: number): void {
    for (const blossom of this.outermost()) {
      if (!blossom.label) continue;
      const step = blossom.label === 'outer' ? delta : -delta;
      for (const vertex of blossom.vertices) this.duals[vertex]! -= step;
      if (blossom.isCycle) blossom.dual += 2 * step;
    }
  }

  /** Makes one blossom of an odd cycle. */
  shrink(children: readonly Blossom[], links: readonly Arc[]): Blossom {
    const blossom = new Blossom(children[0]!.base, children, links);
    for (const vertex of blossom.vertices) this.tops[vertex] = blossom;
    // The duals inside a blossom move together, so the nearest vertex stays the nearest.
    blossom.nearest = this.mates.map((_, target) => {
      let nearest = blossom.base;
      for (const child of children) {
        const vertex = child.nearestTo(target);
        if (this.slack(vertex, target) < this.slack(nearest, target)) nearest = vertex;
      }
      return nearest;
    });
    return blossom;
  }

  /** Makes the children of a cycle outermost blossoms again, outside every tree. */
  expand({ children }: Blossom): void {
    for (const child of children) {
      child.label = child.entry = child.bridge = null;
      for (const vertex of child.vertices) this.tops[vertex] = child;
    }
  }

  /** Gives a vertex a mate outside its blossom. */
  rematch(vertex: number, mate: number): void {
    this.tops[vertex]!.rebase(vertex, this.mates);
    this.mates[vertex] = mate;
  }

  /** The heaviest edges have no slack from the start, and each one taken here spares a search. */
  private matchHeaviestEdges(): void {
    const { mates } = this;
    for (let u = 0; u < mates.length; u++) {
      for (let v = u + 1; v < mates.length && mates[u] === UNMATCHED; v++) {
        if (mates[v] !== UNMATCHED || this.slack(u, v) !== 0) continue;
        mates[u] = v;
        mates[v] = u;
      }
    }
  }
}
