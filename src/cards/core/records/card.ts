import type { CardPriceMotion, CardPrices, CardPurchaseUris } from './card-prices';
import type {
  CardGame,
  CardImageKey,
  CardLayout,
  CardLegality,
  CardRarity,
  Finish,
} from './vocabularies';

/**
 * One printing of a card, as the back end sends it. Records are shared between stores, caches and
 * pages, so they are never changed in place. A search with a narrow `select` leaves fields out.
 */
export interface Card {
  /** The printing. */
  id: string;
  /** The card, across all its printings. */
  oracle_id: string;
  /** All its oracle ids, the present one first. Absent unless it once had another. */
  all_oracle_ids?: string[];
  /** The names of several faces are joined with " // ". */
  name: string;
  /** Another name that this printing shows. */
  flavor_name?: string;
  quivane_name?: string;
  quivane_id?: string | number;
  lang?: string;
  layout?: CardLayout;

  /** The set code in lower case, such as "neo". */
  set_code?: string;
  set_name?: string;
  /** May hold letters: the back of a meld pair has a "b". */
  collector_number?: string;
  released_at?: string;
  preview?: { previewed_at?: string };
  rarity?: CardRarity;
  border_color?: string;
  promo?: boolean;
  promo_types?: string[];
  reprint?: boolean;
  /** An alternative art of another printing in the same set. */
  variation?: boolean;
  booster?: boolean;
  oversized?: boolean;
  digital?: boolean;
  reserved?: boolean;
  full_art?: boolean;
  textless?: boolean;
  story_spotlight?: boolean;
  frame?: string;
  frame_effects?: string[];
  games?: CardGame[];
  games_available?: CardGame[];
  /** The finishes in the back end's order, which is not the order of preference. */
  finishes?: Finish[];
  /** Older records have these two flags instead of `finishes`. */
  foil?: boolean;
  nonfoil?: boolean;

  /** The mana value of the card as a whole. */
  cmc?: number;
  mana_cost?: string;
  colors?: string[];
  color_identity?: string[];
  keywords?: string[];
  /** The legality by format. The keys "created" and "updated" may occur too, and are no formats. */
  legalities?: Record<string, CardLegality>;
  /** Overrides the format's limit of copies; negative means any number, and 0 no override. */
  max_quantity?: number;
  /** A card with one face has one entry. */
  card_faces?: CardFace[];
  all_parts?: CardPart[];
  rulings?: CardRuling[];
  annotations?: CardAnnotation[];
  tags?: CardTag[];

  prices?: CardPrices;
  price_motion?: CardPriceMotion;
  purchase_uris?: CardPurchaseUris;
  tcgplayer_id?: number;
  tcgplayer_etched_id?: number;
  cardkingdom_id?: number;
  cardkingdom_foil_id?: number;
  cardkingdom_etched_id?: number;
  arena_id?: number;
  mtgo_id?: number;
  mtgo_foil_id?: number;
  multiverse_ids?: number[];

  /** When the catalogue last changed the record. */
  updated?: string;
  /** When this device last received the record; null marks it as stale. */
  queried?: Date | string | number | null;
}

export interface CardFace {
  name?: string;
  /** Another name that this face of the printing shows. */
  flavor_name?: string;
  mana_cost?: string;
  cmc?: number;
  type_line?: string;
  types?: string[];
  subtypes?: string[];
  supertypes?: string[];
  /** The rules text, one ability per line. */
  oracle_text?: string;
  flavor_text?: string;
  /** The power as printed, like the next three fields: "*" and "X" occur. */
  power?: string;
  toughness?: string;
  loyalty?: string;
  defense?: string;
  color_indicator?: string[];
  artist?: string;
  watermark?: string;
  image_uris?: Partial<Record<CardImageKey, string>>;
}

/** A related card: a token or emblem that a card makes, a meld partner or a meld result. */
export interface CardPart {
  id: string;
  name: string;
  /** The relation: "token", "emblem", "meld_part", "meld_result" or another. */
  component: string;
  type_line?: string;
}

export interface CardRuling {
  date: string;
  text: string;
}

export interface CardAnnotation {
  /** "censor" is a content warning, under which the image is blurred; any other is a note. */
  type: string;
  text: string;
  links?: { label: string; url: string }[];
}

/** One of the catalogue's own tags, as opposed to those that users give their entries. */
export interface CardTag {
  id: string;
  name: string;
  group?: string;
  /** False for a tag that only serves searches. */
  visible?: boolean;
}
