/** Two vertex numbers, from 0, and a weight of any sign. */
export type WeightedEdge = readonly [from: number, to: number, weight: number];

/**
 * An undirected graph as a matrix. Its vertices are numbered anew, without gaps and in the order in
 * which the edges name them, so that the order of the edges decides between equally good matchings.
 */
export class WeightedGraph {
  /** The caller's number of each vertex. */
  readonly names: number[] = [];
  readonly size: number;
  readonly heaviest: number = -Infinity;
  private readonly weights: Float64Array;

  constructor(edges: readonly WeightedEdge[]) {
    const vertexOf: number[] = [];
    for (const edge of edges) {
      vertexOf[edge[0]] ??= this.names.push(edge[0]) - 1;
      vertexOf[edge[1]] ??= this.names.push(edge[1]) - 1;
    }
    const size = (this.size = this.names.length);
    this.weights = new Float64Array(size * size).fill(-Infinity);
    for (const edge of edges) {
      const u = vertexOf[edge[0]]!;
      const v = vertexOf[edge[1]]!;
      if (u === v || edge[2] <= this.weight(u, v)) continue;
      this.weights[u * size + v] = this.weights[v * size + u] = edge[2];
      this.heaviest = Math.max(this.heaviest, edge[2]);
    }
  }

  /** The weight of the heaviest edge between two vertices; -Infinity when there is none. */
  weight(u: number, v: number): number {
    return this.weights[u * this.size + v]!;
  }
}
