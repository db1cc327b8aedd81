/*
 * Finds out whether and where a deck holds a card, and merges the entries of a list by a field.
 * The lookups by card all end in `findEntry`, which picks the comparison and gives the first match
 * or null.
 */
import { type CardLike, isSameOracleCard, isSamePrintingRef } from '#cards/core/pure';
import { createDictionary, type Nil, Numbers } from '#util';
import type { EntryMatchOptions } from '../card-lists';
import {
  ALL_ZONES,
  type DeckCard,
  type DeckLike,
  type DeckZone,
  type DeckZoneKey,
  zoneOf,
} from '../records';

export function isCardInZone(
  entries: readonly CardLike[] | Nil,
  card: CardLike | Nil,
  options?: EntryMatchOptions,
): boolean {
  return findEntry(entries, card, options) !== null;
}

export function hasCard(
  deck: DeckLike | Nil,
  zone: DeckZoneKey,
  card: CardLike | Nil,
  options?: EntryMatchOptions,
): boolean {
  return isCardInZone(deck?.[zone], card, options);
}

export function getZoneCard<Entry extends DeckCard>(
  deck: DeckLike<Entry> | Nil,
  zone: DeckZoneKey,
  card: CardLike | Nil,
  options?: EntryMatchOptions,
): Entry | null {
  return findEntry(zoneOf(deck, zone), card, options);
}

/** The first zone that holds the card. */
export function getZoneKey(
  deck: DeckLike | Nil,
  card: CardLike | Nil,
  options: { default: DeckZone },
): DeckZone;
export function getZoneKey(
  deck: DeckLike | Nil,
  card: CardLike | Nil,
  options?: { default?: DeckZone },
): DeckZone | undefined;
export function getZoneKey(
  deck: DeckLike | Nil,
  card: CardLike | Nil,
  options?: { default?: DeckZone },
): DeckZone | undefined {
  // The order of `ALL_ZONES` decides for a card that is in several zones. The default steps in
  // only where no zone holds it.
  return ALL_ZONES.find((zone) => hasCard(deck, zone, card)) ?? options?.default;
}

/** For each value of the field, the last entry that has it, with the quantity of all that do. */
export function getZoneMap<Entry extends CardLike>(
  entries: readonly Entry[] | Nil,
  key: keyof Entry = 'oracle_id',
): Record<string, Entry & { quantity: number }> {
  const merged = createDictionary<Entry & { quantity: number }>();
  for (const entry of entries ?? []) {
    // An entry without a value for the field is left out, or such entries would merge under the
    // key "undefined".
    if (!entry?.[key]) continue;
    const value = String(entry[key]);
    const quantity = (merged[value]?.quantity ?? 0) + Numbers.ensureInteger(entry.quantity);
    // Entries with 2 and then 3 copies give the second one's fields with a quantity of 5. The
    // spread makes a copy, so the list's own entries keep their quantities.
    merged[value] = { ...entry, quantity };
  }
  return merged;
}

/**
 * Finds an entry. Without a comparator, an entry matches itself and a plain card any of its
 * entries.
 */
function findEntry<Entry extends CardLike>(
  entries: readonly Entry[] | Nil,
  card: CardLike | Nil,
  options?: EntryMatchOptions,
): Entry | null {
  // Comes before `card.refId` is read, and spares comparators a missing card.
  if (!card) return null;
  const matches = options?.comparator ?? (card.refId ? isSamePrintingRef : isSameOracleCard);
  return entries?.find((entry) => matches(entry, card)) ?? null;
}
