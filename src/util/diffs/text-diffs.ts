import DiffMatchPatch from 'diff-match-patch';
import type { Nil } from '../objects/kinds';
import type { DiffOp, DiffOptions, PatchHunk, PatchOptions, StringDiff } from './diff-formats';

export const dmp = new DiffMatchPatch();

export function diffString(
  newText: string | Nil,
  oldText: string | Nil,
  options?: DiffOptions,
): StringDiff {
  const [before, after] = [oldText ?? '', newText ?? ''];
  return before && after && before !== after && options?.mode !== 'whole'
    ? cleanup(dmp.diff_main(before, after) as StringDiff, options)
    : replaceWhole(before, after);
}

function replaceWhole(before: string, after: string): StringDiff {
  const diff: StringDiff =
    before === after
      ? [[0, before]]
      : [
          [-1, before],
          [1, after],
        ];
  return diff.filter(([, text]) => text);
}

/** A tidied copy of the diff. */
export function cleanup(diff: StringDiff, options?: DiffOptions): StringDiff {
  const copy: StringDiff = diff.map(([op, text]) => [op, text]);
  if (options?.mode === 'efficiency') dmp.diff_cleanupEfficiency(copy);
  else if (options?.mode !== 'none') dmp.diff_cleanupSemantic(copy);
  return copy;
}

/** The diff that leads back from the new text to the old one. */
export function reverse(diff: StringDiff | Nil): StringDiff {
  return (diff ?? []).map(([op, text]) => [(0 - op) as DiffOp, text]);
}

/** Applies a diff, also to a text that has drifted a little. Fails if a change finds no place. */
export function patchString(text: string, diff: StringDiff, options?: PatchOptions): string {
  return applyDiff(text, diff, options);
}

/** `stored` is the diff that a failure names, where `diff` was derived from it. */
export function applyDiff(
  text: string,
  diff: StringDiff,
  options?: PatchOptions,
  stored = diff,
): string {
  // The library's typings give the constructor of a hunk where they mean a hunk.
  const hunks = dmp.patch_make(diff) as unknown as PatchHunk[];
  const outcome = dmp.patch_apply((options?.interceptor?.(hunks) ?? hunks) as never, text);
  const [patched, placed] = outcome;
  if (placed.every(Boolean)) return patched;
  throw new Error(`Failed to apply patch: ${JSON.stringify(stored)} ${JSON.stringify(outcome)}`);
}
