import { cardIsToken, type CardLike, getPartial, isSameOracleCard } from '#cards/core/pure';
import { type MergeOptions, type Nil, Numbers } from '#util';
import type { EntryMatchOptions } from '../card-lists';
import {
  ALL_ZONES,
  type DeckCard,
  type DeckLike,
  type DeckZoneKey,
  type EntryOf,
  zoneOf,
} from '../records';

export interface TransformedZones {
  /** The zones to transform. Defaults to all but the tokens; the others stay as they are. */
  zones?: readonly DeckZoneKey[];
}

export function filterZones<D extends DeckLike | Nil>(
  deck: D,
  predicate: ((entry: EntryOf<NonNullable<D>>, zone: DeckZoneKey) => unknown) | Nil,
): D {
  if (!deck || !predicate) return deck;
  return withZones(deck, ALL_ZONES, (entries, zone) =>
    entries.filter((entry) => predicate(entry, zone)),
  );
}

export function getNonToken<D extends DeckLike | Nil>(deck: D): D {
  return filterZones(deck, (entry) => !cardIsToken(entry));
}

export function getToken<D extends DeckLike | Nil>(deck: D): D {
  return filterZones(deck, cardIsToken);
}

export function getNonTokenCards<T extends CardLike>(entries: readonly T[] | Nil): T[] {
  return (entries ?? []).filter((entry) => !cardIsToken(entry));
}

/** Filters the deck's entries. With the option `featuredCard`, the deck's icon has to pass too. */
export function filterDeck<D extends DeckLike>(
  deck: D,
  predicate: (entry: EntryOf<D>) => unknown,
  options: TransformedZones & { featuredCard?: boolean } = {},
): D {
  const filtered = withZones(deck, options.zones, (entries) =>
    entries.filter((entry) => predicate(entry)),
  );
  const icon = options.featuredCard && iconOf(deck);
  return icon && !predicate(icon) ? { ...filtered, featuredCard: null } : filtered;
}

/** Maps the entries and the deck's icon. */
export function mapDeck<D extends DeckLike>(
  deck: D,
  mapping: (entry: EntryOf<D>) => CardLike | undefined,
  options?: TransformedZones,
): D {
  const mapped = withZones(deck, options?.zones, (entries) =>
    entries.map((entry) => mapping(entry)),
  );
  const icon = iconOf(deck);
  return icon ? { ...mapped, featuredCard: mapping(icon) } : mapped;
}

/** Keeps only the given paths of the entries and of the deck's icon. */
export function getPartialDeck<D extends DeckLike>(
  deck: D,
  paths: string | readonly string[],
  options?: TransformedZones & MergeOptions,
): D {
  return mapDeck(deck, (entry) => getPartial(entry, paths, options), options);
}

/** Joins the entries of one card that the comparator takes for the same; by default all of them. */
export function getMerged<D extends DeckLike>(
  deck: D,
  { zones, comparator = isSameOracleCard }: TransformedZones & EntryMatchOptions = {},
): D {
  return withZones(deck, zones, (entries) => {
    const byCard = new Map<string, DeckCard[]>();
    for (const entry of entries) {
      const merged = byCard.get(entry.oracle_id) ?? [];
      const quantity = Numbers.ensureInteger(entry.quantity);
      const same = merged.find((other) => comparator(other, entry));
      if (same) same.quantity += quantity;
      else byCard.set(entry.oracle_id, [...merged, { ...entry, quantity }]);
    }
    return [...byCard.values()].flat();
  });
}

function withZones<D extends DeckLike>(
  deck: D,
  zones: readonly DeckZoneKey[] | undefined,
  transform: (entries: DeckCard[], zone: DeckZoneKey) => unknown[],
): D {
  const lists = (zones ?? ALL_ZONES).map((zone) => [zone, transform(zoneOf(deck, zone), zone)]);
  return { ...deck, ...Object.fromEntries(lists) };
}

/** A copy of the icon, for callbacks that are written for entries. */
function iconOf(deck: DeckLike): DeckCard | null {
  return deck?.featuredCard?.id ? ({ ...deck.featuredCard } as DeckCard) : null;
}
