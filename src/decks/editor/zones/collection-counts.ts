import type { CollectionIndexTotals } from '#collection/core';

/** How an entry's card stands in the user's collection. */
export interface EntryCollectionCounts {
  /** The setting that shows missing cards. */
  enabled: boolean;
  missing: number;
  wanted: number;
  /** The copies in other decks that count as inventory. */
  used: number;
  /** The copies in binders. */
  collected: CollectionIndexTotals | null;
  decks: CollectionIndexTotals;
  /** This deck counts as inventory, or another one has copies that this one lacks. */
  inventory: boolean;
}

/** The tints of the quantity badge. `type` is the entry's inventory type. */
export function quantityMarks(counts: EntryCollectionCounts, type: string | undefined) {
  const inBinders = counts.collected?.havesTotal ?? 0;
  return {
    isCollected: inBinders > 0 || type === 'custom',
    isMissing: counts.missing > 0,
    isWanted: counts.wanted > 0 || type === 'wants',
    isCustom: counts.inventory && type !== 'custom' && inBinders + counts.decks.havesTotal > 0,
  };
}

/** The parts of the tooltip's sentences that depend on the deck. */
export function explanationTexts(counts: EntryCollectionCounts, type: string | undefined) {
  const { missing, used, inventory } = counts;
  const [inBinders, inDecks] = [counts.collected?.havesTotal ?? 0, counts.decks.havesTotal];
  const elsewhere = inBinders + inDecks;
  const isHeld = !type || type === 'haves';
  const holders = [inDecks && 'decks', inBinders && 'binders'].filter(Boolean).join(' and ');
  const searched = isHeld || elsewhere ? 'binders' : 'decks or binders';
  const ownCopies = 'This deck has copies of';
  return {
    suffix: missing ? `to build this deck${used ? ' without swapping cards' : ''}` : '',
    suffixAll:
      inventory && elsewhere
        ? `You have ${elsewhere}${missing ? '' : ' more'} in other ${holders}.`
        : '',
    prefixEnoughOwned: inventory ? ownCopies : 'You have enough copies of',
    prefixNoneOwned: inventory && isHeld ? ownCopies : null,
    suffixNoneOwned: (inventory ? !isHeld : used > 0) ? `in your ${searched}` : '',
  };
}
