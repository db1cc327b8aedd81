import {
  ALL_ZONES,
  type Deck,
  type DeckDiff,
  DeckPatch,
  type DeckZone,
  getZoneCountDeck,
  getZoneName,
} from '#decks/core';
import { Arrays, type Nil } from '#util';

/** Copies that were added and removed, and entries of which only the details changed. */
export interface ZoneChangeStats {
  added: number;
  removed: number;
  changed: number;
  total: number;
}

export interface DeckConflictDetails {
  stats: Record<DeckZone, ZoneChangeStats>;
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
  const parts = Object.keys(diff ?? {});
  const zones = ALL_ZONES.filter((zone) => diff?.[zone]?.length);

  const changes: Record<string, number> = diff ? { total: parts.length } : {};
  for (const part of parts) {
    const zone = ALL_ZONES.find((one) => one === part);
    if (zone) changes[shortName(zone)] = diff?.[zone]?.length ?? 0;
    else changes[part] = 1;
  }

  const stats = {
    main: statsOf(diff?.main),
    sb: statsOf(diff?.sb),
    maybe: statsOf(diff?.maybe),
    command: statsOf(diff?.command),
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

function statsOf(entries: readonly { quantity?: number }[] = []): ZoneChangeStats {
  const differences = entries.map(({ quantity }) => quantity ?? 0);
  const added = Arrays.sum(differences.filter((difference) => difference > 0));
  const removed = Math.abs(Arrays.sum(differences.filter((difference) => difference < 0)));
  const changed = differences.filter((difference) => !difference).length;
  return { added, removed, changed, total: added + removed + changed };
}
