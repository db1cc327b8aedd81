export type ScoreClass = 'small' | 'medium' | 'large' | 'huge' | 'massive';

const CLASS_LIMITS: readonly [below: number, ScoreClass][] = [
  [100, 'small'],
  [1000, 'medium'],
  [10_000, 'large'],
  [1_000_000, 'huge'],
];

/** A score in short, with the class that colours it: -1500 is "-2k" and "large". */
export function shownScore(score: number): { text: string; scoreClass: ScoreClass } {
  const size = Math.abs(score);
  const [unit, suffix] = size < 1000 ? [1, ''] : size < 1_000_000 ? [1000, 'k'] : [1_000_000, 'm'];
  return {
    // Rounding the size takes halves away from zero on both sides.
    text: `${Math.sign(score) * Math.round(size / unit)}${suffix}`,
    scoreClass: CLASS_LIMITS.find(([below]) => size < below)?.[1] ?? 'massive',
  };
}
