/*
 * Builds the configs for grouping by mana value, colour, name, rarity, product and date. Each
 * function merges the shared options with its own titles and tests, and prefers a sort from the
 * options where there is one. The groupings by rarity, product and date end in `withRest`, which
 * adds a group for the cards that no other takes.
 */
import { CachedDateTransform, type DateLike, Dates, Numbers, Objects, Strings } from '#util';
import { FIVE_COLORS } from '../analyzer/land-tables';
import { BASIC_COLOR_DEFINITIONS, type CardLike, type CardListCard, RARITIES } from '../records';
import type { CardGroupConfig } from './card-group';
import { CardGroupSorter } from './card-group-sorter';
import { belongsTo } from './group-cards';
import { getShownFace, isLand } from './shown-face';

export interface DateGroupOptions {
  /** The card's field that holds the date; "released_at" unless given. */
  prop?: string;
  /**
   * Each date gives one group, in this order.
   */
  dates?: readonly (DateLike | null | undefined)[];
  titleFn?(date: DateLike | null | undefined): string;
  /**
   * The title of the last group, for cards that match none of the dates; "Unknown" unless given.
   */
  catchAllTitle?: string;
  /** Applied to both dates before they are compared: to group by month, for instance. */
  transform?(date: Date | undefined): DateLike | null | undefined;
}

const TOP_MANA_VALUE = 7;
/**
 * Sets the order of the groups, with 0 after the highest.
 */
const MANA_VALUES = [1, 2, 3, 4, 5, 6, TOP_MANA_VALUE, 0];

export function getGroupsByCMC<T extends CardLike = CardListCard>(
  options: CardGroupConfig<T> = {},
  { label = 'Mana Value — ' }: { label?: string } = {},
): CardGroupConfig<T>[] {
  // Clears an `excludes` from the options, so that only the tests set below decide.
  const shared = { ...options, excludes: undefined };
  return [
    ...MANA_VALUES.map((value) => ({
      ...shared,
      title: `${label}${value}${value === TOP_MANA_VALUE ? '+' : ''}`,
      // A land without an override yields undefined here, which equals none of the values.
      includes: (card: T) => manaValueGroupOf(card) === value,
      sort: options.sort ?? CardGroupSorter.sortCMCAlpha,
    })),
    {
      ...shared,
      title: 'Lands',
      includes: isLand,
      sort: options.sort ?? CardGroupSorter.sortAlpha,
    },
  ];
}

/** A land has a place on the curve only where the user has given it a mana value. */
function manaValueGroupOf(card: CardLike): number | undefined {
  // Null stands for "no override", so that an override of 0 still counts and puts a land into the
  // 0 group.
  const override = card.details?.cmc == null ? null : Numbers.ensureInteger(card.details.cmc, null);
  if (override === null && isLand(card)) return undefined;
  const value = override ?? Numbers.ensureInteger(getShownFace(card)?.cmc ?? card.cmc);
  // Limits the value to the groups that exist: 9 becomes 7, and -1 becomes 0.
  return Math.min(Math.max(value, 0), TOP_MANA_VALUE);
}

export function getGroupsByColor<T extends CardLike = CardListCard>(
  options: CardGroupConfig<T> = {},
): CardGroupConfig<T>[] {
  const sort = options.sort ?? CardGroupSorter.sortCMCAlpha;
  // Colour is asked before type: a land with one colour goes to that colour, and only a colourless
  // one goes to the lands. That is why "Colorless" has to exclude lands.
  const groups: CardGroupConfig<T>[] = [
    ...BASIC_COLOR_DEFINITIONS.filter(({ code }) => FIVE_COLORS.includes(code)).map(
      ({ code, title }) => ({
        title,
        includes: ({ colors }: T) => colors?.length === 1 && colors[0] === code,
      }),
    ),
    { title: 'Multicolor', includes: ({ colors }) => colors && colors.length > 1 },
    { title: 'Colorless', includes: ({ colors }) => !colors?.length, excludes: isLand },
    { title: 'Lands', includes: (card) => !card.colors?.length && isLand(card) },
  ];
  // The group is spread last, so its own `excludes` survives while one from the options is
  // cleared.
  return groups.map((group) => ({ ...options, excludes: undefined, sort, ...group }));
}

export function getGroupsByName<T extends CardLike = CardListCard>(
  options: CardGroupConfig<T> = {},
): CardGroupConfig<T>[] {
  const { title = 'A - Z', sort = CardGroupSorter.sortAlpha } = options;
  // Replaces any `includes` from the options, but an `excludes` given there still applies.
  return [{ ...options, title, sort, includes: () => true }];
}

