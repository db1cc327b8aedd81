/** The finishes, in the order of preference when one must be picked. */
export const FINISHES = ['nonfoil', 'foil', 'etched'] as const;
export type Finish = (typeof FINISHES)[number];

/** The rarities from lowest to highest. */
export const RARITIES = ['common', 'uncommon', 'rare', 'mythic', 'special'] as const;
export type Rarity = (typeof RARITIES)[number];

/** A known word, or any other: the catalogue grows new ones faster than the application does. */
type OrOther<Known extends string> = Known | (string & {});

export type CardRarity = OrOther<Rarity>;

export type CardGame = OrOther<'paper' | 'arena' | 'mtgo'>;

export type CardLegality = 'legal' | 'not_legal' | 'restricted' | 'banned';

export type CardImageKey = 'small' | 'normal' | 'large' | 'png' | 'art_crop' | 'border_crop';

export type CardLayout = OrOther<
  | 'adventure'
  | 'art_series'
  | 'augment'
  | 'battle'
  | 'class'
  | 'double_faced_token'
  | 'emblem'
  | 'flip'
  | 'host'
  | 'leveler'
  | 'meld'
  | 'modal_dfc'
  | 'normal'
  | 'planar'
  | 'reversible_card'
  | 'saga'
  | 'scheme'
  | 'split'
  | 'token'
  | 'transform'
  | 'vanguard'
>;
