import type { CardLike } from '#cards/core';
import type { Nil } from '#util';

/** A list of cards with its selection. The entries hold little more than what names them. */
export interface CardListState {
  id: string;
  /** The field that tells entries apart. */
  prop?: keyof CardLike;
  cards?: readonly CardLike[];
  /** -1 or absent while nothing is selected. */
  activeIndex?: number;
  activeCard?: CardLike | null;
  /** The last selection, which outlasts its clearing. */
  lastIndex?: number;
  lastCard?: CardLike;
  /** Where the selected entry stood until it was removed. The arrow keys go on from there. */
  gap?: number;
}

export interface CardListCursor {
  index: number;
  item: CardLike | Nil;
}

export interface CardListWithCursor extends CardListState {
  cursor: CardListCursor;
}

export function withCursor(list: CardListState | Nil): CardListWithCursor | null {
  if (!list) return null;
  const index = list.activeIndex ?? -1;
  return { ...list, cursor: { index, item: list.activeCard ?? list.cards?.[index] } };
}

/** The position of the entry whose field has this value; -1 for a missing value too. */
export function indexByField(
  cards: readonly CardLike[] | Nil,
  field: keyof CardLike,
  value: unknown,
): number {
  return value == null || !cards ? -1 : cards.findIndex((card) => card[field] === value);
}

/** A list after a change. The selection stays on its entry, wherever new cards put that. */
export function mergeList(stored: CardListState | undefined, change: CardListState): CardListState {
  const list = { ...stored, ...change, gap: gapAfter(stored, change) };
  const index = stored ? selectedAfter(stored, change) : change.activeIndex;
  if (index === undefined) return list;

  if (index >= 0 && !stored) return list;
  const card = list.cards?.[index];
  return card
    ? { ...list, activeIndex: index, activeCard: card, lastIndex: index, lastCard: card, gap: -1 }
    : { ...list, activeIndex: -1, activeCard: null };
}

function selectedAfter(stored: CardListState, change: CardListState): number | undefined {
  const { cards, prop = 'id', activeIndex = stored.activeIndex } = change;
  if (!cards || (change.activeIndex ?? -1) >= 0) return activeIndex;

  const before = stored.cards ?? [];
  const anchor = change.activeCard ?? stored.lastCard;
  if (!anchor) return Math.abs(cards.length - before.length) > 1 ? -1 : activeIndex;

  const found = nearestByField(cards, prop, anchor[prop], stored.lastIndex);
  if (found >= 0) return found;
  const isReplacedInPlace =
    cards.length === before.length &&
    before.every((entry, index) => {
      const counterpart = index === stored.activeIndex ? stored.activeCard : cards[index];
      return entry[prop] === counterpart?.[prop];
    });
  return isReplacedInPlace ? (stored.activeIndex ?? -1) : -1;
}

/** One entry can stand in a list several times, as in the groups of a deck's tags. */
function nearestByField(
  cards: readonly CardLike[],
  field: keyof CardLike,
  value: unknown,
  place = 0,
): number {
  const distanceTo = (index: number) => (index < 0 ? Infinity : Math.abs(index - place));
  return cards.reduce(
    (nearest, card, index) =>
      value != null && card[field] === value && distanceTo(index) < distanceTo(nearest)
        ? index
        : nearest,
    -1,
  );
}

function gapAfter(
  stored: CardListState | undefined,
  { cards, prop = 'id' }: CardListState,
): number {
  const { activeIndex = -1, activeCard, gap = -1 } = stored ?? {};
  if (!cards) return gap;
  const before = stored?.cards?.length ?? 0;
  if (cards.length === before) return gap;
  const isRemoved = activeCard && indexByField(cards, prop, activeCard[prop]) < 0;
  return isRemoved && cards.length && cards.length < before ? activeIndex : -1;
}