export function getGroupsByRarity<T extends CardLike = CardListCard>(
  options: CardGroupConfig<T> = {},
): CardGroupConfig<T>[] {
  // `reverse` works in place, so it needs a copy to leave the shared list of rarities as it is.
  const groups = [...RARITIES].reverse().map((rarity) => ({
    title: Strings.capitalizeFirst(rarity),
    includes: (card: T) => card.rarity === rarity,
    sort: options.sort ?? CardGroupSorter.sortCMCAlpha,
  }));
  return withRest(options, groups, 'Other');
}

export function getGroupsByProduct<T extends CardLike = CardListCard>(
  options: CardGroupConfig<T> = {},
): CardGroupConfig<T>[] {
  const borderless = (card: T) => card.border_color === 'borderless';
  const special = (card: T) => card.oversized || card.promo;
  // The tests exclude one another, so a card fits at most one of these groups. A change to one of
  // them calls for a look at the others: a promo with alternate art that is not in boosters, for
  // example, is kept out of the alternate art group and taken by the promos.
  const groups: CardGroupConfig<T>[] = [
    {
      title: 'In Boosters',
      includes: (card) => card.booster,
      // Being borderless is no obstacle here, so a borderless booster card stays in this group.
      excludes: (card) => special(card) || card.variation,
    },
    {
      title: 'Alternate Art Cards',
      includes: (card) => card.variation,
      excludes: (card) => card.booster || borderless(card) || special(card),
    },
    {
      title: 'Borderless Cards',
      includes: borderless,
      excludes: (card) => card.booster || special(card) || card.variation,
    },
    {
      title: 'Alternate Art Borderless Cards',
      includes: (card) => borderless(card) && card.variation,
      excludes: (card) => card.booster || special(card),
    },
    {
      title: 'In Pre-con Products',
      includes: (card) => !card.booster,
      excludes: (card) => borderless(card) || special(card) || card.variation,
    },
    {
      title: 'Promos',
      includes: (card) => card.promo,
      // An oversized promo belongs to the oversized cards, which come last and exclude nothing.
      excludes: (card) => card.booster || card.oversized,
    },
    { title: 'Oversized', includes: (card) => card.oversized, excludes: undefined },
  ];
  return withRest(options, groups, 'Other');
}

export function getGroupsByDate<T extends CardLike = CardListCard>(
  options: CardGroupConfig<T> = {},
  dateOptions: DateGroupOptions = {},
): CardGroupConfig<T>[] {
  const { prop = 'released_at', dates = [], titleFn = titleOfDay, transform } = dateOptions;
  // Both sides of the comparison go through this one transform, so the group's date and the card's
  // date are reduced in the same way.
  const days = new CachedDateTransform({
    transform: (date) => Dates.getDateString(transform ? transform(date) : date),
  });
  const groups = dates.map((date) => {
    const day = days.transform(date);
    return {
      title: titleFn(date),
      includes: (card: T) => {
        const own = Objects.get<DateLike>(card, prop);
        // Without the first two checks, a missing date on both sides could count as a match.
        return day && own && days.transform(own) === day;
      },
    };
  });
  return withRest(options, groups, dateOptions.catchAllTitle ?? 'Unknown');
}

/** "Fri Jun 14 2024" */
function titleOfDay(date: DateLike | null | undefined): string {
  const format = { weekday: 'short', month: 'short', day: '2-digit', year: 'numeric' } as const;
  // Removes the commas of the US format: "Fri, Jun 14, 2024" becomes "Fri Jun 14 2024". An empty
  // result gets a title of its own.
  return Dates.formatDay(date, format, 'en-US').replaceAll(',', '') || 'Unknown Date';
}

/** The groups, and a last one for the cards that none of them takes. */
function withRest<T extends CardLike>(
  options: CardGroupConfig<T>,
  groups: readonly CardGroupConfig<T>[],
  title: string,
): CardGroupConfig<T>[] {
  const rest: CardGroupConfig<T> = {
    title,
    // Asks the groups as they were passed in, before the options are merged into them, so a card
    // that only the options exclude doesn't turn up here instead.
    includes: (card, cards) => !groups.some((group) => belongsTo(group, card, cards)),
  };
  // The title and tests of a group win over the options. An `excludes` from the options stays in
  // force for groups that don't set that key, the last one included.
  return [...groups, rest].map((group) => ({ ...options, ...group }));
}
