/*
 * Holds the choices for filtering binder entries by finish and by quantity, each with a label, a
 * short value and a test. A plain filter carries a ready test, while an operator builds one from
 * an operand, such as a finish or a limit. The custom quantity filter has no test of its own, so
 * filterByQuantity takes one from the state's operator and value. The tests are pure and read just
 * one entry; sums over printings are made before they run.
 */
import type { CardEntryFields, Finish } from '#cards/core/pure';
import { Numbers } from '#util';

export type EntryTest = (entry: CardEntryFields) => boolean;

export interface EntryFilter {
  name: string;
  value: string;
  /** Absent where the test is built from an operator. */
  predicate?: EntryTest;
}

export interface FilterOperator<Operand> {
  name: string;
  value: string;
  predicate(operand: Operand): EntryTest;
}

/** The quantity filter as it is applied. */
export interface QuantityFilterState {
  mode: EntryFilter;
  operator: FilterOperator<number>;
  value: number;
  /** Tests the sum over all printings of a card. */
  merged: boolean;
  /** Applies to search results too. */
  results: boolean;
  active: boolean;
  /** The entries that fail the test are kept. */
  inverted: boolean;
}

/**
 * An entry without details has the finish undefined, so it equals no named finish and passes the
 * 'not' operator for each of them.
 */
const hasFinish =
  (finish: Finish | string): EntryTest =>
  (entry) =>
    entry.details?.finish === finish;
/**
 * The fallback -1 keeps a quantity that cannot be read from passing as 0, yet it still counts as
 * less than 4.
 */
const quantityOf = (entry: CardEntryFields) => Numbers.ensureInteger(entry.quantity, -1);

export const FINISH_FILTERS = [
  { name: 'any', value: 'any', predicate: (_entry: CardEntryFields) => true },
  { name: 'nonfoil', value: 'nonfoil', predicate: (entry) => hasFinish('nonfoil')(entry) },
  { name: 'foil', value: 'foil', predicate: (entry) => hasFinish('foil')(entry) },
  { name: 'etched', value: 'etched', predicate: (entry) => hasFinish('etched')(entry) },
] as const satisfies readonly EntryFilter[];

export const FINISH_FILTER_OPERATORS = [
  { name: 'matches', value: '=', predicate: hasFinish },
  { name: 'not', value: '!', predicate: (finish) => (entry) => !hasFinish(finish)(entry) },
] as const satisfies readonly FilterOperator<string>[];

export const QUANTITY_FILTER_CUSTOM: EntryFilter = { name: 'custom', value: '??' };

export const QUANTITY_FILTER_NONE: EntryFilter = {
  name: 'none',
  value: '=0',
  // Uses the default fallback, unlike quantityOf, so a missing quantity counts as none.
  predicate: (entry) => Numbers.ensureInteger(entry.quantity) === 0,
};

export const QUANTITY_FILTERS: readonly [EntryFilter, ...EntryFilter[]] = [
  { name: 'any', value: '>=<4', predicate: () => true },
  QUANTITY_FILTER_CUSTOM,
  { name: 'One or more', value: '>0', predicate: (entry) => quantityOf(entry) >= 1 },
  { name: '< 4', value: '<4', predicate: (entry) => quantityOf(entry) < 4 },
  { name: 'Exactly 4', value: '=4', predicate: (entry) => quantityOf(entry) === 4 },
  { name: '> 4', value: '>4', predicate: (entry) => quantityOf(entry) > 4 },
  QUANTITY_FILTER_NONE,
];

export const QUANTITY_FILTER_OPERATORS = [
  {
    name: 'Less than',
    value: '<',
    predicate: (limit) => (entry) => quantityOf(entry) < Numbers.ensureInteger(limit),
  },
  {
    name: 'Exactly',
    value: '=',
    predicate: (limit) => (entry) => quantityOf(entry) === Numbers.ensureInteger(limit),
  },
  {
    name: 'More than',
    value: '>',
    predicate: (limit) => (entry) => quantityOf(entry) > Numbers.ensureInteger(limit),
  },
] as const satisfies readonly FilterOperator<number>[];
