/*
 * Builds two constant tables, one for each section of the search options, which say what control
 * edits which filter and how. An entry passes through widget(), which lays down the defaults, and
 * then through section(), which stamps the section on it. The kind later picks the component that
 * draws the entry, and the filter key tells that component which part of the search it shows and
 * writes. The order in the arrays is the order on the page, since the section component loops over
 * them as they stand.
 */
import type { FilterCombinator, FilterSection } from '#cards/core';
import { collectorNumberValidator } from './filter-entries';

export interface FilterWidgetOptions {
  /**
   * 'list' and 'mana' have no case of their own in the section's template, so both fall to its
   * default branch, the list component, which turns to symbols for 'mana'. A kind added here
   * without a case there would be drawn as a list too.
   */
  kind: 'list' | 'mana' | 'sets' | 'text' | 'yes-no' | 'slider';
  group: FilterSection;
  /** The filter's key, which is also the label unless there is a title. */
  filter: string;
  title?: string;
  subtext?: string;
  combinators?: readonly FilterCombinator[];
  /** The combinator with which a free text entry begins. */
  combinatorDefault?: FilterCombinator;
  validator?: (text: string) => boolean;
  /**
   * Counts as true when left out: the row tests for `!== false`, so only an explicit false drops
   * the divider.
   */
  divider?: boolean;
  /** The width of a choice in the dialog, in twelfths. */
  grid?: number;
  /** From this many values on, a count stands for the chips. */
  maxShown?: number;
  disableSelectAll?: boolean;
  /**
   * The two ends of a slider. Left out, they become 0 and 15.
   */
  min?: number;
  max?: number;
}

const ANY_NOT = ['any', 'not'] as const;
const ANY_ALL_NOT = ['any', 'all', 'not'] as const;
const WITH_ONLY = ['any', 'all', 'not', 'only'] as const;
const WITH_EXACTLY = ['any', 'all', 'exactly', 'not', 'only'] as const;

type Widget = Omit<FilterWidgetOptions, 'group'>;

/**
 * The options are spread last, so they override the default combinators. `widget('list',
 * 'artists')` keeps 'any' and 'not', while 'legalities' replaces them with its own four.
 */
function widget(kind: Widget['kind'], filter: string, options?: Partial<Widget>): Widget {
  return { kind, filter, combinators: ANY_NOT, ...options };
}

function section(group: FilterSection, widgets: Widget[]): readonly FilterWidgetOptions[] {
  return widgets.map((options) => ({ group, ...options }));
}

export const GENERAL_WIDGETS = section('general', [
  widget('mana', 'colors', { subtext: 'Colors of a spell/creature', combinators: WITH_EXACTLY }),
  widget('mana', 'color_identity', { subtext: 'Commander colors', combinators: WITH_EXACTLY }),
  widget('sets', 'sets', { title: 'Sets / Editions' }),
  widget('list', 'keywords', {
    title: 'Keywords',
    subtext: "'Flying', 'Haste'...",
    combinators: ANY_ALL_NOT,
    disableSelectAll: true,
  }),
  widget('list', 'legalities', { title: 'Legality', combinators: WITH_ONLY }),
  widget('mana', 'mana_cost', {
    subtext: 'Exact casting cost & symbols',
    combinators: WITH_ONLY,
    grid: 4,
  }),
  widget('list', 'cmc', {
    title: 'Mana value',
    subtext: 'Total mana required to cast a spell (formerly CMC)',
    grid: 3,
    maxShown: 20,
    divider: false,
  }),
  widget('text', 'text', {
    title: 'Text',
    subtext: "'Draw a card'...",
    combinators: ANY_ALL_NOT,
    combinatorDefault: 'all',
  }),
  widget('list', 'types', { title: 'Type', combinators: WITH_ONLY }),
  widget('list', 'supertypes', { title: 'Supertype', combinators: WITH_ONLY }),
  widget('list', 'subtypes', { title: 'Subtype', combinators: WITH_ONLY, disableSelectAll: true }),
]);

export const ADVANCED_WIDGETS = section('advanced', [
  widget('slider', 'power'),
  widget('slider', 'toughness'),
  widget('slider', 'loyalty'),
  widget('text', 'collector_number', {
    title: 'Collector number',
    subtext: "Card number. E.g. '42', '<100'...",
    combinators: ANY_ALL_NOT,
    combinatorDefault: 'any',
    validator: collectorNumberValidator,
  }),
  widget('list', 'rarities', { title: 'Rarity' }),
  widget('list', 'artists'),
  widget('list', 'finishes', {
    title: 'Finish',
    subtext: "'Foil', 'Nonfoil', 'Etched'...",
    combinators: WITH_ONLY,
  }),
  widget('yes-no', 'promo'),
  widget('list', 'promo_types'),
  widget('yes-no', 'reserved'),
  widget('list', 'lang', { title: 'Language', divider: false }),
  widget('yes-no', 'reprint'),
  widget('list', 'frame'),
  widget('list', 'frame_effects'),
  widget('list', 'layout'),
  widget('list', 'border_color'),
  widget('list', 'watermark'),
  widget('list', 'games', { subtext: 'Arena, MTGO, Paper...', divider: false }),
]);
