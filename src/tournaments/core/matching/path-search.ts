import { type Arc, type Blossom, reversed } from './blossom';
import { type DualMatching, UNMATCHED } from './dual-matching';

const NONE = -1;

/** What becomes possible after the duals have moved by `delta`. */
type Opening = { delta: number; arc: Arc } | { delta: number; spent: Blossom };

/**
 * One search for an augmenting path, in O(n²). Alternating trees grow from all unmatched vertices
 * along edges without slack, until two trees meet. When they are stuck, the duals move.
 */
export class PathSearch {
  private readonly tops: readonly Blossom[];
  /** Outer vertices whose edges are still to be looked at. */
  private readonly unscanned: number[] = [];
  /** For each vertex that is not outer, the outer vertex whose edge to it has the least slack. */
  private readonly suitors: Int32Array;
  private isAugmented = false;

  constructor(private readonly matching: DualMatching) {
    this.tops = matching.tops;
    this.suitors = new Int32Array(matching.graph.size).fill(NONE);
  }

  /** Adds one edge to the matching. False when it has as many as there can be. */
  augment(): boolean {
    for (const blossom of this.matching.outermost()) {
      blossom.label = blossom.entry = blossom.bridge = null;
      if (this.matching.mates[blossom.base] === UNMATCHED) this.labelOuter(blossom, null);
    }
    // A path has two unmatched ends.
    if (this.unscanned.length < 2) return false;

    while (!this.isAugmented) {
      const vertex = this.unscanned.pop();
      if (vertex !== undefined) this.scan(vertex);
      else if (!this.moveDuals()) return false;
    }
    return true;
  }

  private labelOuter(blossom: Blossom, entry: Arc | null): void {
    blossom.label = 'outer';
    blossom.entry = entry;
    this.unscanned.push(...blossom.vertices);
  }

  private scan(u: number): void {
    const { matching, tops, suitors } = this;
    for (let v = 0; v < tops.length && !this.isAugmented; v++) {
      const slack = matching.slack(u, v);
      if (slack === Infinity || tops[u] === tops[v]) continue;
      const { label } = tops[v]!;
      if (slack <= 0 && label !== 'inner') this.follow([u, v]);
      else if (label === 'outer') this.offerBridge(u, v);
      else if (suitors[v] === NONE || slack < matching.slack(suitors[v]!, v)) suitors[v] = u;
    }
  }

  private offerBridge(u: number, v: number): void {
    const blossom = this.tops[u]!;
    const { bridge } = blossom;
    const least = bridge ? this.matching.slack(bridge[0], bridge[1]) : Infinity;
    if (this.matching.slack(u, v) < least) blossom.bridge = [u, v];
  }

  /** Takes an edge without slack that leaves an outer blossom. */
  private follow(arc: Arc): void {
    if (!this.tops[arc[1]]!.label) return this.grow(arc);
    const [near, far] = [this.pathFromRoot(arc[0]), this.pathFromRoot(arc[1])];
    if (near[0] === far[0]) return this.closeCycle(near, arc, far);
    this.flipToRoot(arc);
    this.flipToRoot(reversed(arc));
    this.isAugmented = true;
  }

  /** Adds a blossom and its mate to a tree. */
  private grow(arc: Arc): void {
    const [from, to] = arc;
    const inner = this.tops[to]!;
    const mate = this.matching.mates[inner.base]!;
    inner.label = 'inner';
    inner.entry = arc;
    // The edge stays without slack, and is needed again if the blossom is dissolved.
    this.suitors[to] = from;
    this.labelOuter(this.tops[mate]!, [inner.base, mate]);
  }

  private pathFromRoot(vertex: number): Blossom[] {
    const path = [this.tops[vertex]!];
    for (let { entry } = path[0]!; entry; { entry } = path.at(-1)!) path.push(this.tops[entry[0]]!);
    return path.reverse();
  }

  /** An edge between two branches of one tree closes an odd cycle, which becomes an outer blossom. */
  private closeCycle(near: readonly Blossom[], arc: Arc, far: readonly Blossom[]): void {
    let shared = 1;
    while (shared < near.length && near[shared] === far[shared]) shared++;
    const fork = near[shared - 1]!;
    const [down, up] = [near.slice(shared), far.slice(shared).reverse()];
    const blossom = this.matching.shrink(
      [fork, ...down, ...up],
      [...down.map(({ entry }) => entry!), arc, ...up.map(({ entry }) => reversed(entry!))],
    );
    blossom.label = 'outer';
    blossom.entry = fork.entry;
    for (const { label, vertices } of blossom.children) {
      if (label === 'inner') this.unscanned.push(...vertices);
    }
    this.tops.forEach((other, v) => {
      if (other !== blossom && other.label === 'outer') this.offerBridge(blossom.nearestTo(v), v);
    });
  }

  /** Matches the arc's start to its end, and swaps matched and unmatched edges up to the root. */
  private flipToRoot([vertex, mate]: Arc): void {
    for (;;) {
      const { entry } = this.tops[vertex]!;
      this.matching.rematch(vertex, mate);
      if (!entry) return;
      [vertex, mate] = this.tops[entry[0]]!.entry!;
      this.matching.rematch(mate, vertex);
    }
  }

  /** Moves the duals as far as they may go, and takes the step that this opens. */
  private moveDuals(): boolean {
    const opening = this.nextOpening();
    if (!opening) return false;
    if (opening.delta > 0) this.matching.shiftDuals(opening.delta);
    if ('arc' in opening) this.follow(opening.arc);
    else this.dissolve(opening.spent);
    return true;
  }

  private nextOpening(): Opening | undefined {
    let next: Opening | undefined;
    const isSooner = (delta: number) => delta < (next?.delta ?? Infinity);
    for (let v = 0; v < this.tops.length; v++) {
      const blossom = this.tops[v]!;
      const { label, bridge, dual } = blossom;
      const suitor = this.suitors[v]!;
      if (!label && suitor !== NONE) {
        const delta = this.matching.slack(suitor, v);
        if (isSooner(delta)) next = { delta, arc: [suitor, v] };
      } else if (label === 'outer' && bridge) {
        // Both ends of a bridge move.
        const delta = this.matching.slack(bridge[0], bridge[1]) / 2;
        if (isSooner(delta)) next = { delta, arc: bridge };
      } else if (label === 'inner' && blossom.isCycle && isSooner(dual / 2)) {
        next = { delta: dual / 2, spent: blossom };
      }
    }
    return next;
  }

  /** Opens an inner blossom whose dual is used up. The even way through it stays in the tree. */
  private dissolve(blossom: Blossom): void {
    const entry = blossom.entry!;
    const { children, arcs } = blossom.pathToBase(entry[1]);
    this.matching.expand(blossom);
    children.forEach((child, step) => {
      child.label = 'inner';
      child.entry = arcs[step - 1] ?? entry;
      if (step % 2) this.labelOuter(child, child.entry);
    });
  }
}
