/** One side or half of a card. A card with one face carries these fields itself. */
export interface BulkCardFace {
  name: string;
  mana_cost?: string;
  cmc?: number;
  type_line?: string;
  oracle_id?: string;
  oracle_text?: string;
  flavor_name?: string;
  flavor_text?: string;
  printed_name?: string;
  colors?: string[];
  color_indicator?: string[];
  power?: string;
  toughness?: string;
  loyalty?: string;
  defense?: string;
  artist?: string;
  illustration_id?: string;
  watermark?: string;
  /** Image URLs by size: small, normal, large, png, art_crop, border_crop. */
  image_uris?: Record<string, string>;
}

export interface BulkCardPart {
  id: string;
  /** token, meld_part, meld_result or combo_piece. */
  component: string;
  name: string;
  type_line: string;
}

export type BulkPriceKey =
  'usd' | 'usd_foil' | 'usd_etched' | 'eur' | 'eur_foil' | 'eur_etched' | 'tix';

/** A printing in the public bulk card format. Older files lack much of what newer ones have. */
export interface BulkCard extends BulkCardFace {
  id: string;
  layout: string;
  set: string;
  set_name: string;
  set_id?: string;
  set_type?: string;
  /** Not part of the public format: only the sample names it. */
  parent_set_code?: string;
  collector_number: string;
  rarity: string;
  /** A calendar date. */
  released_at?: string;
  preview?: { previewed_at?: string };
  lang?: string;
  card_faces?: BulkCardFace[];
  all_parts?: BulkCardPart[];
  color_identity?: string[];
  produced_mana?: string[];
  keywords?: string[];
  /** The legality by format: legal, not_legal, restricted or banned. */
  legalities?: Record<string, string>;
  games?: string[];
  /** nonfoil, foil, etched. Older records have only the two flags. */
  finishes?: string[];
  foil?: boolean;
  nonfoil?: boolean;
  /** Decimal texts. */
  prices?: Partial<Record<BulkPriceKey, string | null>>;
  purchase_uris?: Record<string, string>;
  related_uris?: Record<string, string>;
  border_color?: string;
  frame?: string;
  frame_effects?: string[];
  promo_types?: string[];
  booster?: boolean;
  digital?: boolean;
  full_art?: boolean;
  game_changer?: boolean;
  highres_image?: boolean;
  oversized?: boolean;
  promo?: boolean;
  reprint?: boolean;
  reserved?: boolean;
  story_spotlight?: boolean;
  textless?: boolean;
  variation?: boolean;
  edhrec_rank?: number;
  arena_id?: number;
  mtgo_id?: number;
  mtgo_foil_id?: number;
  multiverse_ids?: number[];
  tcgplayer_id?: number;
  tcgplayer_etched_id?: number;
  cardmarket_id?: number;
  content_warning?: boolean;
  /** Only the sample has these: the public format keeps rulings in a file of their own. */
  rulings?: { date: string; text: string }[];
}
