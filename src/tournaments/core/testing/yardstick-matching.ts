import type { WeightedEdge } from '../matching';

type Yardstick = (edges: readonly WeightedEdge[], mostEdges: boolean) => number[];

/** The matching of the package edmonds-blossom-fixed, to compare ours with. Node only. */
export function loadYardstickMatching(): Yardstick {
  const require = process.getBuiltinModule('node:module').createRequire(`${process.cwd()}/`);
  return require('edmonds-blossom-fixed') as Yardstick;
}
