import { computed, inject, type Signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ActivatedRoute } from '@angular/router';
import { distinctUntilChanged, filter, map } from 'rxjs';
import { DynamicStore } from '#core';

export const DISPLAY_MODES = ['all', 'owned', 'primary'] as const;
export const FILTER_MODES = ['any', 'digital', 'paper'] as const;
export const SORT_BY_MODES = ['a-z', 'date', '% collected'] as const;
export const GROUP_BY_MODES = ['colors', 'format', 'date', 'product'] as const;

export interface SetOverviewState {
  displayMode: (typeof DISPLAY_MODES)[number];
  filterMode: (typeof FILTER_MODES)[number];
  /** Of the precons. */
  groupByMode: (typeof GROUP_BY_MODES)[number];
  sortByMode: (typeof SORT_BY_MODES)[number];
}

/** The stored settings of the overviews of sets and of precons. Create it in an injection context. */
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
  readonly groupByMode = this.oneOf(['product', ...GROUP_BY_MODES], 'groupByMode');

  /** Stores the order that the query parameter "s" names. Call it in an injection context. */
  followSortParameter(): void {
    inject(ActivatedRoute)
      .queryParamMap.pipe(
        map((query) => query.get('s')?.trim()),
        distinctUntilChanged(),
        map((asked) => SORT_BY_MODES.find((mode) => mode === asked)),
        filter(Boolean),
        takeUntilDestroyed(),
      )
      .subscribe((sortByMode) => this.update({ sortByMode }));
  }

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
