import {
  type Card,
  type CardGroup,
  CardGrouping,
  type CardPriceSortOptions,
  type CardSet,
  type DateGroupOptions,
  getAverageCMC,
  sortByMode,
} from '#cards/core';
import { filterByQuantity, getMergedRefs, type QuantityFilterState } from '#collection/core';
import { type DateLike, Dates, type Nil, Numbers, Objects } from '#util';
import { type OwnedCopies } from '#collection/components';
import { writeDay } from './write-day';

export const SET_GROUP_MODES = [
  'none',
  'product',
  'mana value',
  'color',
  'type',
  'rarity',
  'date',
] as const;

/** `cmc` is the average mana value. */
export type SetGroup = CardGroup<Card> & { cmc: number };

/** Which groups are folded, by their titles. */
export type GroupStates = Record<string, { collapsed?: boolean }>;

export interface SetGroupOptions {
  set: CardSet;
  groupBy: string;
  sortBy: string;
  /** Dates are those of the cards' previews instead of their release. */
  isSpoiler: boolean;
  locale: string;
  prices?: CardPriceSortOptions;
}

/** The groups that hold any card, each in the chosen order. */
export function groupSetCards(cards: readonly Card[], options: SetGroupOptions): SetGroup[] {
  const { groupBy, sortBy, prices } = options;
  const date = groupBy === 'date' ? dayGroups(cards, options) : undefined;
  return CardGrouping.groupCards(cards, CardGrouping.getGroupsBy<Card>(groupBy, {}, { date }))
    .filter(({ quantity }) => quantity > 0)
    .map((group) => {
      const placed = group.cards.filter(({ set_code }) => set_code);
      return {
        ...group,
        cmc: getAverageCMC(group.cards),
        cards: sortByMode(sortBy, placed, { prices }),
      };
    });
}

/** Keeps one printing of each card whose owned copies pass the filter. */
export function filterGroupsByQuantity(
  groups: readonly SetGroup[],
  owned: OwnedCopies,
  filter: QuantityFilterState,
): SetGroup[] {
  return groups.flatMap((group) => {
    const counted = group.cards.map((card) => ({ ...card, quantity: owned.totalOf(card) }));
    const passed = filterByQuantity(counted, { ...filter, inverted: false });
    if (!passed.length) return [];
    const cards = getMergedRefs(passed);
    const cmc = getAverageCMC(cards.map((card) => ({ ...card, quantity: 1 })));
    return { ...group, cards, cmc, quantity: passed.length };
  });
}

/** Folding a group takes it out of the statistics, unless groups are days or all are folded. */
export function countedCards(
  groups: readonly SetGroup[],
  states: GroupStates,
  groupBy: string,
): Card[] {
  const open = groups.filter(({ name }) => !states[name]?.collapsed);
  return (groupBy === 'date' || !open.length ? groups : open).flatMap(({ cards }) => cards);
}

export function progressOf(cards: readonly Card[], owned: OwnedCopies) {
  const count = cards.filter((card) => owned.totalOf(card) > 0).length;
  return { count, percent: count && Numbers.percent(count, cards.length) };
}

function dayGroups(
  cards: readonly Card[],
  { set, isSpoiler, locale }: SetGroupOptions,
): DateGroupOptions {
  const prop = isSpoiler ? 'preview.previewed_at' : 'released_at';
  // Only a card's own day gives it a group, so days that no card has as its own are left out.
  const days = cards.map((card) => Dates.getDateString(Objects.get<DateLike>(card, prop)));
  const titleFn = (date: DateLike | Nil) => writeDay(date, locale, { weekday: true });
  return {
    prop,
    dates: [...new Set(days)].filter(Boolean).sort().reverse(),
    titleFn,
    catchAllTitle: titleFn(set.released) || undefined,
  };
}
