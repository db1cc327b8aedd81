/*
 * Counts a deck's cards by zone, by type or by single card, and derives a label and an average
 * from them. Entries reach the counts in two ways: `countCards`, `countEntries` and
 * `getTotalQuantity` read chosen zones of a deck through `sumOverZones`, while `getZoneCount`
 * makes one pass over a list whose entries carry their own `zone`. Quantities are added up except
 * in `countEntries`, which takes the length of the lists.
 */
import { map, type Observable } from 'rxjs';
import {
  cardIsToken,
  cardIsType,
  cardIsTypes,
  type CardLike,
  getAverageCMC,
  type TypeFilters,
} from '#cards/core/pure';
import { Arrays, equal, type Nil, Numbers, shareDistinct } from '#util';
import { type DeckLike, type DeckZone, type DeckZoneKey, zoneOf } from '../records';
import { type CombinedZonesOptions, getCombinedZones, type ZoneSelection } from './combined-zones';
import { isMainOnlyDeck } from './deck-formats';
import { getZoneName } from './deck-names';

export type ZoneCounts = Record<DeckZone, number> & { total?: number };

export interface ZoneCountOptions {
  /** Adds the sum of the four zones. */
  total?: boolean;
}

export interface CountedZones {
  /** Main deck and sideboard by default. */
  zones?: ZoneSelection;
}

type Entries = readonly (CardLike | Nil)[] | Nil;

/** The zones whose cards are brought to a game. */
export const PLAYED_ZONES = ['main', 'sb'] as const;

export function countZone(entries: Entries, property = 'quantity'): number {
  return Arrays.sum(entries, property);
}

export function countCards(deck: DeckLike | Nil, options?: CountedZones): number {
  return sumOverZones(options, (zone) => countZone(deck?.[zone]));
}

/**
 * An entry with a quantity of 4 adds 1 here, but 4 in `countCards`.
 */
export function countEntries(deck: DeckLike | Nil, options?: CountedZones): number {
  return sumOverZones(options, (zone) => zoneOf(deck, zone).length);
}

export function hasCards(deck: DeckLike | Nil, options?: CountedZones): boolean {
  return countCards(deck, options) > 0;
}

/** Counts entries by the `zone` that they carry. */
export function getZoneCount(entries: Entries, options?: ZoneCountOptions): ZoneCounts {
  const counts = { main: 0, sb: 0, command: 0, maybe: 0 };
  for (const entry of entries ?? []) {
    // Skips nil entries and unknown zones. `Object.hasOwn` also keeps out a zone named like an
    // inherited property, such as "constructor", which a plain lookup would find.
    if (entry?.zone && Object.hasOwn(counts, entry.zone)) {
      counts[entry.zone as DeckZone] += Numbers.ensureInteger(entry.quantity);
    }
  }
  // The sum is taken before `total` joins the record, so it can't count itself. It includes the
  // ideas: 60 main, 15 sideboard and 5 ideas give 80.
  return options?.total ? { ...counts, total: Arrays.sum(Object.values(counts)) } : counts;
}

export function getZoneCountDeck(
  deck: DeckLike | Nil,
  options?: ZoneCountOptions & CombinedZonesOptions,
): ZoneCounts {
  return getZoneCount(getCombinedZones(deck, options), options);
}

export function getZoneCounts$(
  entries$: Observable<Entries>,
  options?: ZoneCountOptions,
): Observable<ZoneCounts> {
  // Each count is a new object, so `equal` has to compare the contents; by reference, unchanged
  // counts would pass as a change.
  return entries$.pipe(
    map((entries) => getZoneCount(entries, options)),
    shareDistinct<ZoneCounts>(equal),
  );
}

export function getZoneCountType(entries: Entries, types: TypeFilters): number {
  return countZone(entries?.filter((entry) => cardIsTypes(entry, types)));
}

/** The quantity of the zone's last entry of the card. */
export function getZoneQuantity(
  deck: DeckLike | Nil,
  zone: DeckZoneKey,
  card: CardLike | Nil,
): number {
  // Entries are matched by `oracle_id`, so the printing plays no part. Without a card none match.
  const entries = zoneOf(deck, zone).filter((entry) => card && entry?.oracle_id === card.oracle_id);
  return Numbers.ensureInteger(entries.at(-1)?.quantity);
}

export function getTotalQuantity(
  deck: DeckLike | Nil,
  card: CardLike | Nil,
  options?: CountedZones,
): number {
  // With 3 copies in the main deck and 1 in the sideboard, the default zones give 4.
  return sumOverZones(options, (zone) => getZoneQuantity(deck, zone, card));
}

/** "60 / 15" or "99 cards"; with labels "60 Main / 15 Sideboard" or "99 Main". */
export function getZoneCountLabel(
  deck: DeckLike | Nil,
  { counts, labels }: { counts?: Partial<ZoneCounts> | Nil; labels?: boolean } = {},
): string {
  // A given count wins even when it is 0; a zone that `counts` lacks is counted from the deck.
  const countOf = (zone: DeckZone) => counts?.[zone] ?? countZone(deck?.[zone]);
  const describe = (zone: DeckZone) =>
    labels ? `${countOf(zone)} ${getZoneName(zone)}` : `${countOf(zone)}`;
  if (!isMainOnlyDeck(deck)) return `${describe('main')} / ${describe('sb')}`;
  if (labels) return describe('main');
  return `${describe('main')} ${countOf('main') === 1 ? 'card' : 'cards'}`;
}

/** The mean mana value of a populated main deck, without its lands and tokens. */
export function getDeckAverageCMC(deck: DeckLike | Nil): number {
  const isSpell = (entry: CardLike) =>
    !cardIsToken(entry) &&
    !cardIsType(entry, 'Land', { face: Numbers.ensureInteger(entry?.details?.face) });
  return getAverageCMC(zoneOf(deck, 'main').filter(isSpell));
}

function sumOverZones(
  options: CountedZones | undefined,
  count: (zone: DeckZoneKey) => number,
): number {
  // The default replaces only nil zones, so an empty list stays empty.
  return Arrays.sum(Arrays.arrayify<DeckZoneKey>(options?.zones ?? PLAYED_ZONES).map(count));
}
