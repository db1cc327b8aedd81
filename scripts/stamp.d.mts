/**
 * Types the stamp helpers; `runAndStamp` resolves to the very result type that its work gives.
 */
export function fingerprint(
  globs: string[],
  options?: { exclude?: string[]; extra?: string },
): string;

export function isStamped(stamp: string, sources: string): boolean;

export function runAndStamp<Result extends { ok: boolean }>(
  stamp: string,
  sources: string,
  work: () => Promise<Result>,
): Promise<Result>;
