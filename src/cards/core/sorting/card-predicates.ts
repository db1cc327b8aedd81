import { equal, type Nil } from '#util';
import type { CardDetails, CardLike } from '../records';

type Entry = CardLike | Nil;

/** Whether two entries are one card, by any of the three things that can tell. */
export function isSameCard(a: Entry, b: Entry): boolean {
  return (['id', 'oracle_id', 'name'] as const).some(
    (key) => a?.[key] != null && a[key] === b?.[key],
  );
}

export function isSamePrinting(a: Entry, b: Entry): boolean {
  return !!a && !!b && a.id === b.id;
}

export function isSamePrintingAndDetails(a: Entry, b: Entry): boolean {
  return isSamePrinting(a, b) && areDetailsEqual(a?.details, b?.details);
}

export function isSameOracleCard(a: Entry, b: Entry): boolean {
  return !!a && !!b && a.oracle_id === b.oracle_id;
}

/** Whether both are one entry of a list. Where only one has a `refId`, the other's `id` counts. */
export function isSameRef(a: Entry, b: Entry): boolean {
  if (!a || !b || (a.refId ?? b.refId) == null) return false;
  return (a.refId ?? a.id) === (b.refId ?? b.id);
}

export function isSamePrintingRef(a: Entry, b: Entry): boolean {
  return isSamePrinting(a, b) && isSameRef(a, b);
}

/** Compares two entries' details, ignoring `added`. Missing details equal empty details. */
export function areDetailsEqual(a: CardDetails | Nil, b: CardDetails | Nil): boolean {
  return a === b || equal({ ...a, added: null }, { ...b, added: null });
}
