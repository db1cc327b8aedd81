/** Removed, unchanged or added. */
export type DiffOp = -1 | 0 | 1;

/** Runs of text: those not added spell the old version, and those not removed the new one. */
export type StringDiff = [op: DiffOp, text: string][];

/** The items that only the new list (1) or only the old list (-1) holds. */
export type ArrayDiff<T = unknown> = [op: 1 | -1, value: T][];

/** For each property, the diff of its JSON texts. */
export type ObjectDiff = Record<string, StringDiff>;

/** One change with its context, and its place in the old (1) and the new text (2). */
export interface PatchHunk {
  diffs: StringDiff;
  start1: number;
  start2: number;
  length1: number;
  length2: number;
}

export interface DiffOptions {
  /**
   * How the diff is tidied; "semantic", the default, suits readers. "whole" looks for nothing that
   * the texts share, which takes no time however long they are.
   */
  mode?: 'none' | 'efficiency' | 'semantic' | 'whole';
}

export interface PatchOptions {
  /** May replace the hunks before they are applied. */
  interceptor?: (hunks: PatchHunk[]) => PatchHunk[];
  /** Keeps the properties of a record that the patch leaves empty. */
  retainEmpty?: boolean;
}
