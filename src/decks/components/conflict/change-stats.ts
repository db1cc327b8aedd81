import { Arrays } from '#util';

/** Copies that were added and removed, and entries of which only the details changed. */
export type ChangeStats = Record<'added' | 'removed' | 'changed' | 'total', number>;

/** Sums up the entries of a diff, whose quantities are differences. */
export function changeStats(entries: readonly { quantity?: number }[] = []): ChangeStats {
  const differences = entries.map(({ quantity }) => quantity ?? 0);
  const added = Arrays.sum(differences.filter((difference) => difference > 0));
  const removed = Math.abs(Arrays.sum(differences.filter((difference) => difference < 0)));
  const changed = differences.filter((difference) => !difference).length;
  return { added, removed, changed, total: added + removed + changed };
}
