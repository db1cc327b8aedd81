import { equal } from '#util';
import type { Tournament } from '../tournament';

export function isDirty({ dirty, deleted }: Tournament): boolean {
  return !!dirty || !!deleted;
}

export function withoutDirty({ dirty: _dirty, ...tourney }: Tournament): Tournament {
  return tourney;
}

/** Whether two copies differ in nothing but the dirty mark. */
export function isSameCopy(a: Tournament | undefined, b: Tournament | undefined): boolean {
  return a === b || (!!a && !!b && equal(withoutDirty(a), withoutDirty(b)));
}
