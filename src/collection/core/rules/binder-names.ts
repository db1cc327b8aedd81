/*
 * Gives the words shown for a binder's name and type, and compares types without regard to case or
 * outer spaces.
 */
import type { Nil } from '#util';

export const UNNAMED_BINDER = 'Un-named Binder';

const TYPE_DESCRIPTIONS = new Map([
  ['arena', 'collected'],
  ['haves', 'collected'],
  ['trades', 'for trade'],
  ['wants', 'wanted'],
]);

export function getBinderName(binder: { name?: string | Nil } | Nil): string {
  // A blank name counts as missing, but other names come back untrimmed.
  return binder?.name?.trim() ? binder.name : UNNAMED_BINDER;
}

/** The word behind a count: "12 wanted". */
export function getTypeDescription(type: string | Nil): string {
  return type ? (TYPE_DESCRIPTIONS.get(type) ?? type) : 'cards';
}

export function isBinderType(
  binder: { type?: string | Nil } | Nil,
  types: string | Nil | readonly (string | Nil)[],
): boolean {
  if (typeof binder?.type !== 'string') return false;
  const own = binder.type.trim().toLowerCase();
  // A missing entry in types matches nothing.
  return [types].flat().some((type) => type?.trim().toLowerCase() === own);
}
