import { type ChangeStats, changeStats, countChanges } from '#decks/components';
import {
  ALL_ZONES,
  type Deck,
  type DeckDiff,
  DeckPatch,
  type DeckZone,
  getZoneCountDeck,
  getZoneName,
} from '#decks/core';
import type { Nil } from '#util';

export interface DeckConflictDetails {
  stats: Record<DeckZone, ChangeStats>;
  /** The number of cards in each copy. */
  totals: { current: number; head: number };
  /** The zones that changed. */
  zones: DeckZone[];
}

export interface DeckConflictDescription {
  diff?: DeckDiff;
  /** Such as `{ name: 1, main: 3, total: 2 }`: two parts changed, and three entries in main. */
  changes: Record<string, number>;
  details: DeckConflictDetails;
}

/** How this device's deck differs from the incoming one. */
export function describeConflict(current: Deck, head: Deck | Nil): DeckConflictDescription {
  const diff = head ? DeckPatch.diff(current, head) : undefined;
  const zones = ALL_ZONES.filter((zone) => diff?.[zone]?.length);
  const names = Object.fromEntries(ALL_ZONES.map((zone) => [zone, shortName(zone)]));
  const changes = countChanges(diff, names);
  const stats = {
    main: changeStats(diff?.main),
    sb: changeStats(diff?.sb),
    maybe: changeStats(diff?.maybe),
    command: changeStats(diff?.command),
  };
  const totals = { current: totalOf(current), head: totalOf(head) };
  return { diff, changes, details: { stats, totals, zones } };
}

function shortName(zone: DeckZone): string {
  return getZoneName(zone, { style: 'short', capitalize: false });
}

function totalOf(deck: Deck | Nil): number {
  return getZoneCountDeck(deck, { total: true }).total ?? 0;
}
