import { type ListTotals, totalsOf } from '#cards/components';
import type { CardValuationService, SetStats } from '#cards/core';
import { type Binder, binderPricing, getAllIds, type PopulatedBinderEntry } from '#collection/core';
import { Sort, Strings } from '#util';

export const SORT_BY_MODES = ['a-z', 'date', '% collected'] as const;
export type SetSortMode = (typeof SORT_BY_MODES)[number];

/** The figures of a whole binder. A card without a price paid costs what it is worth, and so makes no gain. */
export async function binderTotals(
  valuation: CardValuationService,
  {
    binder,
    cards,
    bySet,
    point,
  }: { binder: Binder; cards: readonly PopulatedBinderEntry[]; bySet: SetStats; point: string },
): Promise<ListTotals> {
  const totals = totalsOf(cards, bySet);
  const pricing = binderPricing(point);
  return {
    ...totals,
    stats: await valuation.getStats(cards, pricing),
    basis: await valuation.getBasis(cards, pricing),
    cards: { total: totals.cards.total, unique: getAllIds(binder).length },
  };
}

/** The codes of the sets whose code or name holds the filter, in the order of the mode. */
export function setCodesOf(
  { codes, names, sets, progress }: SetStats,
  mode: SetSortMode,
  filter = '',
): string[] {
  const pattern = Strings.generateFuzzyRegex(filter);
  const shown = codes.filter((code) =>
    [code, names[code] ?? ''].some((text) => pattern.test(text)),
  );
  if (mode === 'a-z') return Sort.asc(shown, (code) => sets[code]?.name);
  if (mode === '% collected') return Sort.desc(shown, (code) => progress[code]?.percent);
  return Sort.desc(shown, (code) => sets[code]?.released);
}
