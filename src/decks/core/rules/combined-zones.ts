import { map, type Observable, of } from 'rxjs';
import {
  type CardFace,
  cardHasPropertyValue,
  cardIsTypeProperty,
  type CardLike,
  type TypeWords,
} from '#cards/core/pure';
import { Arrays, type Nil, Numbers } from '#util';
import { ALL_ZONES, type DeckCard, type DeckLike, type DeckZoneKey, zoneOf } from '../records';

/** A copy of an entry that says where it came from. */
export type Zoned<Entry = DeckCard> = Entry & { zone: DeckZoneKey | 'featuredCard' };

export type ZoneSelection = DeckZoneKey | readonly DeckZoneKey[] | Nil;

export interface CombinedZonesOptions<Entry = DeckCard> {
  /** The zones to combine. Defaults to all but the tokens. */
  zones?: ZoneSelection;
  /** Takes the place of the usual test, which asks for a printing and at least one copy. */
  filter?: (entry: Entry, zone: DeckZoneKey) => unknown;
  /** Appends the deck's icon, with the quantity 0. */
  includeFeaturedCard?: boolean;
}

/** Whether the entry names a printing, and holds at least one copy of it. */
export function isCountedEntry(entry: CardLike | Nil): boolean {
  return !!entry?.id && Numbers.ensureInteger(entry.quantity) > 0;
}

export function getCombinedZonesOpts<Entry extends DeckCard>(
  options?: CombinedZonesOptions<Entry>,
) {
  const zones: readonly DeckZoneKey[] = Arrays.arrayify(options?.zones || []);
  return {
    zones: zones.length ? zones : ALL_ZONES,
    filter: options?.filter ?? isCountedEntry,
    includeFeaturedCard: !!options?.includeFeaturedCard,
  } satisfies CombinedZonesOptions<Entry>;
}

export function getZoneFiltered<Entry extends DeckCard>(
  deck: DeckLike<Entry> | Nil,
  zone: DeckZoneKey,
  filter: CombinedZonesOptions<NoInfer<Entry>>['filter'] = isCountedEntry,
): Zoned<Entry>[] {
  const entries = zoneOf(deck, zone).filter((entry) => entry && filter(entry, zone));
  // Not a spread, which the build turns into a helper that is slow for whole cards.
  return entries.map((entry) => Object.assign({}, entry, { zone }));
}

/** The entries of several zones in one list. */
export function getCombinedZones<Entry extends DeckCard = DeckCard>(
  deck: DeckLike<Entry> | Nil,
  options?: CombinedZonesOptions<NoInfer<Entry>>,
): Zoned<Entry>[] {
  const { zones, filter, includeFeaturedCard } = getCombinedZonesOpts(options);
  const entries = zones.flatMap((zone) => getZoneFiltered(deck, zone, filter));
  if (includeFeaturedCard && deck?.featuredCard?.id) {
    // The icon is populated along with the entries, so it is of their kind.
    entries.push({ ...deck.featuredCard, zone: 'featuredCard', quantity: 0 } as Zoned<Entry>);
  }
  return entries;
}

export function getCombinedZones$<Entry extends DeckCard = DeckCard>(
  deck$: Observable<DeckLike<Entry> | Nil> | Nil,
  options?: CombinedZonesOptions<NoInfer<Entry>>,
): Observable<Zoned<Entry>[]> {
  return deck$?.pipe(map((deck) => getCombinedZones(deck, options))) ?? of([]);
}

export function getCombinedZonesOfProp<Entry extends DeckCard>(
  deck: DeckLike<Entry> | Nil,
  property: string,
  values: unknown,
  options?: CombinedZonesOptions<NoInfer<Entry>>,
): Zoned<Entry>[] {
  return combineWhere(deck, (entry) => cardHasPropertyValue(entry, property, values), options);
}

/** `property` is a list of type words that faces have, such as "types" or "subtypes". */
export function getCombinedZonesOfType<Entry extends DeckCard>(
  deck: DeckLike<Entry> | Nil,
  property: string,
  includes: TypeWords,
  options?: CombinedZonesOptions<NoInfer<Entry>>,
): Zoned<Entry>[] {
  const faceProperty = property.toLowerCase() as keyof CardFace;
  return combineWhere(
    deck,
    (entry) => cardIsTypeProperty(entry, faceProperty, { includes }),
    options,
  );
}

export function isDeckEmpty(deck: DeckLike | Nil, zones?: ZoneSelection): boolean {
  return !getCombinedZones(deck, { zones }).length;
}

export function isPopulated(deck: DeckLike | Nil): boolean {
  const entries: CardLike[] = getCombinedZones(deck);
  return entries.length > 0 && entries.every((entry) => entry.card_faces && entry.prices);
}

function combineWhere<Entry extends DeckCard>(
  deck: DeckLike<Entry> | Nil,
  test: (entry: Entry) => boolean,
  options?: CombinedZonesOptions<Entry>,
): Zoned<Entry>[] {
  const { filter } = getCombinedZonesOpts(options);
  return getCombinedZones(deck, {
    ...options,
    filter: (entry, zone) => filter(entry, zone) && test(entry),
  });
}
