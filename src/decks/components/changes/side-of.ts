import type { DiffOp } from '#util';

/** The whole old (-1) or new (1) text that the pieces of a diff spell. */
export function sideOf(pieces: readonly (readonly [DiffOp, string])[], side: -1 | 1): string {
  return pieces.flatMap(([op, text]) => (op === -side ? [] : text)).join('');
}
