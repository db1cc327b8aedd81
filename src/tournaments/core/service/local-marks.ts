import { equal } from '#util';
import type { Tournament } from '../tournament';

export function isDirty({ dirty, deleted }: Tournament): boolean {
  return !!dirty || !!deleted;
}

/** The copy after a change on this device. */
export function edited(tourney: Tournament): Tournament {
  const updated = new Date().toISOString();
  return { ...tourney, updated, dirty: true, edits: [...(tourney.edits ?? []), updated] };
}

/** The tournament without what only concerns this device's copy. */
export function withoutMarks({ dirty: _dirty, edits: _edits, ...tourney }: Tournament): Tournament {
  return tourney;
}

/** Whether two copies say the same of the tournament, whatever has been saved of it. */
export function isSameCopy(a: Tournament | undefined, b: Tournament | undefined): boolean {
  return a === b || (!!a && !!b && equal(contentOf(a), contentOf(b)));
}

function contentOf(tourney: Tournament): Tournament {
  const { saves: _saves, ...content } = withoutMarks(tourney);
  return content;
}
