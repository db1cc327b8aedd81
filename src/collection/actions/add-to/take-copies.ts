/*
 * Takes copies out of the list that cards leave and reports how many were really taken. Both
 * functions return a TakeCopies that gives the entry with the taken quantity, or undefined if
 * there was none. For a binder the draft changes at once; for a deck the copies are only counted,
 * and the deck itself stays as it is.
 */
import { type BinderDraft, changeQuantity, findStoredEntry } from '#collection/core';
import { ALL_ZONES, type Deck, type DeckCard, type DeckZoneKey, zoneOf } from '#decks/core/pure';
import type { Nil } from '#util';
import type { TakeCopies } from './transfer';

export function takeFromBinder(draft: BinderDraft): TakeCopies {
  return (row, quantity) => {
    const stored = findStoredEntry(draft, row);
    // A loss has a delta below 0, so -3 becomes 3 taken copies.
    const taken = stored && -changeQuantity(draft, stored, -quantity).delta;
    return stored && taken ? { ...stored, quantity: taken } : undefined;
  };
}

/** Notes the copies that are taken; `changedZones` then gives the zones without them. */
export function takeFromDeck(deck: Deck, fromZone: DeckZoneKey | Nil) {
  const zones: readonly DeckZoneKey[] = fromZone ? [fromZone] : ALL_ZONES;
  const places = zones.flatMap((zone) => zoneOf(deck, zone).map((entry) => ({ zone, entry })));
  const byCard = Map.groupBy(places, ({ entry }) => entry.oracle_id);
  const left = new Map<DeckZoneKey, Map<DeckCard, number>>();

  const take: TakeCopies = ({ oracle_id, refId }, wanted) => {
    const place = byCard.get(oracle_id)?.find(({ entry }) => (entry.refId ?? entry.id) === refId);
    if (!place) return undefined;
    const { zone, entry } = place;
    const counts = left.get(zone) ?? new Map<DeckCard, number>();
    // Counts earlier takes: of 4 copies, two requests for 3 get 3 and then 1.
    const held = counts.get(entry) ?? entry.quantity;
    const quantity = Math.min(wanted, held);
    if (quantity <= 0) return undefined;
    left.set(zone, counts.set(entry, held - quantity));
    return { ...entry, quantity };
  };

  const changedZones = (): Partial<Record<DeckZoneKey, DeckCard[]>> =>
    Object.fromEntries([...left].map(([zone, counts]) => [zone, withCounts(zone, counts)]));
  const withCounts = (zone: DeckZoneKey, counts: ReadonlyMap<DeckCard, number>) =>
    zoneOf(deck, zone).flatMap((entry) => {
      const quantity = counts.get(entry);
      // Undefined means untouched; 0 means used up, and the entry goes.
      if (quantity === undefined) return entry;
      return quantity > 0 ? { ...entry, quantity } : [];
    });
  return { take, changedZones };
}
