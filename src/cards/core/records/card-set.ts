export interface CardSet {
  code: string;
  name: string;
  /** Such as "core", "expansion" or "promo". */
  type?: string;
  released?: string;
  card_count?: number;
  /** The set that a subset belongs to. */
  parent_set_code?: string;
  digital_only?: boolean;
  foil_only?: boolean;
}
