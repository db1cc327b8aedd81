import type { CardDetails, CardLike, CardListCard } from '#cards/core/pure';
import type { Nil } from '#util';

/** The zones that hold a deck's cards. Its tokens are kept apart, and reached only by name. */
export const ALL_ZONES = ['main', 'sb', 'command', 'maybe'] as const;

export type DeckZone = (typeof ALL_ZONES)[number];
export type DeckZoneKey = DeckZone | 'tokens';

export type DeckCardDetails = CardDetails;

/** One entry of a zone: a reference to a printing, without the card's own fields. */
export interface DeckCard {
  id: string;
  oracle_id: string;
  /** Unique within its zone. An entry without one goes by its `id`. */
  refId?: string;
  /** 1 or more in a stored deck. */
  quantity: number;
  details?: DeckCardDetails;
  /** The legacy flag that older entries have in place of `finish`. */
  foil?: boolean;
}

/** An entry joined with its card record. It is for display, and is never stored. */
export type PopulatedDeckCard = CardListCard & DeckCard;

/** The card or entry that was picked as a list's icon, with whatever fields it had then. */
export type FeaturedCard = CardLike & { id: string; oracle_id: string };

/** Where a copied deck came from, and where the chain of copies began. */
export interface DeckOrigin {
  id: string;
  version?: number;
  rootId?: string;
  rootVersion?: number;
}

export interface DeckDetails {
  /** The commander bracket that the user chose; 0 leaves it to be detected. */
  tier?: number;
  rating?: number;
  source?: DeckOrigin;
  /** The order of the card-tag groups. */
  tags?: string[];
  /** By card tag, whether its group is shown. */
  tagsEnabled?: Record<string, boolean>;
  /** The colour codes of a deck that the back end publishes. */
  colors?: string[];
  /** What a tournament deck costs, by price range, such as `{ lowest: { usd: 212.5 } }`. */
  prices?: Partial<Record<string, { usd?: number }>>;
  /** Attached by the back end. */
  stats?: { colors?: string[]; [statistic: string]: unknown };
}

export interface Deck<Entry extends DeckCard = DeckCard> {
  id: string;
  name?: string;
  description?: string;
  /** The `value` of a deck format. */
  format?: string;
  featuredCard?: FeaturedCard | null;
  private?: boolean;
  /** Whether the deck's cards count as owned. */
  inventoryEnabled?: boolean;
  tags?: string[];
  notes?: string;

  main: Entry[];
  sb: Entry[];
  /** Commanders, which are in `main` too, and companions, which are in `sb` too. */
  command: Entry[];
  /** Ideas. */
  maybe: Entry[];
  /** The token entries. They are never populated, and never part of a diff. */
  tokens?: DeckCard[];

  /** Carried as received, like `sideboardPlans`. */
  archetypes?: unknown[];
  sideboardPlans?: unknown[];
  details?: DeckDetails;

  version?: number;
  created?: Date | string;
  updated?: Date | string;
  /** The kind of record, as the back end names it: "user", "paper_tournament" and others. */
  source?: string;
  /** The owner. */
  sourceId?: string;
  checksum?: string;
  /** When this device last fetched the record. */
  queried?: Date | string;
}

export type PopulatedDeck = Deck<PopulatedDeckCard>;

/** A deck that has not been stored yet. */
export type NewDeck = Omit<Deck, 'id'> & { id?: string };

/** A partial deck. The rule functions take this type and have defaults for missing fields. */
export type DeckLike<Entry extends DeckCard = DeckCard> = Partial<Deck<Entry>>;

/** The type of the entries in a deck's zones. */
export type EntryOf<D extends DeckLike> = NonNullable<D['main']>[number];

/** The entries of a zone; none for a deck that lacks it. */
export function zoneOf<Entry extends DeckCard>(
  deck: DeckLike<Entry> | Nil,
  zone: DeckZoneKey,
): Entry[] {
  return (deck?.[zone] ?? []) as Entry[];
}
