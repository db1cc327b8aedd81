import type { Nil } from '#util';

export interface RecentCard {
  id: string;
  oracle_id: string;
  name: string;
  flavor_name?: string;
  mana_cost?: string;
  card_faces?: { image_uris?: Partial<Record<string, string>> }[];
  collector_number?: string;
  set_code?: string;
}

interface RecentList {
  id: string;
  source?: string | Nil;
  sourceId?: string | Nil;
  checksum?: string | number | Nil;
  name?: string | Nil;
  featuredCard?: Partial<RecentCard> | Nil;
}

export interface RecentDeck extends RecentList {
  format?: string | Nil;
}

export interface RecentBinder extends RecentList {
  totalCards?: number | Nil;
  type?: string | Nil;
  value?: number | Nil;
}

/** The fields stored for each kind of recent item. Articles and searches are stored whole. */
export interface RecentKinds {
  article: { id: string };
  binder: RecentBinder;
  card: RecentCard;
  deck: RecentDeck;
  search: object;
}

export type RecentItemType = keyof RecentKinds;

export interface RecentItem<Type extends RecentItemType = RecentItemType> {
  id: string;
  type: Type;
  item: RecentKinds[Type];
  /** When it was last viewed. */
  updated: Date;
}

/** Recent items by kind. A kind without items has no key. */
export type RecentItemGroups = { [Type in RecentItemType]?: RecentItem<Type>[] };
