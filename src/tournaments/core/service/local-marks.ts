import { equal } from '#util';
import { stampChanges } from '../rules';
import type { Tournament } from '../tournament';

export function isDirty({ dirty, deleted }: Tournament): boolean {
  return !!dirty || !!deleted;
}

/** The copy after a change of `before` on this device. */
export function edited(tourney: Tournament, before?: Tournament): Tournament {
  const updated = timeAfter(before);
  const known = before && (before.known ?? baseOf(before));
  return {
    ...stampChanges(before, tourney, updated),
    updated,
    dirty: true,
    edits: [...(tourney.edits ?? []), updated],
    ...(known && { known }),
  };
}

/** The copy that was joined from this device's and the back end's, which is still to be sent. */
export function unsentJoin(joined: Tournament, own: Tournament, other: Tournament): Tournament {
  const updated = timeAfter(own, other);
  return basedOn(other, {
    ...joined,
    saves: own.saves,
    updated,
    edits: [...(own.edits ?? []), updated],
  });
}

/** The unsent copy as one that follows on the back end's present one. */
export function basedOn(present: Tournament, tourney: Tournament): Tournament {
  // Above both counts: after an older backup was restored, other devices may hold a higher one.
  const saves = Math.max(tourney.saves ?? 0, present.saves ?? 0);
  return { ...tourney, saves, dirty: true, known: baseOf(present) };
}

/** The `known` part of a copy that is based on this one. */
export function baseOf({ updated, rounds }: Tournament): Tournament['known'] {
  return { updated, rounds };
}

/** The tournament without what only concerns this device's copy. */
export function withoutMarks({
  dirty: _dirty,
  edits: _edits,
  known: _known,
  ...tourney
}: Tournament): Tournament {
  return tourney;
}

/** Whether two copies say the same of the tournament, whatever has been saved of it. */
export function isSameCopy(a: Tournament | undefined, b: Tournament | undefined): boolean {
  return a === b || (!!a && !!b && equal(contentOf(a), contentOf(b)));
}

/** Now, or later if a device whose clock is ahead has made the last change. */
function timeAfter(...copies: (Tournament | undefined)[]): string {
  const times = copies.map((copy) => (Date.parse(copy?.updated ?? '') || 0) + 1);
  return new Date(Math.max(Date.now(), ...times)).toISOString();
}

function contentOf(tourney: Tournament): Tournament {
  const { saves: _saves, ...content } = withoutMarks(tourney);
  return content;
}
