import { type Card, CARD_SORT_MODES, type CardSortMode } from '#cards/core';
import type { CardPickerProps } from './card-picker-props';

const DEFAULT_TITLE = 'Choose a card';

export const VERSION_SORT_MODES: readonly CardSortMode[] = [
  'date: oldest first',
  'date: recent first',
  'price: high to low',
  'price: low to high',
  'set: a-z',
  'set: collector number',
];

export function pickerTitle({ title, multiple }: CardPickerProps): string {
  const given = title || DEFAULT_TITLE;
  return multiple && given === DEFAULT_TITLE ? 'Choose cards' : given;
}

/** Whether the user chooses among printings, so that the set belongs to the choice. */
export function isSetSearch({ searchSet, opts }: CardPickerProps): boolean {
  return !!searchSet || (!!opts && opts.unique !== true);
}

/** Whether the rows are named after their sets. */
export function isVersionSelect(props: CardPickerProps, term: string): boolean {
  return !!props.searchSet || (isSetSearch(props) && !!term);
}

export function offeredSortModes(
  { showSortModes }: CardPickerProps,
  versionSelect: boolean,
): readonly CardSortMode[] {
  return versionSelect ? VERSION_SORT_MODES : showSortModes || CARD_SORT_MODES;
}

/** The stored mode where it is on offer, else the default. */
export function sortModeInEffect(
  props: CardPickerProps,
  versionSelect: boolean,
  stored: CardSortMode,
): CardSortMode {
  if (offeredSortModes(props, versionSelect).includes(stored)) return stored;
  return versionSelect ? 'set: a-z' : 'name';
}

/** Where the cards for a term come from: a list at hand, or the catalogue, perhaps only some ids. */
export function cardSource(
  props: CardPickerProps,
  term: string,
): { local: Card[] } | { ids?: string } {
  const { populationOnly, populationDefault, populationSearchFn } = props;
  const population = (props.population ?? []) as readonly Card[];
  if (!population.length) return {};
  if (term && populationSearchFn) {
    const matches = populationSearchFn(term);
    return { local: population.filter((card) => matches(card)) };
  }
  if (!term && (populationOnly || populationDefault)) return { local: [...population] };
  if (term && !populationOnly) return {};
  return { ids: [...new Set(population.map((card) => card.id))].join(',') };
}
