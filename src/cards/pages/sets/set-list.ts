/*
 * Prepares sets for the overview in pure functions that take the sets, the view and the progress
 * as arguments. toSetItems drops empty sets and assigns families, listSets searches, filters and
 * sorts its items, and displaySets narrows them by display mode without changing their order. The
 * totals are taken from the raw sets instead, so that empty ones are included.
 */
import type { CardSet } from '#cards/core';
import { Dates, Numbers, Sort, Strings } from '#util';
import type { SetOverviewState } from './set-overview-state';

export interface SetOverviewItem extends CardSet {
  /** The code of the set that heads its family. */
  group: string | undefined;
  /** Whether it heads a family itself. */
  parent: boolean;
  /**
   * Fixed when the item is made, against the time given to toSetItems.
   */
  future: boolean;
}

/** What the user owns of each set, by its code. */
export type ProgressBySet = Readonly<Record<string, { count: number; percent: number }>>;

export interface SetOverviewStats {
  totalSets: number;
  totalSetsCollected: number;
  totalCards: number;
  totalCardsCollected: number;
  percentCardsCollected: number;
}

/**
 * A set without a usable date counts as released in 1970, and so not as coming.
 */
export function isFutureSet({ released }: CardSet, now = Date.now()): boolean {
  return (Dates.ensureDate(released)?.getTime() ?? 0) > now;
}

/** The sets that hold cards, each with its place in its family. */
export function toSetItems(sets: readonly CardSet[], now = Date.now()): SetOverviewItem[] {
  const filled = sets.filter((set) => sizeOf(set) > 0);
  const namedAsParent = new Set(filled.map((set) => set.parent_set_code));
  return filled.map((set) => {
    // A subset that other sets name as their parent is a head too, with its own code as group. A
    // subset whose main set is empty keeps that set's code as group, though no head is listed.
    const parent = !set.parent_set_code || namedAsParent.has(set.code);
    const group = parent ? set.code : set.parent_set_code;
    return { ...set, group, parent, future: isFutureSet(set, now) };
  });
}

/** The sets that match, in order. A subset that matches the text brings its main set along. */
export function listSets(
  items: readonly SetOverviewItem[],
  view: Pick<SetOverviewState, 'filterMode' | 'sortByMode'> & { term: string },
  progress: ProgressBySet = {},
): SetOverviewItem[] {
  const heads = new Map(items.filter(({ parent }) => parent).map((head) => [head.code, head]));
  const headOf = (item: SetOverviewItem) => heads.get(item.parent_set_code ?? '');

  const pattern = Strings.generateFuzzyRegex(view.term.trim());
  const matches = items.filter(({ name, code }) => pattern.test(name + code));
  const listed = new Map(matches.map((item) => [item.code, item]));
  for (const item of matches) {
    const head = headOf(item);
    // The head is copied, so the items passed in stay unchanged. Its group differs from its own
    // code only if the match is itself both subset and head.
    if (head && !listed.has(head.code)) listed.set(head.code, { ...head, group: item.group });
  }

  const shown = [...listed.values()].filter(
    ({ name, digital_only }) =>
      name && (view.filterMode === 'any' || !!digital_only === (view.filterMode === 'digital')),
  );

  type Item = SetOverviewItem;
  // Newest family first, then by group code to keep families of the same day apart, then main sets
  // before their subsets.
  const byFamily = [
    { desc: (item: Item) => (item.parent ? item : headOf(item))?.released },
    { asc: (item: Item) => item.group },
    { asc: (item: Item) => Number(!!item.parent_set_code) },
  ];
  // A subset ranks by the percentage of its main set, so that families stay together: with 50 for
  // "old", its subset "told" ranks at 50 as well.
  const percentOf = (item: Item) => progress[item.parent_set_code || item.code]?.percent ?? 0;
  const orders = {
    'a-z': [{ asc: (item: Item) => item.name }, ...byFamily],
    date: [...byFamily, { desc: (item: Item) => item.released }],
    '% collected': [{ desc: percentOf }, ...byFamily],
  };
  return Sort.by(shown, orders[view.sortByMode]);
}

export function displaySets(
  items: SetOverviewItem[],
  mode: SetOverviewState['displayMode'],
  progress: ProgressBySet = {},
): SetOverviewItem[] {
  // "primary" goes by the missing parent code, so a subset that heads other sets is left out.
  if (mode === 'primary') return items.filter((item) => !item.parent_set_code);
  return mode === 'owned' ? items.filter(({ code }) => progress[code]?.count) : items;
}

/** Sets without cards count too. */
export function getSetTotals(
  sets: readonly CardSet[],
  progress: ProgressBySet = {},
): SetOverviewStats {
  const counts = Object.values(progress).map(({ count }) => count);
  const totalCards = sets.reduce((sum, set) => sum + sizeOf(set), 0);
  const totalCardsCollected = counts.reduce((sum, count) => sum + count, 0);
  return {
    totalSets: sets.length,
    totalSetsCollected: counts.filter((count) => count > 0).length,
    totalCards,
    totalCardsCollected,
    // Dividing first would leave a remainder that rounds 29 of 100 up to 30.
    percentCardsCollected: totalCards && Math.ceil((100 * totalCardsCollected) / totalCards),
  };
}

function sizeOf(set: CardSet): number {
  return Numbers.ensureInteger(set.card_count, 0);
}
