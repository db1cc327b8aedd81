import { stampChanges, timeAfter, withoutMarks } from '../rules';
import type { Tournament } from '../tournament';

export function isDirty({ dirty, deleted }: Tournament): boolean {
  return !!dirty || !!deleted;
}

/** The copy after a change of `before` on this device. */
export function edited(tourney: Tournament, before?: Tournament): Tournament {
  const updated = timeAfter(Date.now(), before);
  return { ...stampChanges(before, withoutMarks(tourney), updated), updated, dirty: true };
}
