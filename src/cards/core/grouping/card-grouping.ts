/*
 * Chooses the group configs for a display mode and gathers the grouping functions in one object.
 * `getGroupsBy` looks at no card: it only builds configs, whose tests and sorts run once
 * `groupCards` applies them to a list. The shared options go into every mode, while the extras
 * reach only the modes that need them.
 */
import type { Nil } from '#util';
import type { CardLike, CardListCard } from '../records';
import { type CardPriceSortOptions, sortByMode } from '../sorting/sort-by-mode';
import type { CardGroupConfig } from './card-group';
import { CardGroupSorter } from './card-group-sorter';
import { getStacks } from './card-stacks';
import { createConfig, getGroup, groupCards } from './group-cards';
import * as properties from './property-groups';
import { isLand, isToken } from './shown-face';
import { getGroupsByTags, type TagGroupOptions } from './tag-groups';
import { getGroupsByType, type TypeGroupOptions } from './type-groups';

export type { DateGroupOptions } from './property-groups';
export type { TagGroupMode, TagGroupOptions } from './tag-groups';
export type { TypeGroupOptions } from './type-groups';

/** What single modes need besides the options that all groups share. */
export interface CardGroupingExtras {
  /**
   * Read only by the two price modes, when their group is sorted.
   */
  prices?: CardPriceSortOptions;
  tags?: TagGroupOptions;
  /**
   * Also applies when an unknown mode falls back to grouping by type.
   */
  type?: TypeGroupOptions;
  /**
   * Without this, the mode "date" groups by type.
   */
  date?: properties.DateGroupOptions;
}

/** The configs of a mode. A text that is no mode groups by type. */
function getGroupsBy<T extends CardLike = CardListCard>(
  mode: string | Nil,
  options: CardGroupConfig<T> = {},
  extras: CardGroupingExtras = {},
): CardGroupConfig<T>[] {
  const byPrice = (title: string) =>
    properties.getGroupsByName<T>({
      ...options,
      title,
      // The direction comes from `mode` itself, so the two price modes differ here only in their
      // title. Sorting a copy leaves the array of members untouched.
      sort: (cards) => sortByMode(mode, [...cards], { prices: extras.prices }),
    });
  switch (mode) {
    case 'mana value':
      return properties.getGroupsByCMC(options);
    case 'color':
      return properties.getGroupsByColor(options);
    case 'name':
      return properties.getGroupsByName(options);
    case 'none':
      return properties.getGroupsByName({ ...options, title: options.title ?? 'All Cards' });
    case 'price: high to low':
      return byPrice('Price: High to Low');
    case 'price: low to high':
      return byPrice('Price: Low to High');
    case 'product':
      return properties.getGroupsByProduct(options);
    case 'rarity':
      return properties.getGroupsByRarity(options);
    case 'tags':
      return getGroupsByTags(options, extras.tags);
    case 'type: a-z':
      // Replaces a sort given in the options, unlike the plain grouping by type, which prefers
      // that one.
      return getGroupsByType<T>({ ...options, sort: CardGroupSorter.sortAlpha }, extras.type);
    default:
      return mode === 'date' && extras.date
        ? properties.getGroupsByDate(options, extras.date)
        : getGroupsByType(options, extras.type);
  }
}

/** Shows card lists in groups and stacks: `groupCards(cards, getGroupsBy(mode))`. */
export const CardGrouping = {
  groupCards,
  getGroup,
  createConfig,
  getGroupsBy,
  ...properties,
  getGroupsByTags,
  getGroupsByType,
  getStacks,
  isLand,
  isToken,
} as const;
