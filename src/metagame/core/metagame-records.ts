import type { Card, CardStats } from '#cards/core/pure';
import type { Deck, PopulatedDeck } from '#decks/core/pure';

/** Marks a record that the local back end has made up. */
interface MaybeSample {
  sample?: boolean;
}

/** One card's share in an archetype, or in the top cards of a format. */
export interface MetagameCard extends MaybeSample {
  oracle_id: string;
  name?: string;
  mana_cost?: string;
  /** The mean number of copies, which may be a fraction. */
  quantity: number;
  /** The share of the decks that play it. */
  percent: number;
}

export interface ArchetypeStats {
  /** The mean number of cards by mana value. */
  cmc?: Record<string, number>;
  /** The share in percent by colour code. */
  colors?: Record<string, number>;
  /** The mean number of cards by type. */
  types?: Record<string, number>;
}

export interface MetagameArchetype extends MaybeSample {
  id: string;
  name: string;
  /** In lower case. */
  format: string;
  colors?: string[];
  /** Its share of the format's decks. */
  percentage: number;
  /** The number of its decks. */
  instances: number;
  featuredCard?: Card;
  /** Its entries carry their card records when the request asked to populate. */
  example?: Deck;
  decks?: Deck[];
  cards?: MetagameCard[];
  details?: { events?: TournamentResult[]; stats?: ArchetypeStats };
}

export type EventSize = 'premier' | 'large' | 'medium' | 'small';

export interface ResultFinisher {
  deckId?: string;
  deckName?: string;
  /** The player. */
  name?: string;
  /** 0 or missing in a league, which has only records. */
  place?: number;
  wins?: number;
  losses?: number;
  deckColors?: string[];
  featuredCard?: { id: string };
}

/** One event and the decks that finished it. */
export interface TournamentResult extends MaybeSample {
  id: string;
  name?: string;
  date?: string;
  formats?: string[];
  size?: EventSize;
  players?: number;
  finishers?: ResultFinisher[];
}

/** `quads` are the cards that are played as four copies. */
export type TopCardsZone = Record<'top' | 'quads', MetagameCard[]>;

/** The most played cards, under the name of their format. */
export type MetagameTopCards = Partial<Record<string, Record<'main' | 'sb', TopCardsZone>>>;

export interface MetagameAllowedValues {
  /** The formats that have tournament results. */
  formats?: string[];
  formats_archetypes?: string[];
  /** The formats of the deck search. Where it is missing, `formats` stands in. */
  formats_decks?: string[];
}

/** A finishing deck, ready to be shown. */
export interface FeaturedResultDeck {
  colors: string[];
  deck: PopulatedDeck;
  /** Of its main deck and sideboard. */
  prices: CardStats;
  finisher: ResultFinisher;
  result: TournamentResult;
}
