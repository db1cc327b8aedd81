import type { CardDetails, CardIndex, CardListCard } from '#cards/core/pure';
import type { FeaturedCard } from '#decks/core/pure';

export const BINDER_TYPES = {
  custom: 'custom',
  haves: 'haves',
  trades: 'trades',
  wants: 'wants',
} as const;

export type BinderType = keyof typeof BINDER_TYPES;

export const BINDER_TYPE_KEYS: readonly BinderType[] = ['custom', 'haves', 'trades', 'wants'];

export interface BinderEntryDetails extends CardDetails {
  /** A price set by the user. Like `percentAdjust`, it occurs only in the binders of a trade. */
  customPrice?: number;
  percentAdjust?: number;
}

/** Copies of one printing that are alike. Where the entry stands in `cards` names the printing. */
export interface BinderEntry {
  /** Unique within its binder. Only damaged entries lack it. */
  refId?: string;
  /** 1 or more in a stored binder. */
  quantity: number;
  details?: BinderEntryDetails;
  /** The legacy flag that older entries have in place of `finish`. */
  foil?: boolean;
  /** Entries that came from a flat list repeat their keys. Where the two differ, the keys hold. */
  id?: string;
  oracle_id?: string;
}

/** An entry outside its binder, with the keys under which it stood. */
export type Listed<Entry = BinderEntry> = Entry & { id: string; oracle_id: string };

/** An entry joined with its card record. It is for display, and is never stored. */
export type PopulatedBinderEntry = CardListCard & BinderEntry;

export interface Binder<Entry extends BinderEntry = BinderEntry> {
  id: string;
  name?: string;
  description?: string;
  notes?: string;
  type?: BinderType | 'arena';
  /** A built-in binder cannot be deleted. */
  builtin?: boolean;
  private?: boolean;
  /** Whether the entries count as owned or wanted. They do unless this is `false`. */
  inventoryEnabled?: boolean;
  tags?: string[];
  featuredCard?: FeaturedCard | null;
  icon?: { id: string } | null;

  cards: CardIndex<Entry>;
  /** The sum of the entries' quantities. */
  totalCards?: number;
  /** The binder's value in US dollars, at the user's price point. */
  value?: number;

  version?: number;
  created?: Date | string;
  updated?: Date | string;
  /** The kind of record: "user" once saved, or "trade", "arena", "404". */
  source?: string;
  /** The owner: a user, a trade, or an account of Arena. */
  sourceId?: string;
  checksum?: string;
}

export type PopulatedBinder = Binder<PopulatedBinderEntry> & {
  featuredCard?: CardListCard | null;
};

/** A partial binder. The rule functions take this type and have defaults for missing fields. */
export type BinderLike<Entry extends BinderEntry = BinderEntry> = Partial<Binder<Entry>>;

/** The entries that are selected in the binder view, with how many copies of each. */
export type BinderSelection = CardIndex<SelectionEntry>;

export type SelectionEntry = Pick<BinderEntry, 'refId' | 'quantity'>;

/** A binder's value on one day, by price point. */
export interface BinderPricePoint {
  date: string;
  market?: number;
  [point: string]: string | number | undefined;
}

export type BinderPriceTrends = Record<'daily' | 'weekly' | 'monthly', BinderPricePoint[]>;
