// What the binder view asks the back end, and which rows it makes of the answer. A locked binder
// shows only its own entries. One that is being edited shows the catalogue, with the entries among it.
import {
  type Card,
  type CardLike,
  CardPopulater,
  type Finish,
  getSupportedFinish,
  QueryParser,
  type SearchOptions,
} from '#cards/core';
import {
  type CardVersionChange,
  filterByQuantity,
  mergeSearchResults,
  type PopulatedBinderEntry,
} from '#collection/core';
import { NIL_UUID, Strings } from '#util';
import type { BinderEditState } from './binder-edit-state';

type Row = PopulatedBinderEntry;

const PAGE_SIZE = 500;
const FINISH_ORDER: readonly Finish[] = ['nonfoil', 'etched', 'foil'];
const parser = new QueryParser();

export interface BinderSearchQuery {
  state: BinderEditState;
  /** What to ask the back end with the term; null when the device can answer. */
  opts: SearchOptions | null;
  /** For a search among owned cards, the owned finishes as "<printing id>/<finish>". */
  finishes?: ReadonlySet<string>;
}

/** Whether the search asks for nothing but a name, which a locked binder answers on the device. */
export function isNameSearch({ filterTerm, filters }: BinderEditState): boolean {
  return parser.isDefaultNameSearch(parser.parseQuery(filterTerm, filters), { ignore: 'unique' });
}

/** @param collected The entries among which "Search my cards" looks. */
export function binderSearchQuery(
  state: BinderEditState,
  own: readonly CardLike[],
  collected: readonly CardLike[],
): BinderSearchQuery {
  const { editing, filters, searchActive } = state;
  if (!searchActive || (!editing && isNameSearch(state))) return { state, opts: null };
  const { ids, finishes } = editing
    ? catalogueLimits(state, own, collected)
    : { ids: { id: joinIds(passing(state, own)) }, finishes: undefined };
  const select = CardPopulater.SELECTED_FIELDS;
  return { state, finishes, opts: { ...filters, limit: PAGE_SIZE, ...ids, select, unique: false } };
}

/** The conditions under which the back end names the binder's printings among a query's results. */
export function heldResultsOptions(
  { state, opts }: BinderSearchQuery,
  own: readonly CardLike[],
): SearchOptions {
  const asked = parser.parseQuery(state.filterTerm, opts, { optionsOverrideTerms: true });
  return { id: joinIds(own), ...asked };
}

/** The binder's own entries that a query shows, given the cards that the back end found for it. */
export function heldRows(
  query: BinderSearchQuery,
  own: readonly Row[],
  results: readonly Pick<Card, 'id'>[],
): Row[] {
  const { state, opts } = query;
  if (!state.searchActive) return [...own];
  const found = new Set(results.map(({ id }) => id));
  const matches = opts ? (row: Row) => found.has(row.id) : nameTest(state.filterTerm);
  const candidates = state.editing ? own : passing(state, own);
  return candidates.filter((row) => matches(row) && showsFinish(query, row));
}

/** The rows of a query, in no particular order. */
export async function shownRows(
  query: BinderSearchQuery,
  own: readonly Row[],
  results: readonly Card[],
  versionChanges: Record<string, readonly CardVersionChange[]> = {},
): Promise<Row[]> {
  const { editing, filters, filterQuantity, collectionSearchMode } = query.state;
  if (!editing || !query.opts) {
    const moved = Object.values(versionChanges).flatMap((changes) => changes.at(-1)?.next ?? []);
    return heldRows(query, own, [...results, ...moved]);
  }
  // An entry may be held in a finish that the catalogue no longer lists, and must not seem gone.
  const held = new Set(own.map(finishKey));
  const existsIn = ({ id, finishes }: Card, finish: Finish) =>
    !!finishes?.includes(finish) || held.has(`${id}/${finish}`);
  const population = results
    .flatMap((card) =>
      FINISH_ORDER.filter((finish) => existsIn(card, finish)).map((finish) => ({
        ...card,
        quantity: 0,
        details: { finish },
      })),
    )
    .filter((row) => showsFinish(query, row));
  const asksForHeld = filterQuantity.active && filterQuantity.results && !filterQuantity.inverted;
  return mergeSearchResults(own, {
    population,
    versionChanges,
    fallbackToUnpopulated: !asksForHeld || collectionSearchMode !== 'disabled',
    unique: !!filters.unique,
  });
}

/** The condition on ids that the quantity filter and "Search my cards" put on the catalogue. */
function catalogueLimits(
  state: BinderEditState,
  own: readonly CardLike[],
  collected: readonly CardLike[],
): { ids: SearchOptions; finishes?: ReadonlySet<string> } {
  const { filterQuantity, collectionSearchMode: mode } = state;
  if (mode === 'disabled') {
    if (!filterQuantity.active || !filterQuantity.results) return { ids: {} };
    // A card that the binder lacks passes an inverted filter, so the failing ones are named.
    const key = filterQuantity.inverted ? '!id' : 'id';
    return { ids: { [key]: joinIds(filterByQuantity([...own], filterQuantity)) } };
  }
  if (mode === 'none')
    return { ids: { '!id': joinIds(filterByQuantity([...collected], filterQuantity)) } };
  const references = passing(state, collected);
  return { ids: { id: joinIds(references) }, finishes: new Set(references.map(finishKey)) };
}

function passing<Entry extends CardLike>(
  { filterQuantity }: BinderEditState,
  entries: readonly Entry[],
): Entry[] {
  return filterByQuantity([...entries], { ...filterQuantity, inverted: false });
}

function showsFinish({ state, finishes }: BinderSearchQuery, row: CardLike): boolean {
  if (finishes && !finishes.has(finishKey(row))) return false;
  if (!state.finishFilter || (state.editing && !state.finishFilterInSearchResults)) return true;
  return state.finishFilter(row);
}

function finishKey(entry: CardLike): string {
  return `${entry.id}/${entry.details?.finish ?? getSupportedFinish(entry, { default: 'nonfoil' })}`;
}

function nameTest(term: string): (row: Row) => boolean {
  const words = [parser.parseQuery(term)['~name'] ?? ''].flat().join(' ');
  const pattern = Strings.generateFuzzyRegex(words);
  return ({ name, flavor_name }) => `${name}${flavor_name ?? ''}`.search(pattern) >= 0;
}

/** The list ends with the nil UUID, so that a search among no cards still has a condition. */
function joinIds(entries: readonly CardLike[]): string {
  return [...[...new Set(entries.map(({ id }) => id))].sort(), NIL_UUID].join(',');
}
