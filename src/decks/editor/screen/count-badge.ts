import type { ZoneSegment } from '#decks/core';

/**
 * The badge on a zone's tab: none while the count is just what the format asks for, "danger" where
 * it breaks a limit, and "primary" where it merely differs from one. A limit of 0 is no limit.
 */
export function countBadge(
  { min = 0, max = 0 }: ZoneSegment,
  count: number,
): 'danger' | 'primary' | null {
  if ((min && count > min) || (max && count < max)) return 'primary';
  return (min && count < min) || (max && count > max) ? 'danger' : null;
}
