import { Arrays, createDictionary, Sort } from '#util';
import type { CardCoordinate } from '../card-lists';
import {
  ALL_ZONES,
  type DeckCard,
  type DeckViolation,
  type DeckZone,
  type PopulatedDeckCard,
} from '../records';
import { getViolations } from '../rules';

export type ByZone<T> = Record<DeckZone, T>;

export type ZoneCoordinate = CardCoordinate & { zone: DeckZone };

export function mapZones<From, To>(
  zones: ByZone<From>,
  read: (value: From, zone: DeckZone) => To,
): ByZone<To> {
  return Object.fromEntries(ALL_ZONES.map((zone) => [zone, read(zones[zone], zone)])) as ByZone<To>;
}

/** The four lists alone. */
export function zonesOf<Entry>(deck: ByZone<Entry[]>): ByZone<Entry[]> {
  return mapZones(deck, (entries) => entries);
}

export function haveSameZones(a: ByZone<unknown>, b: ByZone<unknown>): boolean {
  return ALL_ZONES.every((zone) => a[zone] === b[zone]);
}

/** Whether the zones differ at most in quantities and details, as they do after most edits. */
export function haveSameEntries<Entry extends DeckCard>(
  a: ByZone<Entry[]>,
  b: ByZone<Entry[]>,
  isSame: (one: Entry, other: Entry) => boolean = isSamePlace,
): boolean {
  return ALL_ZONES.every(
    (zone) =>
      a[zone].length === b[zone].length &&
      a[zone].every((entry, index) => isSame(entry, b[zone][index]!)),
  );
}

function isSamePlace(a: DeckCard, b: DeckCard): boolean {
  return a.id === b.id && a.oracle_id === b.oracle_id && a.refId === b.refId;
}

/** Where each entry stands, in an order that doesn't depend on that of the lists. */
export function getZoneCoordinates(zones: ByZone<DeckCard[]>): ZoneCoordinate[] {
  const coordinates = ALL_ZONES.flatMap((zone) =>
    zones[zone].map(({ oracle_id, id, refId }) => ({ oracle_id, id, refId, zone })),
  );
  return Sort.asc(coordinates, ['oracle_id', 'id', 'zone', 'refId']);
}

/** The violation messages by zone and oracle id, each once. Cards without problems have no key. */
export function getViolationsMaps(
  violations: readonly DeckViolation[],
  zones: ByZone<PopulatedDeckCard[]>,
): ByZone<Record<string, DeckViolation[]>> {
  return mapZones(zones, (entries, zone) => {
    const byCard = createDictionary<DeckViolation[]>();
    for (const entry of entries) {
      const found = getViolations(violations, zone, entry);
      if (found.length) byCard[entry.oracle_id] = Arrays.uniqueValuesByKey(found, 'message');
    }
    return byCard;
  });
}
