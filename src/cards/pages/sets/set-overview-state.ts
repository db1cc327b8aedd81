import { computed, type Signal } from '@angular/core';
import { DynamicStore } from '#core';

export const DISPLAY_MODES = ['all', 'owned', 'primary'] as const;
export const FILTER_MODES = ['any', 'digital', 'paper'] as const;
export const SORT_BY_MODES = ['a-z', 'date', '% collected'] as const;

export interface SetOverviewState {
  displayMode: (typeof DISPLAY_MODES)[number];
  filterMode: (typeof FILTER_MODES)[number];
  sortByMode: (typeof SORT_BY_MODES)[number];
}

/** The stored settings of the sets overview. Create it in an injection context. */
export class SetOverviewSettings {
  // Other overviews share the store, and may leave fields out or store modes of their own.
  private readonly store = DynamicStore.createStore<Partial<SetOverviewState>>({
    name: 'set-overview-ui',
    persistent: true,
    initialState: { displayMode: 'all', filterMode: 'any', sortByMode: 'a-z' },
  });
  private readonly state = this.store.query.signal();

  readonly displayMode = this.oneOf(DISPLAY_MODES, 'displayMode');
  readonly filterMode = this.oneOf(FILTER_MODES, 'filterMode');
  readonly sortByMode = this.oneOf(SORT_BY_MODES, 'sortByMode');

  update(fields: Partial<SetOverviewState>): void {
    this.store.update(fields);
  }

  private oneOf<Mode>(
    modes: readonly [Mode, ...Mode[]],
    field: keyof SetOverviewState,
  ): Signal<Mode> {
    return computed(() => modes.find((mode) => mode === this.state()[field]) ?? modes[0]);
  }
}
