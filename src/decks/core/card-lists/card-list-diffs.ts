// The diff of a against b says what turns b into a. Its quantities are those of a minus those of b.

import type { CardIndex, CardLike, IndexedEntry } from '#cards/core/pure';
import type { ArrayDiff, ObjectDiff, StringDiff } from '#util';
import type { FeaturedCard } from '../records';

export interface CardDiffEntry {
  id: string;
  oracle_id: string;
  refId?: string;
  /** 0 where only the details differ. */
  quantity: number;
  /** For an entry that only one side has, this builds its details from none, whichever the side. */
  details?: ObjectDiff;
}

/** An icon with the quantity 1 if it is the new one, and -1 if it is the old one. */
export type FeaturedCardDiffEntry = CardLike & { quantity: number };

/** The difference between two decks. Unchanged fields are absent. */
export interface DeckDiff {
  main?: CardDiffEntry[];
  sb?: CardDiffEntry[];
  command?: CardDiffEntry[];
  featuredCard?: FeaturedCardDiffEntry[];
  maybe?: CardDiffEntry[];
  name?: StringDiff;
  description?: StringDiff;
  format?: StringDiff;
  notes?: StringDiff;
  rating?: StringDiff;
  tier?: StringDiff;
  tags?: ArrayDiff<string>;
  inventoryEnabled?: StringDiff;
}

/** The difference between two binders. Unchanged fields are absent. */
export interface BinderDiff {
  cards?: CardDiffEntry[];
  /** A side without an icon stands here as a bare record of the quantity 0. */
  featuredCard?: FeaturedCardDiffEntry[];
  name?: StringDiff;
  description?: StringDiff;
  tags?: ArrayDiff<string>;
  type?: StringDiff;
  inventoryEnabled?: StringDiff;
}

/** What diffs and patches know of a binder. */
export interface PatchableBinder {
  cards?: CardIndex<IndexedEntry>;
  totalCards?: number;
  featuredCard?: FeaturedCard | null;
  name?: string;
  description?: string;
  tags?: string[];
  type?: string;
  inventoryEnabled?: boolean;
}

/** One step of a deck's history. Histories are listed newest first. */
export interface DeckChange {
  id: string;
  created: string;
  /** The diff of the version that this step produced, against the one before. */
  diff: DeckDiff;
  diffVersion: number;
  version: number;
  source: string;
  /** The deck's id. */
  sourceId: string;
  checksum?: string;
  name?: string;
  description?: string;
}
