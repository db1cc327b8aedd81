/** An edge with a direction. */
export type Arc = readonly [from: number, to: number];

/**
 * A single vertex, or an odd cycle of blossoms that the search treats as one vertex.
 *
 * `links[i]` leads from `children[i]` to the next child, and the last one back to the first. The
 * links at odd positions are matched. So every vertex has its mate inside, except for the base,
 * which lies in the first child.
 */
export class Blossom {
  readonly vertices: readonly number[];
  /** The dual variable of a cycle. Those of the vertices are kept by `DualMatching`. */
  dual = 0;
  /** For each vertex of the graph, the vertex of this cycle whose edge to it has the least slack. */
  nearest?: Int32Array;

  /** Outer blossoms lie at an even distance from the root of their tree, inner ones at an odd. */
  label: 'outer' | 'inner' | null = null;
  /** The edge by which the tree came here from the parent. A root has none. */
  entry: Arc | null = null;
  /** Of an outer blossom: its edge of least slack to another outer blossom. */
  bridge: Arc | null = null;

  constructor(
    public base: number,
    public children: readonly Blossom[] = [],
    public links: readonly Arc[] = [],
  ) {
    this.vertices = children.length ? children.flatMap(({ vertices }) => vertices) : [base];
  }

  get isCycle(): boolean {
    return this.children.length > 0;
  }

  nearestTo(vertex: number): number {
    return this.nearest?.[vertex] ?? this.base;
  }

  /** The way of even length from the child that holds `vertex` round the cycle to the first child. */
  pathToBase(vertex: number): { children: Blossom[]; arcs: Arc[] } {
    const { children, links } = this;
    const at = this.positionOf(vertex);
    if (at % 2) return { children: [...children.slice(at), children[0]!], arcs: links.slice(at) };
    return {
      children: children.slice(0, at + 1).reverse(),
      arcs: links.slice(0, at).reverse().map(reversed),
    };
  }

  /** Makes `vertex` the base, and rematches all others inside. Its own mate is the caller's job. */
  rebase(vertex: number, mates: Int32Array): void {
    if (!this.isCycle) return;
    const { children, arcs } = this.pathToBase(vertex);
    children[0]!.rebase(vertex, mates);
    for (let step = 1; step < arcs.length; step += 2) {
      const [from, to] = arcs[step]!;
      children[step]!.rebase(from, mates);
      children[step + 1]!.rebase(to, mates);
      mates[from] = to;
      mates[to] = from;
    }
    const at = this.positionOf(vertex);
    this.children = rotated(this.children, at);
    this.links = rotated(this.links, at);
    this.base = vertex;
  }

  private positionOf(vertex: number): number {
    return this.children.findIndex(({ vertices }) => vertices.includes(vertex));
  }
}

export function reversed([from, to]: Arc): Arc {
  return [to, from];
}

function rotated<T>(list: readonly T[], first: number): T[] {
  return [...list.slice(first), ...list.slice(0, first)];
}
