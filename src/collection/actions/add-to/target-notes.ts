import type { CardRef } from '#cards/core/pure';
import { type Binder, getRefList, getRefOracleId } from '#collection/core/pure';
import { type Deck, getCombinedZones, getZoneCount, getZoneCountLabel } from '#decks/core/pure';
import type { CardListType } from './card-add-to-menu-options';

// What the pickers say about each deck or binder that cards could go to.

/** "3 matching (1 exact)": the binder's entries of the card, and of its very printing. */
export function describeInBinder(binder: Binder, card: CardRef): string {
  const matching = Object.values(getRefOracleId(binder, card)).flat().length;
  if (!matching) return 'None in binder.';
  return `${matching} matching (${getRefList(binder, card).length} exact)`;
}

/** "4 Main / 1 Sideboard". */
export function describeInDeck(deck: Deck, { oracle_id }: CardRef): string {
  const entries = getCombinedZones(deck, {
    zones: ['main', 'sb', 'command'],
    filter: (entry) => entry.oracle_id === oracle_id,
  });
  if (!entries.length) return 'None in deck.';
  return getZoneCountLabel(deck, { counts: getZoneCount(entries), labels: true });
}

/** A binder counts as inventory unless it says otherwise, and a deck only if it says so. */
export function isTracked(type: CardListType, list: Binder | Deck): boolean {
  return list.inventoryEnabled ?? type === 'binder';
}

/** Warns of a move that changes what the user counts as owned. */
export function inventoryWarning(
  isSourceTracked: boolean,
  type: CardListType,
  target: Binder | Deck,
): string | undefined {
  if (isSourceTracked === isTracked(type, target)) return undefined;
  return isSourceTracked
    ? `Selected ${type} is NOT enabled for inventory tracking. Cards will be REMOVED from your collection.`
    : `Selected ${type} is enabled for inventory tracking. Moved cards will be added to your collection.`;
}
