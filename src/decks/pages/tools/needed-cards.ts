import { CardGroupSorter, type CardListCard, type Finish, getSupportedFinish } from '#cards/core';
import { type BinderInventory, calculateMissingWanted, getMergedRefs } from '#collection/core';
import {
  countZone,
  getCombinedZones,
  isArenaDeck,
  PLAYED_ZONES,
  type PopulatedDeck,
  type PopulatedDeckCard,
} from '#decks/core';
import { countUnloaded } from '#decks/sharing';

export const NEED_LISTS = ['missing', 'wanted'] as const;
export type NeedList = (typeof NEED_LISTS)[number];

/** A printing with the number of copies that are needed or selected, and no detail but the finish. */
export type NeededCard = PopulatedDeckCard & { details: { finish: Finish } };
export type NeededLists = Record<NeedList, readonly NeededCard[]>;

export interface NeededCards extends NeededLists {
  /** What the Arena collection lacks. Absent unless the deck is for Arena and the user has one. */
  arena?: readonly NeededCard[];
  /** The copies that could not be counted, since their cards could not be loaded. */
  unloaded: number;
}

export const NOTHING_SELECTED: NeededLists = { missing: [], wanted: [] };

/** @param isInventory The deck owns its cards, except for the entries that are marked as wants. */
export function neededCardsOf(
  deck: PopulatedDeck,
  inventory: BinderInventory,
  isInventory: boolean,
): NeededCards {
  const all = getCombinedZones(deck, { zones: PLAYED_ZONES });
  const unowned = all.filter(({ details }) => !isInventory || details?.type === 'wants');
  const { missing, wanted } = calculateMissingWanted(inventory, unowned);
  // An empty binder without an account stands in for the collection of those who have none.
  const arena = isArenaDeck(deck) && inventory.arena?.sourceId ? inventory.arena : undefined;
  return {
    missing: toRows(missing),
    wanted: toRows(wanted),
    ...(arena && { arena: toRows(calculateMissingWanted({ haves: [arena] }, all).missing) }),
    unloaded: countUnloaded(deck, PLAYED_ZONES),
  };
}

export function countNeeded({ missing, wanted }: NeededLists): number {
  return countZone(missing) + countZone(wanted);
}

/** What the missing and the wanted copies cost together, and how many of them have no price. */
export function costOf({ missing, wanted }: NeededLists, priceOf: (card: NeededCard) => number) {
  const cards = [...missing, ...wanted];
  return {
    amount: cards.reduce((sum, card) => sum + priceOf(card) * card.quantity, 0),
    unpriced: countZone(cards.filter((card) => !priceOf(card))),
  };
}

export function toNeededCard(card: CardListCard, quantity: number, finish: Finish): NeededCard {
  const { refId: _refId, zone: _zone, ...printing } = card;
  return { ...printing, quantity, details: { finish } };
}

/** Puts a card into a list of the selection, or with `null` takes it out. Each is there once. */
export function withSelected(
  selection: NeededLists,
  list: NeedList,
  oracleId: string,
  card: NeededCard | null,
): NeededLists {
  const others = selection[list].filter(({ oracle_id }) => oracle_id !== oracleId);
  return { ...selection, [list]: card ? [...others, card] : others };
}

/** The cards for "Add to", "Buy" and "Share": by zone, and in one list with one entry for each card. */
export interface BulkCards {
  main: PopulatedDeckCard[];
  sb: PopulatedDeckCard[];
  merged: PopulatedDeckCard[];
}

/** The cards of `lists`, each in the zone of the deck's first entry of it; without lists the deck. */
export function bulkCardsOf(deck: PopulatedDeck, lists?: NeededLists): BulkCards {
  const entries = PLAYED_ZONES.flatMap((zone) => deck[zone].map((card) => ({ zone, card })));
  const pick = (sources: readonly NeededCard[]) => {
    const unused = new Map(sources.map((card) => [card.oracle_id, card]));
    return entries.flatMap(({ zone, card: { oracle_id } }) => {
      const card = unused.get(oracle_id);
      unused.delete(oracle_id);
      return card?.quantity ? { zone, card } : [];
    });
  };
  const taken = lists ? NEED_LISTS.flatMap((list) => pick(lists[list])) : entries;
  const cardsIn = (wanted: string) =>
    taken.flatMap(({ zone, card }) => (zone === wanted ? card : []));
  return {
    main: cardsIn('main'),
    sb: cardsIn('sb'),
    merged: getMergedRefs(taken.map(({ card }) => card)),
  };
}

function toRows(entries: readonly PopulatedDeckCard[]): NeededCard[] {
  const finishOf = (entry: PopulatedDeckCard) =>
    getSupportedFinish(entry, { finish: entry.details?.finish, default: 'nonfoil' });
  return CardGroupSorter.sortAlpha(entries).map((entry) =>
    toNeededCard(entry, entry.quantity, finishOf(entry)),
  );
}
