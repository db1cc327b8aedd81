import type { Card } from '#cards/core/pure';

type AlwaysThere =
  | 'all_parts'
  | 'annotations'
  | 'card_faces'
  | 'cmc'
  | 'collector_number'
  | 'color_identity'
  | 'colors'
  | 'finishes'
  | 'games'
  | 'keywords'
  | 'layout'
  | 'legalities'
  | 'prices'
  | 'purchase_uris'
  | 'rarity'
  | 'rulings'
  | 'set_code'
  | 'set_name';

/** A card as the catalogue holds it. What is unknown is empty, or the client would not cache it. */
export type FullCard = Card & Required<Pick<Card, AlwaysThere>>;
