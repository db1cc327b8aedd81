import { Sort } from '#util';
import type { AllowedValues } from '../query';

export type NormalizedAllowedValues = AllowedValues &
  Required<Pick<AllowedValues, 'colors' | 'color_identity' | 'finishes' | 'cmc' | 'mana_cost'>>;

/** Colours, Phyrexian mana, hybrids with and without a number, generic mana, and the rest. */
const SYMBOL_KINDS = [/^[WUBRG]$/, /P/, /\//, /\d.*\/|\/.*\d/, /^[^/]*[\dXD][^/]*$/];

/** The values as the search widgets offer them. */
export function normalizeAllowedValues(values: AllowedValues): NormalizedAllowedValues {
  const withColorless = (colors?: string[]) => [...new Set([...(colors ?? []), 'C'])];
  return {
    ...values,
    colors: withColorless(values.colors),
    color_identity: withColorless(values.color_identity),
    finishes: [...new Set(values.finishes ?? ['etched', 'foil', 'nonfoil'])],
    cmc: [...(values.cmc ?? [])],
    mana_cost: Sort.asc(values.mana_cost ?? [], [
      ...SYMBOL_KINDS.map((kind) => (symbol: string) => (kind.test(symbol) ? 0 : 1)),
      (symbol) => symbol,
    ]),
  };
}
